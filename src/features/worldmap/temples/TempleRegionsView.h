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

/// Base of the screens for groups of regions. They follow changes of the map and can open the launch screen of a node.
class BaseTempleRegionsView : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void ScreenDidAppear() override;

  void SetType(TempleType type);
  /// Opens the launch screen of a node as soon as its cell exists.
  void Play(ShowAndPlayTempleMessage request) { pendingPlayMissionRequest_ = std::move(request); }
  /// Shows the raids, starting with one of them.
  void OnViewRaids(const ViewRaidsEvent& message);

 protected:
  /// Shows the current regions.
  virtual void Refresh() = 0;
  virtual bool IsFilled() const { return true; }
  /// Returns the cell of a region, or null.
  virtual BasicRegionCell* FindCell(std::string_view regionKey) const = 0;
  /// Requests a refresh, which waits until the screen is visible.
  void NeedsRefresh() { needsRefresh_ = true; }
  /// Shows the number of dungeon keys if an open region needs them.
  void ShowEventKeys();

  std::vector<std::string> regionKeys_;
  engine::Ref<engine::Text> title;
  engine::Ref<engine::SceneObject> eventCurrencyContainer;

 private:
  /// Continues with a node that was chosen before the screen opened.
  void TakeQueuedRequest();
  void PlayPending();

  std::optional<ShowAndPlayTempleMessage> pendingPlayMissionRequest_;
  bool needsRefresh_ = false;
};

/// "Temples": a list of all regions in a group. Open ones come first, then those that will open, then those that the
/// story has not unlocked.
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

/// "TempleLostDungeon": the open region of a group, or its first one if all are closed, with its floors in a row.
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
