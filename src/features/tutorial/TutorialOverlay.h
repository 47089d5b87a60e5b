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

/// State of what a command currently shows. Each kind of highlight derives its own.
struct TutorialHighlight {
  virtual ~TutorialHighlight() = default;
};

/// Covers all screens to guide new players: it darkens everything except one object, points at it and explains it. It
/// only draws. The commands of scripts decide what is shown and how long.
///
/// Boxes are in units of the overlay's canvas, from the lower left corner. `BoxOf` converts from any canvas.
class TutorialOverlay : public engine::Component {
 public:
  /// Creates the overlay on first use. Returns null if there is no screen director.
  static TutorialOverlay* Get();
  /// Returns null if the overlay was not needed yet.
  static TutorialOverlay* Find();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Hides everything.
  void Reset();
  engine::Rect BoxOf(const engine::SceneObject& target) const;
  engine::Rect FromPixels(engine::Rect display) const;

  // The following functions may be called in every step while objects move. They only apply changes.

  /// Darkens everything except `targets`. If `tappable` is set, the first target can be tapped, otherwise nothing.
  void Lift(const std::vector<engine::SceneObject*>& targets, bool tappable, SpotlightType type);
  /// Leaves a hole in the dark for units of a battle, which cannot be lifted. Taps pass through it.
  void ShowSpotlightAt(engine::Rect box);
  bool SpotlightIsShowing() const { return shade_ > Shade::Blocks; }

  /// Blocks all taps. If `useClear` is set, nothing is visible. The blocker ends after a few seconds without progress,
  /// because the player may have to tap something that is in the way.
  void ShowInputBlocker(bool useClear);
  void HideInputBlocker() { SetShade(Shade::None); }
  /// Hides everything while something else has priority.
  void StandAside();
  /// Hides everything until the last copy of the result is destroyed. For dialogs that must be answered first.
  [[nodiscard]] std::shared_ptr<void> TempHideInputBlocker();

  /// Places an arrow at each box, on the given side or, without enough room, on another.
  void ShowArrowsAt(Placement placement, const std::vector<engine::Rect>& things);
  /// The same for the text, which covers neither the box nor the arrows. Texts are keys. Empty ones hide their part.
  void ShowTooltipAt(Placement placement, engine::Rect thing, engine::Vec2 extraOffset, const std::string& textID,
                     const std::string& buttonTextID);
  /// Shows the text in the upper half of the screen, because most content is in the middle.
  void ShowTooltip(const std::string& textID, const std::string& buttonTextID);
  /// The command that continues when the text's button is tapped.
  engine::Ref<TutorialHeld> releasedByButton;

 private:
  enum class Shade { None, BlocksUnseen, Blocks, Lifted, LiftedWithGlow, Hole };
  static constexpr float patience = 5;  // in seconds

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
  float blockedFor_ = 0;  // seconds without anything to tap
  std::vector<std::unique_ptr<engine::Lift>> lifts_;
  std::vector<engine::Ref<engine::SceneObject>> arrowInstances_;
  std::weak_ptr<void> tempHidden_;
};

}  // namespace corvane
