/*
 * Decides battles between the player's heroes and a node's mission by running the simulation until
 * it ends. Fight plays one battle and keeps the two counters, while BestAgainst plays trial
 * battles with candidate teams that Heroes proposes. Both go through Wins, the one place that
 * builds and ticks a battle.
 */
#pragma once

#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "month/Heroes.h"

namespace corvane::month {

struct Node {
  std::string region, key;
  int level = 0;
};

/// Runs real battles without display.
class Battles {
 public:
  Battles(const Account& account, const Heroes& heroes) : account_(account), heroes_(heroes) {}

  using Team = Heroes::Team;
  int fought = 0, won = 0;

  QxMission_MissionResult Fight(const Node& node, const Team& team) {
    ++fought;
    if (!Wins(node, team)) return QxMission_MissionResult::Defeat;
    ++won;
    return QxMission_MissionResult::Victory;
  }
  /// Returns the first team that would win, because players know which elements help.
  Team BestAgainst(const Node& node) const {
    using enum HeroType;
    using enum ElementType;
    // At most 6 * 3 = 18 trial battles run here, and none of them changes fought or won.
    for (const ElementType element : {None, Fire, Water, Nature, Light, Dark})
      for (const Heroes::Places& places : {Heroes::Places{{attack, 3}, {defense, 1}, {support, 1}},
                                           {{attack, 4}, {support, 1}},
                                           {{attack, 2}, {defense, 1}, {support, 2}}})
        if (const Team team = heroes_.Best(places, element); Wins(node, team)) return team;
    // No candidate won, so this team comes without a promise of victory.
    return heroes_.Best();
  }

 private:
  bool Wins(const Node& node, const Team& team) const {
    std::vector<std::shared_ptr<BattleEntity>> units;
    for (const QxItem_HeroItem* hero : team)
      units.push_back(GlobalDataCache::characterFromPlatformItem(account_.player.Shown(*hero), false));
    // The node's key selects the table row that names the mission; the node itself adds only the
    // level.
    const auto mission = account_.data.nodeTypesData.At(node.key).Get<std::string>("missionFixed");
    const auto info = std::make_shared<MissionInfo>(units, mission, MissionType::StoryBattle, QxGukey(), node.level);
    const auto battle = std::make_shared<MissionInstance>(info, true);
    battle->beginMission();
    while (battle->IsRunning()) battle->tick();
    // A battle that ends in any way but Victory counts as lost.
    return battle->missionResult == QxMission_MissionResult::Victory;
  }

  const Account& account_;
  const Heroes& heroes_;
};

}  // namespace corvane::month
