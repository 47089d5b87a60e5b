/*
 * Builds simple looks for the common UI components out of plain boxes and texts, and registers the
 * UI components with Templates. Each builder takes an object and a caption, adds components to the
 * object and hangs children below it where it needs them; Child, AddBox and AddText do the
 * repeated work. A component that controls some of these children gets pointers to them at the
 * end, once they exist. RegisterElements.cpp defines the same Elements::Register, so a program can
 * link only one of the two files.
 */
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Elements.h"
#include "engine/ui/FlowLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Look.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Tween.h"

namespace engine {

namespace {

using namespace look;

// Without a place of its own the child is stretched over its parent.
SceneObject& Child(SceneObject& parent, std::string name, Place place = Place::Stretched()) {
  SceneObject& child = SceneObject::Create(std::move(name), &parent);
  child.SetPlace(place);
  return child;
}

Image& AddBox(SceneObject& object, Color color, float radius = Corner) {
  Image& box = object.Add<Image>();
  box.SetColor(color);
  box.SetCornerRadius(radius);
  return box;
}

Text& AddText(SceneObject& object, std::string_view caption, float size, Color color, HorizontalAlign align) {
  Text& text = object.Add<Text>();
  text.SetText(std::string(caption));
  text.SetFontSize(size);
  text.SetColor(color);
  text.SetAlign(align);
  return text;
}

void PlainText(SceneObject& object, std::string_view caption) {
  AddText(object, caption, BodyText, Ink, HorizontalAlign::Left);
}

void PlainImage(SceneObject& object, std::string_view caption) {
  object.SetSize({128, 128});
  AddBox(object, Faint);
  AddText(Child(object, "caption"), caption, SmallText, Ground, HorizontalAlign::Center).SetAutoSize(14, SmallText);
}

void PlainButton(SceneObject& object, std::string_view caption) {
  AddBox(object, Raised);
  object.Add<Button>();
  auto& row = object.Add<HorizontalLayout>();
  // The order is left, right, top, bottom, so the caption has 24 units at its sides and 8 above
  // and below.
  row.SetPadding({24, 24, 8, 8});
  row.SetAlign(HorizontalAlign::Center, VerticalAlign::Middle);
  object.Add<LayoutElement>().SetMinimum({160, TouchSize});
  object.SetSize({240, TouchSize});
  AddText(Child(object, "caption"), caption, BodyText, Ink, HorizontalAlign::Center);
}

void PlainToggle(SceneObject& object, std::string_view caption) {
  object.SetSize({320, TouchSize});
  Toggle& toggle = object.Add<Toggle>();
  auto& row = object.Add<HorizontalLayout>();
  row.SetSpacing({Gap, 0});
  row.SetAlign(HorizontalAlign::Left, VerticalAlign::Middle);
  object.Add<LayoutElement>().SetMinimum({TouchSize, TouchSize});
  SceneObject& box = Child(object, "box", {.size = {44, 44}});
  AddBox(box, Raised, 10);
  // The mark is an object of its own below the box, so that the toggle can control it while the
  // box stays as it is.
  SceneObject& check = Child(box, "check", {.size = {24, 24}});
  AddBox(check, Accent, 6);
  AddText(Child(object, "caption"), caption, BodyText, Ink, HorizontalAlign::Left);
  toggle.SetCheck(&check);
}

/// The caption stands above the bar.
void PlainSlider(SceneObject& object, std::string_view caption) {
  // The numbers fit together: in the height of 76, the caption takes the upper 30 units, from 46
  // to 76, and the handle around the track's centre at 22 reaches from 4 to 40, so the two do not
  // touch.
  constexpr float handle = 36, bar = 12;
  object.SetSize({360, 76});
  Slider& slider = object.Add<Slider>();
  AddText(Child(object, "caption", {.anchorMin = {0, 1}, .anchorMax = {1, 1}, .pivot = {0.5f, 1}, .size = {0, 30}}),
          caption, SmallText, Faint, HorizontalAlign::Left);
  // The negative width makes the track narrower than the object by one handle, 324 of 360 units. A
  // handle centred on either end of the track then sticks out by 18 units and still stays within
  // the object.
  SceneObject& track = Child(
      object, "track",
      {.anchorMin = {0, 0}, .anchorMax = {1, 0}, .pivot = {0.5f, 0.5f}, .position = {0, 22}, .size = {-handle, bar}});
  AddBox(track, Raised, bar / 2);
  SceneObject& fill = Child(track, "fill");
  AddBox(fill, Accent, bar / 2);
  SceneObject& knob = Child(track, "handle", {.size = {handle, handle}});
  // Half the size as the radius turns the square into a circle, as it gives the bar round ends
  // above.
  AddBox(knob, Ink, handle / 2);
  slider.SetParts(&fill, &knob);
}

void PlainInputField(SceneObject& object, std::string_view caption) {
  object.SetSize({420, TouchSize});
  AddBox(object, Raised);
  InputField& field = object.Add<InputField>();
  Place inset = Place::Stretched();
  // With stretched anchors the size is relative to the parent, so this leaves one Gap free on the
  // left and one on the right.
  inset.size = {-2 * Gap, 0};
  SceneObject& area = Child(object, "area", inset);
  // Cuts off text that is longer than the field.
  area.Add<Mask>();
  Text& hint = AddText(Child(area, "placeholder"), caption, BodyText, Faint, HorizontalAlign::Left);
  Text& text = AddText(Child(area, "text"), "", BodyText, Ink, HorizontalAlign::Left);
  // The text goes first, although the hint is created first. Both have the same type, so the
  // compiler would not notice a swap.
  field.SetParts(&text, &hint);
}

void PlainScrollView(SceneObject& object, std::string_view) {
  object.SetSize({720, 360});
  AddBox(object, Panel);
  // Anchors and pivot are at the upper edge, so the content keeps its top and grows downward. Its
  // height starts at 0 and is left to the layout and the SizeFitter below.
  SceneObject& content =
      Child(object, "content", {.anchorMin = {0, 1}, .anchorMax = {1, 1}, .pivot = {0.5f, 1}, .size = {0, 0}});
  auto& column = content.Add<VerticalLayout>();
  column.SetPadding({Gap, Gap, Gap, Gap});
  column.SetSpacing({0, 8});
  column.SetExpand(false, true);
  content.Add<SizeFitter>();
  object.Add<ScrollView>().SetContent(&content);
}

}  // namespace

void Elements::Register() {
  Templates::Component<Text>("Text", PlainText);
  Templates::Component<Image>("Image", PlainImage);
  Templates::Component<Button>("Button", PlainButton);
  Templates::Component<Toggle>("Toggle", PlainToggle);
  Templates::Component<Slider>("Slider", PlainSlider);
  Templates::Component<InputField>("InputField", PlainInputField);
  Templates::Component<ScrollView>("ScrollView", PlainScrollView);

  // These have no builder, because they arrange, clip or animate other objects and have no plain
  // look here.
  Templates::Component<Canvas>("Canvas");
  Templates::Component<CanvasGroup>("CanvasGroup");
  Templates::Component<Mask>("Mask");
  Templates::Component<HorizontalLayout>("HorizontalLayout");
  Templates::Component<VerticalLayout>("VerticalLayout");
  Templates::Component<GridLayout>("GridLayout");
  Templates::Component<FlowLayout>("FlowLayout");
  Templates::Component<LayoutElement>("LayoutElement");
  Templates::Component<SizeFitter>("SizeFitter");
  Templates::Component<TweenAnimation>("TweenAnimation");
}

}  // namespace engine
