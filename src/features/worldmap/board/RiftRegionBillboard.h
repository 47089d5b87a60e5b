#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "foundation/EventManager.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class BaseRiftRegion;
class CurrencyFullIndicator;
class FestivalWidget;
class QxCoopTask;

/// The panel above a region of the board with its state, the progress of a raid or exploration, and waiting rewards. It
/// follows changes of the region. While an airship is there, a marker shows the way, even if the region is outside of
/// the display.
class RiftRegionBillboard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override { InternalUpdate(); }

  struct Setup {
    std::shared_ptr<BaseRiftRegion> region = {};   ///< null if it represents several regions
    engine::Ref<engine::SceneObject> target = {};  ///< its place on the board
    std::function<void()> onClicked = {};
    std::function<bool()> checkIfActive = {};  ///< decides whether it can be visible; default is always
    std::string indicatorLocation = {};
    std::vector<std::string> festivalCurrencies = {};  ///< shown during their festival
    engine::Ref<CurrencyFullIndicator> currencyFullIndicator = {};
  };
  virtual void Init(Setup setup);
  /// Takes effect in the next step.
  virtual void SetRegion(std::shared_ptr<BaseRiftRegion> region);
  /// Moves the map as soon as it is visible, unless the panel is already free of the buttons at the edges.
  void ComeIntoView() { comesIntoView_ = true; }

 protected:
  static constexpr std::int32_t TICK_FRAME_DELAY = 60;

  // Hooks for derived classes. The first and last are called in each step, the others every two seconds and after
  // changes of the region.
  virtual void InternalUpdate();
  virtual void SyncBillboard();
  virtual void SetView();
  virtual void UpdateFestivalIndicators();
  virtual void UpdateCurrencyFullIndicator();
  virtual void SyncAirshipOverlay();

  void RegionUpdated() { frameCounter = TICK_FRAME_DELAY; }
  void UpdateState();
  void ShowCompleteButton();
  void ShowViewProgressButton(float progress);
  void ShowProgress(float progress);
  /// Shows the marker of an airship if `isOut` is set. It stays at the edge while the place is outside of the display.
  void PlaceAirshipOverlay(bool isOut);
  void ShowStatusText();

  std::int32_t frameCounter = 0;
  engine::Ref<engine::Text> statusText, headerText, progressText;
  engine::Ref<engine::Button> collectButton, viewProgressButton, airshipButton;
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<engine::SceneObject> progressContainer, airshipOverlay, airshipPointerOverlay;
  engine::Ref<FestivalWidget> festivalWidget;
  Setup setup_;

 private:
  void MoveCameraHere() const;
  void ShowExploration();
  void ShowCoopTask(const QxCoopTask* task);
  void ShowTimeLeft(const char* textKey, float seconds);
  void UpdateFestivalIndicators(bool anyOthersActive);

  engine::Vec2 padding_[2];  // margins of the marker as fractions of the display: left and right, bottom and top
  engine::Vec2 airshipOverlayStart_;
  bool comesIntoView_ = false;
  std::int32_t lastState_ = -1;
  float lastProgress_ = -1;
  float lastExpirationTime_ = 0;
  Subscription regionUpdated_;
};

/// A small mark for a region with activity. A tap opens the region.
class SimpleRegionBillboard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void Init(std::function<void()> onClicked);

 protected:
  virtual std::string collectButtonTextLoc() const { return "worldmap_raid_view_progress"; }
  virtual std::string headerTextLoc() const { return "worldmap_raid_raiding_battling_in_progress"; }

 private:
  engine::Ref<engine::Button> viewProgressButton_;
  engine::Ref<engine::SceneObject> progressContainer_;
  engine::Ref<engine::Text> collectButtonText_, headerText_;
  float minScale_ = 1.5f;
};

}  // namespace corvane
