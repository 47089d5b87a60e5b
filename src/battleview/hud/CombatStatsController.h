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

/// What a hero did, with its bars measured against its whole side.
struct HeroStats {
  std::shared_ptr<Character> hero;  ///< null for one whom nobody can describe any more
  HeroDamageExtended done;
  std::shared_ptr<const HeroDamageExtended> ofItsSide;
};

/// A hero with a bar for each statistic that is shown. Bars and number count up.
class CombatStatsContentCell : public ScrollViewContentCell {
 public:
  using Types = std::vector<BattleDetail::Type>;

  void Bind(engine::Binding& bind) override;
  void OnStep() override;
  void Init(const HeroStats& stats, const Types& types, bool fromZero);

 private:
  /// Follows its target: at least by 1 each step, and never beyond.
  struct Lerped {
    double shown = 0;
    std::int64_t target = 0;
    bool Approach(double rate, double seconds);  ///< false when it was there already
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

/// One side of a battle.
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

/// "CombatStats": who did how much in a battle. "CombatStats_mini" follows one that is being fought.
class CombatStatsController : public ScreenDialogController {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  /// Opens it, unless it is open. `overrides` are heroes that the client cannot know, such as a raid's boss.
  static void OnCombatStatsButtonClick(const QxMission_MissionDamageSummary& summary, const Heroes& overrides = {});
  /// Opens the small one beside the battle, or closes it.
  static void ToggleLiveView(const std::shared_ptr<const MissionInstance>& battle);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(const QxMission_MissionDamageSummary& summary, const Heroes& overrides = {});
  void SwitchDamageType(const CombatStatsContentCell::Types& types);
  bool ShowsDialogDivider() const override { return showsDivider_; }

 private:
  /// What each hero did, in the order of the battle.
  using Records = std::vector<std::pair<std::shared_ptr<Character>, HeroDamageExtended>>;
  void ShowSides(Records records);
  engine::Routine Follow(std::shared_ptr<const MissionInstance> battle);

  bool showsDivider_ = true;
  std::vector<engine::Ref<CombatStatsTeam>> teams_;  // one a side
  engine::Ref<TabButtonGroup> types_;                // called by the names of the statistics
};

}  // namespace corvane
