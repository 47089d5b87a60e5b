/*
 * Draws the map of a war: territories with their names, colours and shares, and lines between
 * neighbours. The board collects the markers of its template by id when it is created. An event
 * about the whole war leads to `InitTerritories`, one about a territory or node to
 * `UpdateSingleTerritory`. Both read the present state from the manager rather than from the
 * event, and finish by recolouring the lines. While the board is disabled they do nothing, and
 * enabling it catches up.
 */
#include "features/guildwar/WarBoard.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "foundation/Logger.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/controls/SegmentedBar.h"
#include "ui/screens/KeptBoard.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

template <class War>
const typename War::Manager& Manager() {
  return LocalPlayer().Get<typename War::Manager>();
}

}  // namespace

// --- a territory ---

template <class War>
void WarTerritoryObject<War>::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind.Value("territoryDisplayID", territoryDisplayID);
  bind("territoryName", territoryName_);
  bind("bannerImage", bannerImage_, Optional);
  bind("fortificationImage", fortificationImage_, Optional);
  bind("fortificationColorImage", fortificationColorImage_, Optional);
  bind("bountyImage", bountyImage_, Optional);
  bind("airshipObject", airshipObject_, Optional);
  bind("segmentedControlBar", segmentedControlBar_, Optional);
}

template <class War>
void WarTerritoryObject<War>::OnCreated() {
  Object().template GetOrAdd<engine::Button>().onClick.Add(
      [this] { EventManager::Fire(WarTerritoryClicked<War>(territoryDisplayID)); });
}

template <class War>
void WarTerritoryObject<War>::SetTerritoryInfo(const typename War::Territory& territory) {
  const auto& manager = Manager<War>();
  NullSafeSetText(territoryName_, manager.guildWar()->getNameForTerritory(territory.territoryID));
  SafeSetActive(airshipObject_, std::ranges::count(territory.nodes, LocalPlayer().KesplayerGukey(),
                                                   &War::Node::controllingPlayerID) > 0);
  ShowHolders(territory);
  const engine::Color color = manager.getColorForGuild(territory.controllingGuildID);
  if (bannerImage_) bannerImage_->SetColor(color);
  if (fortificationColorImage_) fortificationColorImage_->SetColor(color);
  SafeSetActive(fortificationImage_, territory.fortBuilt);
  SafeSetActive(bountyImage_, std::ranges::count(territory.bounties, OwnGuild(), &QxGuildWar_Bounty::guildID) > 0);
}

/// Order: the player's guild, other guilds, nobody.
template <class War>
void WarTerritoryObject<War>::ShowHolders(const typename War::Territory& territory) {
  if (!segmentedControlBar_) return;
  const auto& manager = Manager<War>();
  std::vector<float> amounts;
  std::vector<engine::Color> colors;
  // Each guild takes its share from `rest`, and what is left belongs to nobody. With 5 nodes, 2
  // held by the player's guild and 1 by the only other guild, the bar gets 0.4, 0.2 and 0.4.
  float rest = 1;
  const auto add = [&](const QxGukey& guild) {
    const auto held = std::ranges::count(territory.nodes, guild, &War::Node::controllingGuildID);
    // A territory without nodes would divide by zero. Here each guild gets 0 instead, and the
    // whole bar stays with nobody.
    amounts.push_back(held > 0 ? static_cast<float>(held) / static_cast<float>(territory.nodes.size()) : 0);
    colors.push_back(manager.getColorForGuild(guild));
    rest -= amounts.back();
  };
  const QxGukey own = OwnGuild();
  // If the player's guild is not part of this war, it gets no segment. The loop below skips it, as
  // it would otherwise be counted twice.
  if (manager.guildWar()->getGuildInfo(own)) add(own);
  for (const QxGuildWar_GuildInfo& guild : manager.guildWar()->getGuilds())
    if (guild.guildID != own) add(guild.guildID);
  // Subtracting fractions such as three thirds can leave a tiny or negative remainder, which must
  // not appear as a segment. The entry stays even at 0, since amounts and colours are matched by
  // position.
  amounts.push_back(rest > 0.001f ? rest : 0);
  colors.push_back(manager.getColorForNoGuild());
  segmentedControlBar_->SetAmountsForSegments(amounts);
  segmentedControlBar_->SetColorsForSegments(colors);
}

// --- the board ---

template <class War>
KeptBoard& WarBoard<War>::Kept() {
  // A static in a template exists once for each war, so both wars have a board of their own, made
  // on first use.
  static KeptBoard board("guildwarbase2", War::board, War::screen, {"atlas-guild-war", "atlas-worldboard"});
  return board;
}

template <class War>
void WarBoard<War>::Bind(engine::Binding& bind) {
  bind("lineLayerObject", lineLayerObject_);
  bind("lineTemplate", lineTemplate_);
}

template <class War>
void WarBoard<War>::OnCreated() {
  Object().template ForEachInChildren<WarTerritoryObject<War>>(
      [this](auto& territory) { territories_[territory.territoryDisplayID] = &territory; });
  Object().template ForEachInChildren<GuildWarGuildObject>([this](auto& guild) { guilds_.emplace_back(&guild); });
  Listen<WarRefreshed<War>>([this](const auto&) {
    InitTerritories();
    if (ActiveAndEnabled()) MoveCameraToHome();  // the war may have been loaded after the board appeared
  });
  Listen<WarTerritoryRefreshed<War>>([this](const auto& event) { UpdateSingleTerritory(event.territoryID); });
  Listen<WarNodeRefreshed<War>>([this](const auto& event) { UpdateSingleTerritory(event.territoryID); });
}

template <class War>
void WarBoard<War>::InitTerritories() {
  const auto* war = Manager<War>().guildWar();
  // Leaving early loses nothing, because `WarRefreshed` and `OnEnabled` each call this again.
  if (!war || !ActiveAndEnabled()) return;
  for (const auto& territory : war->territories()) {
    const auto shown = territories_.find(territory.territoryID);
    if (shown == territories_.end() || !shown->second)
      Logger::Error("failed to update territory", Logger::LocalAndRemote, {{"territory", territory.territoryID}});
    else
      shown->second->SetTerritoryInfo(territory);
  }
  // `home_` must be set before `MoveCameraToHome` reads it, so the listener refreshes the board
  // first and moves the camera second.
  for (const auto& guild : guilds_)
    if (guild && guild->SetGuild(*war)) home_ = guild->Object().GetPlace().position;
  // The neighbours come from the war, so the lines are made on the first refresh that has one and
  // are later just recoloured.
  if (lines_.empty()) DrawLines();
  RecolorLines();
}

template <class War>
void WarBoard<War>::UpdateSingleTerritory(const std::string& territoryID) {
  if (!ActiveAndEnabled()) return;  // `OnEnabled` refreshes everything
  const auto* territory = Manager<War>().guildWar()->getTerritoryByID(territoryID);
  const auto shown = territories_.find(territoryID);
  if (territory && shown != territories_.end() && shown->second) shown->second->SetTerritoryInfo(*territory);
  RecolorLines();
}

/// Moves only once per war, so that players find the board as they left it.
template <class War>
void WarBoard<War>::MoveCameraToHome() const {
  // Shared by all boards of this kind of war, so it outlives a single board. `exchange` stores the
  // new id and yields the old one: war A moves the camera, A again does not, B does.
  static QxGukey seen;
  const auto* war = Manager<War>().guildWar();
  if (war && std::exchange(seen, war->GetActivityID()) != war->GetActivityID())
    EventManager::Fire(CameraMoveToMessage(home_, 0.4f));
}

template <class War>
void WarBoard<War>::DrawLines() {
  for (const auto& [from, territory] : territories_)
    for (const std::string& to : Manager<War>().guildWar()->getAdjacencyListForTerritory(from)) {
      // If neighbours name each other, the pair a and b turns up twice. It is drawn from a, while
      // b finds `from > to` and skips it. A pair listed only under b would get no line. Neighbours
      // without a marker are skipped too, as they have no position.
      if (!territories_.contains(to) || from > to) continue;
      GuildWarLineScript& line = lineTemplate_.Copy(lineLayerObject_.Get());
      line.Object().SetActive(true);
      line.Connect(PositionOf(from), PositionOf(to));
      lines_.push_back({from, to, &line});
    }
}

template <class War>
void WarBoard<War>::RecolorLines() {
  const auto& manager = Manager<War>();
  const auto colorOf = [&](const std::string& territory) {
    return manager.getColorForGuild(manager.guildWar()->ControllingGuildForTerritory(territory));
  };
  for (const Line& its : lines_)
    if (its.line) its.line->SetColors(colorOf(its.from), colorOf(its.to), manager.getColorForNoGuild());
}

template <class War>
engine::Vec2 WarBoard<War>::PositionOf(std::string_view territoryID) const {
  const auto territory = territories_.find(territoryID);
  return territory == territories_.end() ? engine::Vec2() : territory->second->Object().GetPlace().position;
}

template <class War>
engine::Vec2 WarBoard<War>::HomeOf(std::int32_t guildIndex) const {
  // Guild indices start at 0 and slots at 1, so index 0 looks for slot 1.
  for (const auto& guild : guilds_)
    if (guild && guild->Slot() == guildIndex + 1) return guild->Object().GetPlace().position;
  return {};
}

template class WarTerritoryObject<FirstWar>;
template class WarBoard<FirstWar>;
template class WarTerritoryObject<SecondWar>;
template class WarBoard<SecondWar>;

}  // namespace corvane
