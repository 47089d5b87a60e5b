#pragma once

#include <string>
#include <vector>

#include "features/guildwar/AnyWar.h"
#include "features/guildwar/Wars.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Text;
}

namespace corvane {

class CharacterPortraitContainer;

/// Base of cells that show a node and its defenders. Teams that are loaded late are ignored if the cell shows another
/// node by then.
template <class War>
class WarTeamContentCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  using Node = typename War::Node;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void UpdateTimeSensitiveContent() override;

 protected:
  /// Returns the node's current state, or null if it is gone.
  const Node* Shown() const;
  void ShowNode(const Node& node);
  void ShowTeamOf(const Node& node);
  /// Shows the health of defenders or guards. Does nothing in the first war, where nobody keeps wounds.
  void ShowWoundsOf(const Node& node) const;
  /// True while nothing can be done with any node. Hides the countdown.
  virtual bool IsClosed(const WarTimes& times) const { return times.inPostPhase(); }
  /// Enables or disables the actions of the cell. They are disabled for some time after a node was taken, and while
  /// `IsClosed` is true.
  virtual void AllowDeeds(bool allowed) = 0;

  std::string nodeID_;
  std::vector<engine::Ref<CharacterPortraitContainer>> characterPortraits_;

 private:
  void ShowHeroes();

  engine::Ref<engine::Text> attackedInText_, bannersText_;
  std::int32_t shownSeconds_ = -1;  // -1: must be updated, -2: there is no countdown
};

}  // namespace corvane
