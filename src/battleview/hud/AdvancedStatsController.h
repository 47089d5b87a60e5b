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

/// A source of a stat, and how much comes from it.
class AdvancedStatsContentCellStat : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::string& desc, const std::string& amt);

 private:
  engine::Ref<engine::Text> desc_, amt_;
};

/// One stat, with its sources and what they come to.
class AdvancedStatsContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// False when nothing gives anything to it.
  bool Init(StatType stat, const Character& hero);

 private:
  engine::Ref<engine::Text> title_, total_;
  engine::Ref<engine::SceneObject> lines_;
  engine::Prototype<AdvancedStatsContentCellStat> line_;
};

/// Stats that belong together, named by its template.
class StatTypePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::vector<std::string> statTypes;
  bool showIfBlank = false;  ///< also those to which nothing gives anything
};

/// "AdvancedStats": where each stat of a hero comes from.
class AdvancedStatsController : public ScreenDialogController {
 public:
  static constexpr const char* SCREEN_KEY = "AdvancedStats";
  void Bind(engine::Binding& bind) override;
  void Init(const Character& hero);

  struct Line {
    std::string source;  ///< the end of its texts' keys
    double amount;       ///< as it is read: 10 for 10%
    bool operator==(const Line&) const = default;
  };
  /// The sources of a stat that give anything, the hero's own strength first and always, unless the stat has none; last
  /// of all the total.
  static std::vector<Line> Explain(const Character& hero, StatType stat);

 private:
  engine::Ref<engine::Text> title_;
  std::vector<engine::Ref<StatTypePanel>> panels_;
  engine::Prototype<AdvancedStatsContentCell> cell_;
};

}  // namespace corvane
