#pragma once

#include "features/worldmap/nodes/BasicRegionCell.h"
#include "features/worldmap/temples/TempleNodeVis.h"
#include "gamedata/Timespans.h"

namespace engine {
class Slider;
}

namespace corvane {

class FestivalWidget;

/// A temple or dungeon in the list of its group: when it is open, its floors, and how far a raid there is.
class TempleRegionCell : public BasicRegionCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  void SetTemple(const std::string& regionKey) override;

 protected:
  /// The buttons of the kind that the cell has.
  virtual void BindNodes(engine::Binding& bind) { BindNodesAs<TempleNodeVis>(bind); }
  template <class NodeVis>
  void BindNodesAs(engine::Binding& bind) {
    std::vector<engine::Ref<NodeVis>> nodes;
    bind("nodeVisList", nodes);
    nodeVisList.assign(nodes.begin(), nodes.end());
  }

  /// Why the player may not enter; empty when that is allowed.
  virtual std::string LockedText() const;
  void SetView() override;
  virtual void SetUpNodes();
  /// What the button of that floor, from 0, stands for.
  virtual BasicNodeVis::Setup SetupOf(std::int32_t floor) const;
  /// Whether it can be played now.
  virtual void SetView_IsAvailable(bool /*available*/) {}
  virtual void SetNodeContainerActive(bool active);
  virtual void SetProgressBarShowing(bool showing);
  bool isProgressMode() const { return isProgressMode_; }
  /// Once a second.
  virtual void RefreshStatus();
  /// The raid in the place of the nodes, or these again.
  void ShowRaid();

  engine::Ref<engine::SceneObject> progressContainer;
  engine::Ref<engine::Button> viewProgressButton, completeButton;
  engine::Ref<engine::Text> progressText, dropsText;
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<FestivalWidget> festivalIndicator;  ///< a currency that can be found there only now

 private:
  std::int32_t lockedFloorsShown_ = 0;
  void ShowTime();
  void ShowFestival(const Row& schedule) const;

  DateTime closes_ = Never, opens_ = Never;
  bool isProgressMode_ = false;
  int framesUntilRefresh_ = 0;
};

}  // namespace corvane
