#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Binding.h"
#include "foundation/EventManager.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class BaseRiftRegion;
class CurrencyFullIndicator;

/// The panel over a region of the board: its state, how far a raid or an exploration is, what waits to be collected.
/// It keeps in step with the region by itself.
class RiftRegionBillboard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  struct Setup {
    std::shared_ptr<BaseRiftRegion> region = {};  ///< null where the billboard speaks for several
    engine::SceneObject* target = nullptr;        ///< its place on the board, to which the camera goes
    std::function<void()> onClicked = {};
    std::function<bool()> checkIfActive = {};  ///< whether it may show at all; always, without
    std::string indicatorLocation = {};
    CurrencyFullIndicator* currencyFullIndicator = nullptr;
  };
  virtual void Init(Setup setup);
  virtual void SetRegion(std::shared_ptr<BaseRiftRegion> region);

 protected:
  // What kinds of billboards refine; all run once a second, and when the region tells of a change.
  virtual void SyncBillboard();
  virtual void SetView();
  virtual void UpdateFestivalIndicators();
  virtual void SyncAirshipOverlay();  ///< every step

  void ShowCompleteButton();
  void ShowViewProgressButton(float progress);

  engine::Ref<engine::Text> statusText, headerText, progressText;
  engine::Ref<engine::Button> collectButton, viewProgressButton, airshipButton;
  engine::Ref<engine::SceneObject> progressContainer, airshipOverlay, airshipPointerOverlay;
  Setup setup_;

 private:
  Subscription regionUpdated_;
};

}  // namespace corvane
