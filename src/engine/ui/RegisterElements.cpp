/*
 * Registers the engine's UI and space components with Templates, each under the name of its class.
 * The components with a look of their own also get a second name, where PlainParts.cpp passes a
 * builder function for the same component. Both files define Elements::Register, so a program can
 * link only one of them.
 */
#include "engine/Templates.h"
#include "engine/space/Puppet.h"
#include "engine/space/SpaceView.h"
#include "engine/space/Water.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Elements.h"
#include "engine/ui/FlowLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Outline.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SetCanvasBounds.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Tween.h"

namespace engine {

void Elements::Register() {
  // The compiler does not check the second strings, so a renamed look has to be changed here too.
  // They need not resemble the component's name, as CheckBox for Toggle shows.
  Templates::Component<Text>("Text", "PlainText");
  Templates::Component<Image>("Image", "PlainImage");
  Templates::Component<Button>("Button", "SecondaryButton");
  Templates::Component<Toggle>("Toggle", "CheckBox");
  Templates::Component<Slider>("Slider", "PlainSlider");
  Templates::Component<InputField>("InputField", "TextField");
  Templates::Component<ScrollView>("ScrollView", "PlainList");

  // Components without a second name. Compared with PlainParts.cpp, Outline, Placeholder and
  // SetCanvasBounds are added.
  Templates::Component<Canvas>("Canvas");
  Templates::Component<CanvasGroup>("CanvasGroup");
  Templates::Component<Mask>("Mask");
  Templates::Component<Outline>("Outline");
  Templates::Component<HorizontalLayout>("HorizontalLayout");
  Templates::Component<VerticalLayout>("VerticalLayout");
  Templates::Component<GridLayout>("GridLayout");
  Templates::Component<FlowLayout>("FlowLayout");
  Templates::Component<LayoutElement>("LayoutElement");
  Templates::Component<Placeholder>("Placeholder");
  Templates::Component<SetCanvasBounds>("SetCanvasBounds");
  Templates::Component<SizeFitter>("SizeFitter");
  Templates::Component<TweenAnimation>("TweenAnimation");

  // The components for space, puppets and water are registered only in this version of the
  // function, not in PlainParts.cpp.
  Templates::Component<SpaceView>("SpaceView");
  Templates::Component<Spot>("Spot");
  Templates::Component<Camera>("Camera");
  Templates::Component<SpaceLight>("SpaceLight");
  Templates::Component<SpaceImage>("SpaceImage");
  Templates::Component<SpaceLine>("SpaceLine");
  Templates::Component<SpaceParticles>("SpaceParticles");
  Templates::Component<WaterSolid>("WaterSolid");
  Templates::Component<WaterRefract>("WaterRefract");
  Templates::Component<Puppet>("Puppet");
}

}  // namespace engine
