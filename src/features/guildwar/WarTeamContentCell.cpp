#include "features/guildwar/WarTeamContentCell.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

template <class War>
void WarTeamContentCell<War>::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("characterPortraits", characterPortraits_, engine::Need::Required, 4);
  bind("attackedInText", attackedInText_);
  bind("bannersText", bannersText_, engine::Need::Optional);
}

template <class War>
void WarTeamContentCell<War>::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

template <class War>
const typename War::Node* WarTeamContentCell<War>::Shown() const {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  return war ? war->getNodeByID(nodeID_) : nullptr;
}

template <class War>
void WarTeamContentCell<War>::ShowNode(const Node& node) {
  nodeID_ = node.nodeID;
  SafeSetActive(bannersText_, IsOwnGuild(node.controllingGuildID) && !node.controllingPlayerID.IsEmpty());
  NullSafeSetTextFromLoc(bannersText_, "guildwar_node_banner_defended", {node.bannersPerTick});
  shownSeconds_ = -1;
  UpdateTimeSensitiveContent();
}

template <class War>
void WarTeamContentCell<War>::ShowTeamOf(const Node& node) {
  typename War::GetTeamRequest request;
  for (const QxGukey& id : node.controllingTeamIDs)
    if (!GlobalDataCache::getCharacterForKey(id)) request.characterIDs.push_back(id);
  if (request.characterIDs.empty()) return ShowHeroes();
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None},
                                   Bound(this, [this, nodeID = nodeID_](ResponseResult, const auto* response) {
                                     if (!response || !response->success) return;
                                     for (const QxItem_PlatformHeroItem& item : response->team.heroes)
                                       if (auto hero = GlobalDataCache::characterFromPlatformItem(item, false))
                                         GlobalDataCache::addCharacterData(std::move(hero));
                                     if (nodeID == nodeID_) ShowHeroes();
                                   }));
}

template <class War>
void WarTeamContentCell<War>::ShowHeroes() {
  const Node* node = Shown();
  if (!node) return;
  for (std::size_t i = 0; i < characterPortraits_.size(); ++i) {
    const auto hero = i < node->controllingTeamIDs.size()
                          ? GlobalDataCache::getCharacterForKey(node->controllingTeamIDs[i])
                          : nullptr;
    SafeSetActive(characterPortraits_[i], hero != nullptr);
    if (hero) characterPortraits_[i]->setCharacter(hero);
  }
  ShowWoundsOf(*node);
}

template <class War>
void WarTeamContentCell<War>::ShowWoundsOf([[maybe_unused]] const Node& node) const {
  if constexpr (std::is_same_v<War, SecondWar>)
    for (std::size_t i = 0; i < characterPortraits_.size(); ++i)  // clear unused ones, since cells are reused
      characterPortraits_[i]->SetCharacterDamageData(i < node.controllingTeamDamageData.size()
                                                         ? node.controllingTeamDamageData[i]
                                                         : QxGuildWar2_CharacterDamageData());
}

template <class War>
void WarTeamContentCell<War>::UpdateTimeSensitiveContent() {
  const Node* node = Shown();
  constexpr std::int32_t closed = -2;
  std::int32_t seconds = closed;
  if (node && !IsClosed(LocalPlayer().Get<typename War::Manager>().guildWar()->times)) {
    const std::int32_t shield = GameData::Current().gameDefs.Get<std::int32_t>(
        IsOwnGuild(node->controllingGuildID) ? "guild_war_seconds_after_set_defense" : War::attackShield);
    const double elapsed = (ClientTime::CurrentTime() - node->takenTimestamp).TotalSeconds();
    seconds = std::max(shield - TruncateToInt32(elapsed), 0);
  }
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  AllowDeeds(seconds == 0);
  SafeSetActive(attackedInText_, seconds > 0);
  if (seconds > 0) NullSafeSetTextFromLoc(attackedInText_, "guildwar_secondsUntilAttack", {seconds});
}

template class WarTeamContentCell<FirstWar>;
template class WarTeamContentCell<SecondWar>;

}  // namespace corvane
