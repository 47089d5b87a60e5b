#include "features/guildwar/WarNodeContentCell.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "features/launch/StageEnemies.h"
#include "foundation/Numbers.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

template <class War>
const typename War::Manager& Manager() {
  return LocalPlayer().Get<typename War::Manager>();
}

bool IsOwnGuild(const QxGukey& guildID) {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild && guild->guildID == guildID;
}

}  // namespace

template <class War>
void WarNodeContentCell<War>::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("nodeNumberText", nodeNumberText_, Optional);
  bind("characterPortraits", characterPortraits_, Required, 4);
  bind("battleButton", battleButton_);
  bind("defenseButton", defenseButton_);
  bind("playerInfoPanel", playerInfoPanel_, Optional);
  bind("guildInfoVis", guildInfoVis_, Optional);
  bind("bannerDefenseObj", bannerDefenseObj_, Optional);
  bind("bannerDefenseText", bannerDefenseText_, Optional);
  bind("attackedInText", attackedInText_);
  bind("bannersText", bannersText_, Optional);
  bind("background", background_, Optional);
}

template <class War>
void WarNodeContentCell<War>::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  const auto act = [this] { EventManager::Fire(WarNodeClicked<War>(nodeID_, missionXML_)); };
  battleButton_->onClick.Add(act);
  defenseButton_->onClick.Add(act);
}

template <class War>
const typename War::Node* WarNodeContentCell<War>::Shown() const {
  const auto* war = Manager<War>().guildWar();
  return war ? war->getNodeByID(nodeID_) : nullptr;
}

template <class War>
void WarNodeContentCell<War>::configure(const typename War::Node& node, int nodeNumber) {
  const bool isNobodys = node.controllingGuildID.IsEmpty(), isOwn = !isNobodys && IsOwnGuild(node.controllingGuildID);
  const bool isDefended = !node.controllingPlayerID.IsEmpty();
  SafeSetActive(battleButton_, !isOwn);
  SafeSetActive(defenseButton_, isOwn);
  SafeSetActive(guildInfoVis_, !isNobodys);
  SafeSetActive(playerInfoPanel_, isDefended && !node.controllingTeamIDs.empty());
  SafeSetActive(bannerDefenseObj_, isOwn && !isDefended);
  NullSafeSetTextFromLoc(nodeNumberText_, "guildwar_territory_node_title", {nodeNumber + 1});
  if (engine::Text* caption = GetTextLabel(battleButton_))
    NullSafeSetTextFromLoc(engine::Ref(caption), "guildwar_battle_button", {node.energyCost});
  NullSafeSetTextFromLoc(bannerDefenseText_, "guildwar_node_banner_undefended", {node.bannersPerTick});
  SafeSetActive(bannersText_, isOwn && isDefended);
  NullSafeSetTextFromLoc(bannersText_, "guildwar_node_banner_defended", {node.bannersPerTick});
  if (background_) background_->SetColor(Manager<War>().getColorForGuild(node.controllingGuildID));
  // Guards are drawn by lot: those that show stay.
  const bool isSame = std::exchange(nodeID_, node.nodeID) == node.nodeID;
  if (!isSame || !isNobodys || !missionXML_) {
    for (const auto& portrait : characterPortraits_) SafeSetActive(portrait, false);
    missionXML_ = nullptr;
    isNobodys ? ShowGuards(node) : ShowHolder(node);
  }
  shownSeconds_ = -1;
  UpdateTimeSensitiveContent();
}

template <class War>
void WarNodeContentCell<War>::ShowGuards(const typename War::Node& node) {
  missionXML_ = Definitions::Load<MissionXML>(node.missionXML);
  if (!missionXML_ || missionXML_->Stages.empty()) return;
  const auto enemies = StageEnemies::Of(*missionXML_, missionXML_->Stages.back(), node.nodeLevel);
  for (std::size_t i = 0; i < std::min(enemies.size(), characterPortraits_.size()); ++i) {
    SafeSetActive(characterPortraits_[i], true);
    characterPortraits_[i]->setCharacter(enemies[i]);
  }
}

template <class War>
void WarNodeContentCell<War>::ShowHolder(const typename War::Node& node) {
  if (guildInfoVis_)
    guildInfoVis_->LoadAndSetInfoForGukey(
        node.controllingGuildID.ToString(),
        Manager<War>().guildWar()->getSpriteFrameNameForGuild(node.controllingGuildID));
  if (playerInfoPanel_ && !node.controllingPlayerID.IsEmpty())
    playerInfoPanel_->setPlayer(node.controllingPlayerID.ToString(), false, false);
  LoadTeam(node);
}

template <class War>
void WarNodeContentCell<War>::LoadTeam(const typename War::Node& node) {
  typename War::GetTeamRequest request;
  for (const QxGukey& id : node.controllingTeamIDs)
    if (!GlobalDataCache::getCharacterForKey(id)) request.characterIDs.push_back(id);
  if (request.characterIDs.empty()) return ShowTeam();
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None},
                                   Bound(this, [this, nodeID = nodeID_](ResponseResult, const auto* response) {
                                     if (!response || !response->success) return;
                                     for (const QxItem_PlatformHeroItem& item : response->team.heroes)
                                       if (auto hero = GlobalDataCache::characterFromPlatformItem(item, false))
                                         GlobalDataCache::addCharacterData(std::move(hero));
                                     if (nodeID == nodeID_) ShowTeam();
                                   }));
}

template <class War>
void WarNodeContentCell<War>::ShowTeam() {
  const auto* node = Shown();
  if (!node) return;
  for (std::size_t i = 0; i < characterPortraits_.size(); ++i) {
    const auto hero = i < node->controllingTeamIDs.size()
                          ? GlobalDataCache::getCharacterForKey(node->controllingTeamIDs[i])
                          : nullptr;
    SafeSetActive(characterPortraits_[i], hero != nullptr);
    if (hero) characterPortraits_[i]->setCharacter(hero);
  }
}

/// For a while after it was taken, nobody can attack a node or change its defenders.
template <class War>
void WarNodeContentCell<War>::UpdateTimeSensitiveContent() {
  const auto* node = Shown();
  const bool isOver = !node || Manager<War>().guildWar()->times.inPostPhase();
  std::int32_t seconds = 0;
  if (!isOver) {
    const bool isOwn = IsOwnGuild(node->controllingGuildID);
    const std::int32_t shield = GameData::Current().gameDefs.Get<std::int32_t>(
        isOwn ? "guild_war_seconds_after_set_defense" : "guild_war_seconds_after_attack_shield");
    const double elapsed = (ClientTime::CurrentTime() - node->takenTimestamp).TotalSeconds();
    seconds = std::max(shield - TruncateToInt32(elapsed), 0);
  }
  if (std::exchange(shownSeconds_, isOver ? -2 : seconds) == (isOver ? -2 : seconds)) return;
  battleButton_->SetInteractable(!isOver && seconds == 0);
  defenseButton_->SetInteractable(!isOver && seconds == 0);
  SafeSetActive(attackedInText_, seconds > 0);
  if (seconds > 0) NullSafeSetTextFromLoc(attackedInText_, "guildwar_secondsUntilAttack", {seconds});
}

template class WarNodeContentCell<FirstWar>;

}  // namespace corvane
