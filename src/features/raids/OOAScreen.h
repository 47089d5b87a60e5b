#pragma once

#include <memory>
#include <vector>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"

namespace engine {
class Slider;
}

namespace corvane {

class Airship;
class BaseRiftRegion;
class CharacterPortraitContainer;

/// A busy airship with its team, place and remaining time. The buttons act on the task that keeps it busy.
class OOACell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  void SetupForAirship(const std::shared_ptr<Airship>& airship);
  void SetupForBuyAirship();

 private:
  /// Returns null and logs an error if the airship is in no region.
  std::shared_ptr<BaseRiftRegion> GetRegion() const;
  engine::Routine Follow();
  void RefreshAirship();
  void SetupHeroes();
  void EnableButtons(bool enable);
  void OnStop();
  void OnSpeedUp();
  void OnComplete() const;

  engine::Ref<engine::Slider> progressBar_;
  engine::Ref<engine::Text> progressStatusText_, progressPercentText_, speedUpText_, teamName_;
  engine::Ref<engine::Button> stopBut_, completeBut_, speedUpBut_, viewBut_, buyAirshipBut_;
  std::vector<engine::Ref<CharacterPortraitContainer>> heroes_;
  engine::Ref<engine::SceneObject> crewRoot_, buyRoot_;
  std::shared_ptr<Airship> airship_;
};

/// "OutOfAirships": lists all airships that are busy on the world map, and sells another one.
class OOAScreen : public BasicDialogController, public ItemsOf<OOACell, std::shared_ptr<Airship>> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void Refresh();

 private:
  void Show(OOACell& cell, const std::shared_ptr<Airship>& airship) override;
  engine::Ref<ScrollViewContentController> scrollview_;
};

}  // namespace corvane
