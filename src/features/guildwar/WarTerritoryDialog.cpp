/*
 * Shows one territory of a guild war and lets the player spend energy on it. The dialog keeps only
 * the territory's id and looks the rest up in the manager's current war, so a missing war or
 * unknown id leaves labels and buttons as they were. SetTerritory and the refresh events lead to
 * ShowTerritory, which calls the virtual Refresh, where each war adds its own parts after the
 * shared ones. Purchases go through Buy, which checks the energy, asks for confirmation and sends
 * the request. Its response only produces messages and news; the refresh events redraw the dialog.
 */
#include "features/guildwar/WarTerritoryDialog.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "features/store/StorePresenter.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/debug.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// The id of a currency, whereas the next two are names of tunables that hold amounts of it.
constexpr const char* energy = "guild_war_energy";
constexpr const char* fortCost = "guild_war_build_fort_energy_cost";
constexpr const char* bountyCost = "guild_war_set_bounty_energy_cost";

// Falls back to 1 if the tunable has no value. Captions and the check in Buy both read the cost
// here, so they agree.
std::int32_t Cost(const char* tunable) { return GameData::Current().gameDefs.GetOr(tunable, 1); }

// Does nothing if the button has no label, which lets OnCreated pass the optional button without a
// check of its own.
void ShowCost(const engine::Ref<engine::Button>& button, const char* text, const char* tunable) {
  if (engine::Text* caption = GetTextLabel(button)) NullSafeSetTextFromLoc(engine::Ref(caption), text, {Cost(tunable)});
}

// Adds up comparisons, each worth 0 or 1, so a guild without nodes here gets 0.
template <class Territory>
std::int32_t Held(const Territory& territory, const QxGukey& guild) {
  std::int32_t held = 0;
  for (const auto& node : territory.nodes) held += node.controllingGuildID == guild;
  return held;
}

// Requires every node, not just a majority: with 4 of 5 held the result is false. A territory
// without nodes gives 0 == 0 and so true, which is why callers also ask whether the guild controls
// the territory.
template <class Territory>
bool OwnEnoughNodesToBuildFort(const Territory& territory) {
  return Held(territory, OwnGuild()) == std::ssize(territory.nodes);
}

// Looks only for a bounty of the player's own guild; those of other guilds don't count.
bool HasBounty(const QxGuildWar_Territory& territory) {
  return std::ranges::count(territory.bounties, OwnGuild(), &QxGuildWar_Bounty::guildID) > 0;
}

}  // namespace

void GuildWarTerritoryControlPortionBar::Bind(engine::Binding& bind) {
  bind("territoryControlParents", territoryControlParents_);
  bind("guildInfos", guildInfos_);
  // May be absent from a template, in which case the vector is empty and SetRow skips the slider.
  bind("controlSliders", controlSliders_, engine::Need::Optional);
  bind("controlAmountTexts", controlAmountTexts_);
}

void GuildWarTerritoryControlPortionBar::SetRow(std::size_t row, const QxGukey& guildID, const std::string& frameName,
                                                std::int32_t held, std::int32_t nodes) {
  // The template decides how many rows exist, so guilds beyond them are dropped. The other vectors
  // are checked one by one because their lengths may differ from this one.
  if (row >= territoryControlParents_.size()) return;
  SafeSetActive(territoryControlParents_[row], true);
  if (row < controlAmountTexts_.size())
    NullSafeSetText(controlAmountTexts_[row], std::to_string(held) + " / " + std::to_string(nodes));
  // The slider takes a fraction: 3 of 8 nodes gives 0.375. The check for zero nodes avoids a
  // division by zero.
  if (row < controlSliders_.size())
    controlSliders_[row]->SetValue(nodes > 0 ? static_cast<float>(held) / static_cast<float>(nodes) : 0);
  if (row < guildInfos_.size()) guildInfos_[row]->LoadAndSetInfoForGukey(guildID.ToString(), frameName);
}

// Called after the rows of all guilds are set, with the number of guilds: with 2 guilds and 3
// rows, only row 2 is hidden. SetRow shows a row again when it is needed.
void GuildWarTerritoryControlPortionBar::HideRowsFrom(std::size_t row) {
  for (; row < territoryControlParents_.size(); ++row) SafeSetActive(territoryControlParents_[row], false);
}

template <class War>
void WarTerritoryDialog<War>::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("territoryNameText", territoryNameText_);
  bind("generationRateText", generationRateText_, Optional);
  bind("fortifyText", fortifyText_, Optional);
  bind("fortifyButton", fortifyButton_);
  bind("undeadFortifyButton", undeadFortifyButton_, Optional);
  bind("claimTerritoryButton", claimTerritoryButton_, Optional);
  bind("controlPortionBar", controlPortionBar_, Optional);
  // Registers this dialog as the source of the cells, so the list gets its count and contents from
  // the two overrides below.
  bind.List("nodesScrollView", nodesScrollView_).template Cells<typename War::NodeCell>(this);
}

template <class War>
void WarTerritoryDialog<War>::OnCreated() {
  // Captions are set once here, so a later change of the tunables doesn't reach them.
  ShowCost(fortifyButton_, "guildwar_fortify_cost", fortCost);
  ShowCost(undeadFortifyButton_, "guildwar_fortify_cost", fortCost);
  fortifyButton_->onClick.Add([this] { BuildFort(); });
  // This button takes the place of the normal one when the guild lacks some nodes. It only
  // explains why no fort can be built and sends nothing.
  if (undeadFortifyButton_)
    undeadFortifyButton_->onClick.Add(
        [] { TellPlayer("guildwar_cant_build_fort", "guildwar_cant_build_fort_majority_desc"); });
  if (claimTerritoryButton_)
    claimTerritoryButton_->onClick.Add([this] {
      QxDebug_GuildWarsClaimTerritoryRequest claim;
      claim.guildID = OwnGuild();
      claim.territoryID = territoryID_;
      CommsManager::Instance().SendServerMessage(std::move(claim));
    });
  // Territory and node events concern a single territory, so those of others are ignored. An event
  // for the whole war has no such filter.
  const auto refresh = [this](const auto& event) {
    if (event.territoryID == territoryID_) RefreshState();
  };
  Listen<WarRefreshed<War>>([this](const auto&) { RefreshState(); });
  Listen<WarTerritoryRefreshed<War>>(refresh);
  Listen<WarNodeRefreshed<War>>(refresh);
}

template <class War>
void WarTerritoryDialog<War>::SetTerritory(const std::string& territoryID) {
  // The id must be set first, since recreating the cells asks for the number of nodes, which
  // depends on it. Cells are recreated rather than reconfigured because another territory can have
  // a different number of nodes.
  territoryID_ = territoryID;
  nodesScrollView_->RecreateAllCells();
  ShowTerritory();
}

// Returns null while there is no war or the id is unknown. A result other than null therefore also
// proves that guildWar() isn't null, and other methods rely on this when they dereference it.
template <class War>
const typename War::Territory* WarTerritoryDialog<War>::Territory() const {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  return war ? war->getTerritoryByID(territoryID_) : nullptr;
}

template <class War>
int WarTerritoryDialog<War>::NumberOfCellsInTable() {
  const auto* territory = Territory();
  return territory ? static_cast<int>(territory->nodes.size()) : 0;
}

template <class War>
void WarTerritoryDialog<War>::ConfigureCellForIndex(typename War::NodeCell& cell, int index) {
  // Relies on a territory being present: the count is 0 without one, and RefreshState checks
  // before it reconfigures.
  cell.configure(Territory()->nodes.at(static_cast<std::size_t>(index)), index);
}

template <class War>
void WarTerritoryDialog<War>::RefreshState() {
  if (Territory()) nodesScrollView_->ReconfigureAllCells();
  ShowTerritory();
}

template <class War>
void WarTerritoryDialog<War>::ShowTerritory() {
  if (const auto* territory = Territory()) Refresh(*LocalPlayer().Get<typename War::Manager>().guildWar(), *territory);
}

// Needs a war that contains territoryID_, which ShowTerritory ensures. Overrides call this version
// first and then update their own controls.
template <class War>
void WarTerritoryDialog<War>::Refresh(const typename War::Data& war, const typename War::Territory& territory) {
  ShowShares(war, territory);
  NullSafeSetText(territoryNameText_, war.getNameForTerritory(territoryID_));
  NullSafeSetTextFromLoc(generationRateText_, "guildwar_generation_rate", {territory.bannersPerTick});
  // The rate per tick is read from the first node and stands for the whole territory; without
  // nodes it is 0.
  NullSafeSetTextFromLoc(fortifyText_, "guildwar_territory_scoring_info",
                         {territory.freeArtifactPointsForNodeAttack,
                          territory.nodes.empty() ? 0 : War::FreeArtifactPerTick(territory.nodes.front())});
  const bool isOwn = war.guildControlsTerritory(OwnGuild(), territoryID_);
  // At most one of the two buttons is visible. A guild that controls the territory with 4 of 5
  // nodes sees the explaining one, with 5 of 5 the one that builds, and after the fort is built
  // neither.
  const bool canFortify = isOwn && !territory.fortBuilt && war.canFortTerritory(territoryID_);
  const bool isWhole = OwnEnoughNodesToBuildFort(territory);
  SafeSetActive(fortifyButton_, canFortify && isWhole);
  SafeSetActive(undeadFortifyButton_, canFortify && !isWhole);
}

template <class War>
void WarTerritoryDialog<War>::ShowShares(const typename War::Data& war, const typename War::Territory& territory) {
  if (!controlPortionBar_) return;
  // Rows follow the order of getGuilds(), and after the loop `row` equals the number of guilds,
  // which is the first row to hide.
  std::size_t row = 0;
  for (const QxGuildWar_GuildInfo& guild : war.getGuilds())
    controlPortionBar_->SetRow(row++, guild.guildID, war.getSpriteFrameNameForGuild(guild.guildID),
                               Held(territory, guild.guildID), static_cast<std::int32_t>(territory.nodes.size()));
  controlPortionBar_->HideRowsFrom(row);
}

// --- forts and bounties ---

template <class War>
template <class Request>
void WarTerritoryDialog<War>::Buy(const char* tunable, const std::string& question, Request request,
                                  const char* success, GuildWarNews::Kind news) {
  // A shortage of energy leads to the store and ends the purchase, so the player must start again
  // afterwards. The server can still refuse a request that passes this check.
  if (LocalPlayer().currency.getCurrency(energy) < Cost(tunable))
    return void(PresentStoreContextualDialogForCurrencyID(energy));
  // Filled in here, so callers pass a request without a territory.
  request.territoryID = territoryID_;
  const auto& war = *LocalPlayer().Get<typename War::Manager>().guildWar();
  // Built before the dialog opens and captured by value. Neither callback captures `this`, so a
  // late response doesn't depend on the territory dialog still being open or showing the same
  // territory.
  const GuildWarNews told(news, war.getUnlocalizedNameForTerritory(territoryID_));
  const auto send = [request, success, told] {
    CommsManager::Instance().Request(request, {}, [success, told](ResponseResult, const auto* response) {
      // No response means a connection error, while a response without success carries the
      // server's reason. News is fired only after both checks.
      if (!response)
        return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
      if (!response->success) return TellPlayer("refusal_title", response->failReasonStr);
      TellPlayer("currency_fusion_success_title", success);
      EventManager::Fire(told);
    });
  };
  // The message key is derived from the title key: "guildwar_build_fort" gives
  // "guildwar_build_fort_desc".
  BasicDialogPresenter::PresentBasicDialog(
      "BasicDialog02",
      {.title = question, .message = question + "_desc", .onConfirmed = send, .showsCancelButton = true});
}

// Repeats checks made in Refresh, because the war may have changed since the button was last
// drawn. Cases the player can't see from the button get a message; a lost territory or an existing
// fort just ends the call.
template <class War>
void WarTerritoryDialog<War>::BuildFort() {
  const auto* territory = Territory();
  if (!territory) return;
  const auto& war = *LocalPlayer().Get<typename War::Manager>().guildWar();
  if (war.times.inPostPhase()) return TellPlayer("guildwar_cant_build_fort", "guildwar_is_over_text");
  if (!war.guildControlsTerritory(OwnGuild(), territoryID_) || territory->fortBuilt) return;
  if (!OwnEnoughNodesToBuildFort(*territory))
    return TellPlayer("guildwar_cant_build_fort", "guildwar_cant_build_fort_majority_desc");
  Buy(fortCost, "guildwar_build_fort", typename War::BuildFortRequest(), "guildwar_built_fort",
      GuildWarNews::Kind::FortBuilt);
}

// Member definitions are in this source file, so both versions must be instantiated here for code
// that sees only the header.
template class WarTerritoryDialog<FirstWar>;
template class WarTerritoryDialog<SecondWar>;

// --- first war ---

void GuildWarTerritoryDialog::Bind(engine::Binding& bind) {
  WarTerritoryDialog::Bind(bind);
  bind("bountyButton", bountyButton_);
}

void GuildWarTerritoryDialog::OnCreated() {
  WarTerritoryDialog::OnCreated();
  ShowCost(bountyButton_, "guildwar_bounty_cost", bountyCost);
  bountyButton_->onClick.Add([this] { SetBounty(); });
}

// The bounty button stays visible but is disabled in the guild's own territories, in the
// preparation and post phases, and once the guild has a bounty here.
void GuildWarTerritoryDialog::Refresh(const GuildWarData& war, const QxGuildWar_Territory& territory) {
  WarTerritoryDialog::Refresh(war, territory);
  bountyButton_->SetInteractable(!war.guildControlsTerritory(OwnGuild(), territoryID_) && !war.times.inPrepPhase() &&
                                 !war.times.inPostPhase() && !HasBounty(territory));
}

void GuildWarTerritoryDialog::SetBounty() {
  const auto* territory = Territory();
  if (!territory) return;
  const GuildWarData& war = *LocalPlayer().Get<GuildWarManager>().guildWar();
  if (!war.guildCanAttackTerritory(OwnGuild(), territoryID_))
    return TellPlayer("refusal_title", "guildwar_error_cantbounty");
  if (HasBounty(*territory)) return;
  if (war.times.inPostPhase()) return TellPlayer("guildwar_set_bounty", "guildwar_is_over_text");
  // Buy is a template that is defined only in this source file, so dialogs that call it with their
  // own request type must be implemented here too.
  Buy(bountyCost, "guildwar_set_bounty", QxGuildWar_SetBountyRequest(), "guildwar_bounty_set",
      GuildWarNews::Kind::BountySet);
}

// --- second war ---

void GuildWar2TerritoryDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  WarTerritoryDialog::Bind(bind);
  bind("playerDeployedAirshipsCount", playerDeployedAirshipsCount_, Optional);
  // Labels are numbered from 1 but the array from 0, so guild1 shows the count of the guild with
  // index 0.
  bind("guild1DeployedAirshipsCount", guildDeployedAirshipsCounts_[0], Optional);
  bind("guild2DeployedAirshipsCount", guildDeployedAirshipsCounts_[1], Optional);
  bind("guild3DeployedAirshipsCount", guildDeployedAirshipsCounts_[2], Optional);
}

void GuildWar2TerritoryDialog::Refresh(const GuildWar2Data& war, const QxGuildWar2_Territory& territory) {
  WarTerritoryDialog::Refresh(war, territory);
  std::int32_t own = 0, ofGuilds[3] = {};
  for (const QxGuildWar2_DeployedAirshipTask& task : territory.deployedAirships) {
    // Tasks whose end time has been reached are left out, including one that ends exactly now.
    if (task.endTime <= ClientTime::CurrentTime()) continue;
    own += task.playerID == LocalPlayer().KesplayerGukey();
    const std::int32_t guild = war.getIndexForGuild(task.guildID);
    // Keeps the index within the array. A task of a guild outside 0 to 2 is missing from the guild
    // counts but can still count for the player.
    if (guild >= 0 && guild < 3) ++ofGuilds[guild];
  }
  NullSafeSetTextFromLoc(playerDeployedAirshipsCount_, "label_number", {own});
  for (int i = 0; i < 3; ++i) NullSafeSetTextFromLoc(guildDeployedAirshipsCounts_[i], "label_number", {ofGuilds[i]});
}

}  // namespace corvane
