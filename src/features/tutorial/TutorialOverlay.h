#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/ui/Lift.h"
#include "features/tutorial/TutorialHighlights.h"

namespace engine {
class Button;
class Canvas;
class CanvasGroup;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// Lies over every screen and shows new players the way: it darkens all but one thing, points at it and explains. It
/// only draws. What shows, and until when, is up to the commands of scripts.
///
/// Boxes are in units of its canvas, from the lower left corner; `BoxOf` gives that of a thing on any canvas.
class TutorialOverlay : public engine::Component {
 public:
  /// Made when first asked for; null before there is a director.
  static TutorialOverlay* Get();
  /// The same, but null as long as nobody needed it.
  static TutorialOverlay* Find();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Hides everything.
  void Reset();
  engine::Rect BoxOf(const engine::SceneObject& target) const;

  /// All but the thing is darkened, and only it can be tapped. With `InputBlocker` nothing glows around it.
  void Lift(engine::SceneObject& target, SpotlightType type = SpotlightType::Rectangle);
  /// A hole in the dark, for what stands in a battle and cannot be lifted. Taps go through it.
  void ShowSpotlightAt(engine::Rect box);
  bool SpotlightIsShowing() const { return shade_ == Shade::Around || shade_ == Shade::Hole; }

  /// Takes all taps; one that is clear cannot be seen. It gives way when the script waits too long for what it wants to
  /// show, since whatever keeps that away may have to be tapped.
  void ShowInputBlocker(bool useClear);
  /// Everything is hidden until the last copy goes, for dialogs that must be answered first.
  [[nodiscard]] std::shared_ptr<void> TempHideInputBlocker();

  // --- beside a thing, on that side or on another where there is no room ---
  void ShowArrowAt(Placement placement, engine::Rect beside, engine::Vec2 extraOffset = {});
  /// The texts are keys; an empty one hides its part. It covers neither the thing nor the arrows.
  void ShowTooltipAt(Placement placement, engine::Rect beside, engine::Vec2 extraOffset, const std::string& textID,
                     const std::string& buttonTextID);
  /// In the middle of the screen.
  void ShowTooltip(const std::string& textID, const std::string& buttonTextID);
  engine::Button& TooltipButton() const { return *tooltipButton_; }

 private:
  enum class Shade { None, Clear, Whole, Around, Hole };
  static constexpr float patience = 5;  // seconds

  struct Found {
    engine::Rect box;
    Placement side;
  };
  Found FindRoom(Placement wanted, engine::Rect thing, engine::Vec2 size, float gap) const;
  engine::Vec2 SetTooltip(const std::string& textID, const std::string& buttonTextID);
  void SetShade(Shade shade);
  void Refresh();

  engine::Ref<engine::SceneObject> uiRoot_;
  engine::Ref<engine::CanvasGroup> spotlightRoot_;
  engine::Ref<engine::SceneObject> spotlightSpot_, spotlightSpotCover_, spotlightGlow_;
  engine::Ref<engine::SceneObject> spotlightTop_, spotlightMiddleLeft_, spotlightMiddleRight_, spotlightBottom_;
  engine::Ref<engine::SceneObject> tooltipBox_;
  engine::Ref<engine::Text> tooltipText_;
  engine::Ref<engine::Button> tooltipButton_;
  engine::Prototype<engine::Image> arrow_;

  Shade shade_ = Shade::None;
  float blockedFor_ = 0;  // seconds, without anything to tap
  std::vector<std::unique_ptr<engine::Lift>> lifts_;
  std::vector<engine::Ref<engine::SceneObject>> arrowInstances_;
  engine::Rect pointedAt_;  // with the arrows around it
  std::weak_ptr<void> tempHidden_;
};

}  // namespace corvane
