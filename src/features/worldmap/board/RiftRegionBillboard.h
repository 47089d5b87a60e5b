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

/// The panel over a region of the board: its state, how far a raid or an exploration is, what waits to be collected.
/// It keeps in step with the region by itself. While the region's airship is out, a marker shows where, from the edge
/// of the display when the region lies beyond it.
class RiftRegionBillboard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override { InternalUpdate(); }

  struct Setup {
    std::shared_ptr<BaseRiftRegion> region = {};   ///< null where the billboard speaks for several
    engine::Ref<engine::SceneObject> target = {};  ///< its place on the board, to which the camera goes
    std::function<void()> onClicked = {};
    std::function<bool()> checkIfActive = {};  ///< whether it may show at all; always, without
    std::string indicatorLocation = {};
    std::vector<std::string> festivalCurrencies = {};  ///< that can be found here while their festival runs
    engine::Ref<CurrencyFullIndicator> currencyFullIndicator = {};
  };
  virtual void Init(Setup setup);
  /// The next step shows it.
  virtual void SetRegion(std::shared_ptr<BaseRiftRegion> region);

 protected:
  static constexpr std::int32_t TICK_FRAME_DELAY = 60;

  // What kinds of billboards refine. All but the first and the last run once in so many steps, and when the region
  // tells of a change.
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
  /// With a marker that shows the way while the target is out of sight.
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
  void ShowExploration();
  void ShowCoopTask(const QxCoopTask* task);
  void ShowTimeLeft(const char* textKey, float seconds);
  void UpdateFestivalIndicators(bool anyOthersActive);

  engine::Vec2 padding_[2];  // of the marker, in parts of the display: left and right, bottom and top
  engine::Vec2 airshipOverlayStart_;
  std::int32_t lastState_ = -1;
  float lastProgress_ = -1;
  float lastExpirationTime_ = 0;
  Subscription regionUpdated_;
};

/// A much smaller one: something goes on here, and a tap shows it.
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
