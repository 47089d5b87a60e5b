#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class CurrencyHudController;
class RiftExploreDialogController;
class StoryRegion;
class StoryRegionView;

/// "WorldMap": the main screen with the board.
class WorldMapScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
  bool OnBackButtonClicked() override;
  /// Opens a place of the map by its name in links of events, such as "arena", or "region" with a key.
  void NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                          std::function<void()> onDone) override;

 private:
  struct Subscene;
  static const Subscene subscenes[];

  void ShowBoard();
  template <class Event, class Handler>
  void WhileShown(Handler handler);
  /// Returns null if the player does not have the region.
  StoryRegionView* ShowStory(const std::string& storyKey);
  void HideStory();
  engine::Routine WatchContent();
  engine::Routine ForgetOldPictures();
  engine::Routine MoveToAndOpenDialog(std::string storyRegionKey, std::function<void()> onDone);

  static constexpr double secondsOfPictures = 300;
  engine::Ref<StoryRegionView> storyRegionView;
  engine::Ref<RiftExploreDialogController> riftExploreView;
  engine::Ref<engine::SceneObject> storyPanel_;  // the view and its surroundings
  engine::Ref<CurrencyHudController> currencyHudController_;
  std::vector<Subscription> whileShown_;
  double forgetsAt_ = secondsOfPictures;
};

}  // namespace corvane
