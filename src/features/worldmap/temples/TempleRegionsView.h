#pragma once

#include <optional>
#include <string>
#include <vector>

#include "features/worldmap/temples/TempleRegionCell.h"
#include "features/worldmap/temples/events.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class EventDialog;
class GuildConquestStatusPanel;
class TempleRegionDifficultySelectorCell;

/// Base of the screens that show the regions of a group. They follow the map, and go on to the launch of a node when
/// somebody asks for it.
class BaseTempleRegionsView : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void ScreenDidAppear() override;

  void SetType(TempleType type);
  /// Goes on to the launch of a node, once there is a cell for it.
  void Play(ShowAndPlayTempleMessage request) { pendingPlayMissionRequest_ = std::move(request); }
  /// Its raids, from one of them on.
  void OnViewRaids(const ViewRaidsEvent& message);

 protected:
  /// Shows what there is now.
  virtual void Refresh() = 0;
  virtual bool IsFilled() const { return true; }
  /// The cell of a region; null when there is none.
  virtual BasicRegionCell* FindCell(std::string_view regionKey) const = 0;
  /// Soon, if it shows.
  void NeedsRefresh() { needsRefresh_ = true; }
  /// The counter of dungeon keys, where an open region costs any.
  void ShowEventKeys();

  std::vector<std::string> regionKeys_;
  engine::Ref<engine::Text> title;
  engine::Ref<engine::SceneObject> eventCurrencyContainer;

 private:
  /// A node to play that was chosen before the screen showed.
  void TakeQueuedRequest();
  void PlayPending();

  std::optional<ShowAndPlayTempleMessage> pendingPlayMissionRequest_;
  bool needsRefresh_ = false;
};

/// "Temples": a group with one region below the other. Those that are open come first, then those that will open, then
/// those that the story has still to open.
class TempleRegionsView final : public BaseTempleRegionsView, public CellsOf<TempleRegionCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void ScreenDidAppear() override;

 private:
  void Refresh() override;
  bool IsFilled() const override;
  BasicRegionCell* FindCell(std::string_view regionKey) const override;
  int NumberOfCellsInTable() override { return static_cast<int>(shownKeys_.size()); }
  void ConfigureCellForIndex(TempleRegionCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> scrollView;
  engine::Ref<GuildConquestStatusPanel> guildPanel;
  std::vector<std::string> shownKeys_;
};

/// "TempleLostDungeon": the one region of a group that is open, with its floors in a row.
class TempleRegionsView_SingleEvent final : public BaseTempleRegionsView {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  void Refresh() override;
  BasicRegionCell* FindCell(std::string_view regionKey) const override;

  void ShowHelp() const;

  engine::Ref<TempleRegionDifficultySelectorCell> regionCell;
  engine::Ref<EventDialog> eventDialog;
};

}  // namespace corvane
