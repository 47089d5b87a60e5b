#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "battle/flow/BattleDetailTracker.h"
#include "engine/Routine.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class CharacterPortraitContainer;
class MissionInstance;
class TabButtonGroup;

/// The statistics of a hero and the sums of its team, which determine the length of the bars.
struct HeroStats {
  std::shared_ptr<Character> hero;  ///< null if the hero is unknown
  HeroDamageExtended done;
  std::shared_ptr<const HeroDamageExtended> ofItsSide;
};

/// A hero with a bar for each visible statistic. Bars and numbers are animated.
class CombatStatsContentCell : public ScrollViewContentCell {
 public:
  using Types = std::vector<BattleDetail::Type>;

  void Bind(engine::Binding& bind) override;
  void OnStep() override;
  void Init(const HeroStats& stats, const Types& types, bool fromZero);

 private:
  /// Moves towards its target by at least 1 per step, without passing it.
  struct Lerped {
    double shown = 0;
    std::int64_t target = 0;
    bool Approach(double rate, double seconds);  ///< returns false if it was already there
  };
  struct Bar {
    engine::Ref<engine::Slider> slider;
    Lerped value, maximum;
  };
  void ShowBar(BattleDetail::Type type);

  engine::Ref<CharacterPortraitContainer> portraitContainer_;
  engine::Ref<engine::Text> valueText_;
  engine::Ref<engine::SceneObject> deadContainer_;
  std::array<Bar, std::size(battleDetailNames)> bars_;  // by type
  Types types_;
};

/// One team of a battle.
class CombatStatsTeam : public engine::Component, public ItemsOf<CombatStatsContentCell, HeroStats> {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(std::vector<HeroStats> heroes) { RefreshItems(*list_, std::move(heroes)); }
  void SwitchDamageType(CombatStatsContentCell::Types types);

 private:
  void Show(CombatStatsContentCell& cell, const HeroStats& stats) override { cell.Init(stats, types_, needsRefresh_); }

  engine::Ref<ScrollViewContentController> list_;
  CombatStatsContentCell::Types types_{BattleDetail::Type::DamageDone};
  bool needsRefresh_ = false;
};

/// "CombatStats": the statistics of a battle. "CombatStats_mini" shows them during the battle.
class CombatStatsController : public ScreenDialogController {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  /// Opens the dialog unless it is open. `overrides` contains heroes that the client cannot know, such as raid bosses.
  static void OnCombatStatsButtonClick(const QxMission_MissionDamageSummary& summary, const Heroes& overrides = {});
  /// Opens or closes the small dialog during a battle.
  static void ToggleLiveView(const std::shared_ptr<const MissionInstance>& battle);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(const QxMission_MissionDamageSummary& summary, const Heroes& overrides = {});
  void SwitchDamageType(const CombatStatsContentCell::Types& types);
  bool ShowsDialogDivider() const override { return showsDivider_; }

 private:
  /// The statistics of each hero in the order of the battle.
  using Records = std::vector<std::pair<std::shared_ptr<Character>, HeroDamageExtended>>;
  void ShowSides(Records records);
  engine::Routine Follow(std::shared_ptr<const MissionInstance> battle);

  bool showsDivider_ = true;
  std::vector<engine::Ref<CombatStatsTeam>> teams_;  // one per team
  engine::Ref<TabButtonGroup> types_;                // named after the statistics
};

}  // namespace corvane
