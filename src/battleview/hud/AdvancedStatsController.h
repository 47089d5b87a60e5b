#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/units/BattleEntity.h"
#include "gamedata/StatType.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class Character;

/// A source of a stat and its amount.
class AdvancedStatsContentCellStat : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& desc, const std::string& amt);

 private:
  engine::Ref<engine::Text> desc_, amt_;
};

/// A stat with its sources and total.
class AdvancedStatsContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Returns false if all amounts are 0.
  bool Init(StatType stat, const Character& hero);

 private:
  engine::Ref<engine::Text> title_, total_;
  engine::Ref<engine::SceneObject> lines_;
  engine::Prototype<AdvancedStatsContentCellStat> line_;
};

/// A group of stats, which its template lists.
class StatTypePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::vector<std::string> statTypes;
  bool showIfBlank = false;  ///< also show stats without sources
};

/// "AdvancedStats": the sources of all stats of a hero.
class AdvancedStatsController : public ScreenDialogController {
 public:
  static constexpr const char* SCREEN_KEY = "AdvancedStats";
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(const Character& hero);

  struct Line {
    std::string source;  ///< end of its text keys
    double amount;       ///< as displayed: 10 for 10%
    bool operator==(const Line&) const = default;
  };
  /// Returns the sources of a stat. The hero's own strength comes first, even if it is 0, unless the stat has none. The
  /// last line is the total.
  static std::vector<Line> Explain(const Character& hero, StatType stat);

 private:
  engine::Ref<engine::Text> title_;
  std::vector<engine::Ref<StatTypePanel>> panels_;
  engine::Prototype<AdvancedStatsContentCell> cell_;
  const Character* hero_ = nullptr;  // only to recognise it
};

}  // namespace corvane
