#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Lift.h"
#include "features/tutorial/TutorialHighlights.h"
#include "features/tutorial/TutorialInstance.h"

namespace engine {
class Button;
class Canvas;
class Text;
}  // namespace engine

namespace corvane {

/// What a command keeps while it shows something; each kind has its own.
struct TutorialHighlight {
  virtual ~TutorialHighlight() = default;
};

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
  engine::Rect FromPixels(engine::Rect display) const;

  // What follows may be said again in each step, while things move: only what changed is done.

  /// All but these is darkened, and taps meet nothing else: the first one, or nothing at all when it only shows them.
  void Lift(const std::vector<engine::SceneObject*>& targets, bool tappable, SpotlightType type);
  /// A hole in the dark, for what stands in a battle and cannot be lifted. Taps go through it.
  void ShowSpotlightAt(engine::Rect box);
  bool SpotlightIsShowing() const { return shade_ > Shade::Blocks; }

  /// Takes all taps; one that is clear cannot be seen. It gives way when the script waits too long for what it wants to
  /// show, since whatever keeps that away may have to be tapped.
  void ShowInputBlocker(bool useClear);
  void HideInputBlocker() { SetShade(Shade::None); }
  /// Hides everything for a while, as long as something else comes first.
  void StandAside();
  /// Everything is hidden until the last copy goes, for dialogs that must be answered first.
  [[nodiscard]] std::shared_ptr<void> TempHideInputBlocker();

  /// Beside each thing, on that side or on another where there is no room.
  void ShowArrowsAt(Placement placement, const std::vector<engine::Rect>& things);
  /// The same with words, which cover neither the thing nor the arrows. Texts are keys; an empty one hides its part.
  void ShowTooltipAt(Placement placement, engine::Rect thing, engine::Vec2 extraOffset, const std::string& textID,
                     const std::string& buttonTextID);
  /// In the upper half of the screen: in the middle there is most to see.
  void ShowTooltip(const std::string& textID, const std::string& buttonTextID);
  /// The command whose words these are.
  engine::Ref<TutorialHeld> releasedByButton;

 private:
  enum class Shade { None, BlocksUnseen, Blocks, Lifted, LiftedWithGlow, Hole };
  static constexpr float patience = 5;  // seconds

  struct Found {
    engine::Rect box;
    Placement side;
  };
  Found FindRoom(Placement wanted, engine::Rect thing, engine::Vec2 size, float gap) const;
  engine::Vec2 SetTooltip(const std::string& textID, const std::string& buttonTextID);
  void HideWords();
  void SetShade(Shade shade);
  bool IsWaiting() const { return shade_ == Shade::BlocksUnseen || shade_ == Shade::Blocks; }
  void Refresh();

  engine::Ref<engine::SceneObject> uiRoot_;
  engine::Ref<engine::CanvasGroup> spotlightRoot_;
  engine::Ref<engine::SceneObject> spotlightSpot_, spotlightSpotCover_, spotlightGlow_;
  engine::Ref<engine::SceneObject> spotlightTop_, spotlightMiddleLeft_, spotlightMiddleRight_, spotlightBottom_;
  engine::Ref<engine::SceneObject> tooltipBox_;
  engine::Ref<engine::Text> tooltipText_;
  engine::Ref<engine::Button> tooltipButton_;
  engine::Prototype<engine::CanvasGroup> arrow_;

  Shade shade_ = Shade::None;
  float dark_ = 0;        // from 0 to 1
  float blockedFor_ = 0;  // seconds, without anything to tap
  std::vector<std::unique_ptr<engine::Lift>> lifts_;
  std::vector<engine::Ref<engine::SceneObject>> arrowInstances_;
  std::weak_ptr<void> tempHidden_;
};

}  // namespace corvane
