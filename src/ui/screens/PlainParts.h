#pragma once

#include <vector>

#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Image;
class InputField;
class ScrollView;
class Slider;
class Text;
class Toggle;
}  // namespace engine

namespace corvane {

/// Shows parts that have no template: `./play --screen PlainParts`. Parts with templates are in `StyleSheet.json`.
class PlainParts : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  struct Offer : engine::Component {
    void Bind(engine::Binding& bind) override;
    engine::Ref<engine::Text> nameText, priceText;
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Button> buyButton;
  };
  engine::Ref<engine::Text> welcomeText, powerText;
  engine::Ref<engine::Image> heroPortrait;
  engine::Ref<engine::Toggle> autoplayToggle;
  engine::Ref<engine::Slider> musicVolume;
  engine::Ref<engine::InputField> teamName;
  engine::Ref<engine::ScrollView> heroList;
  engine::Ref<engine::SceneObject> emptyState;
  std::vector<engine::Ref<Offer>> offers;
};

}  // namespace corvane
