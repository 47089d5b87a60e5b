#pragma once

#include "features/worldmap/nodes/BasicRegionCell.h"
#include "features/worldmap/temples/TempleNodeVis.h"
#include "gamedata/Timespans.h"

namespace engine {
class Slider;
}

namespace corvane {

class FestivalWidget;

/// A temple or dungeon in a list, with its opening times, floors and the progress of a raid.
class TempleRegionCell : public BasicRegionCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  void SetTemple(const std::string& regionKey) override;

 protected:
  /// Binds the buttons with the class for this kind of cell.
  virtual void BindNodes(engine::Binding& bind) { BindNodesAs<TempleNodeVis>(bind); }
  template <class NodeVis>
  void BindNodesAs(engine::Binding& bind) {
    std::vector<engine::Ref<NodeVis>> nodes;
    bind("nodeVisList", nodes);
    nodeVisList.assign(nodes.begin(), nodes.end());
  }

  /// Returns the reason why the player cannot enter, or an empty text.
  virtual std::string LockedText() const;
  void SetView() override;
  virtual void SetUpNodes();
  /// Returns the data for the button of a floor, starting at 0.
  virtual BasicNodeVis::Setup SetupOf(std::int32_t floor) const;
  /// Called with whether the region can currently be played.
  virtual void SetView_IsAvailable(bool /*available*/) {}
  virtual void SetNodeContainerActive(bool active);
  virtual void SetProgressBarShowing(bool showing);
  bool isProgressMode() const { return isProgressMode_; }
  /// Called once per second.
  virtual void RefreshStatus();
  /// Shows either the raid or the nodes.
  void ShowRaid();

  engine::Ref<engine::SceneObject> progressContainer;
  engine::Ref<engine::Button> viewProgressButton, completeButton;
  engine::Ref<engine::Text> progressText, dropsText;
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<FestivalWidget> festivalIndicator;  ///< currency that is temporarily available there

 private:
  std::int32_t lockedFloorsShown_ = 0;
  void ShowTime();
  void ShowFestival(const Row& schedule) const;

  DateTime closes_ = Never, opens_ = Never;
  bool isProgressMode_ = false;
  int framesUntilRefresh_ = 0;
};

}  // namespace corvane
