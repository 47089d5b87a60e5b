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

/// A node with the team that defends it, as all rows show it. A team that arrives late is shown only if the row is
/// still about the same node.
template <class War>
class WarTeamContentCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  using Node = typename War::Node;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void UpdateTimeSensitiveContent() override;

 protected:
  /// As it is now; null when it is gone.
  const Node* Shown() const;
  void ShowNode(const Node& node);
  void ShowTeamOf(const Node& node);
  /// Of defenders or guards, in a war that keeps them.
  void ShowWoundsOf(const Node& node) const;
  /// When nothing can be done with a node, and nothing counts down to it.
  virtual bool IsClosed(const WarTimes& times) const { return times.inPostPhase(); }
  /// For a while after it was taken, nobody can attack a node or change its defenders.
  virtual void AllowDeeds(bool allowed) = 0;

  std::string nodeID_;
  std::vector<engine::Ref<CharacterPortraitContainer>> characterPortraits_;

 private:
  void ShowHeroes();

  engine::Ref<engine::Text> attackedInText_, bannersText_;
  std::int32_t shownSeconds_ = -1;  // -1: show them anew, -2: nothing counts down
};

}  // namespace corvane
