#include "features/coop/CoopDifficultySelectDialog.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void CoopDifficultyButton::Bind(engine::Binding& bind) {
  bind("onImg", onImg_, Need::Optional);
  bind("offImg", offImg_, Need::Optional);
  bind("selectedImg", selectedImg_, Need::Optional);
  bind("lockImg", lockImg_, Need::Optional);
  bind("floorNumberTMP", floorNumberTMP_);
}

engine::Button& CoopDifficultyButton::button() const { return *Object().Get<engine::Button>(); }

void CoopDifficultyButton::SetAvailable(bool available) {
  SafeSetActive(onImg_, available);
  SafeSetActive(offImg_, !available);
  SafeSetActive(lockImg_, !available);
  button().SetInteractable(available);
  NullSafeSetText(floorNumberTMP_, std::to_string(floorIndex + 1));
}

void CoopDifficultyButton::SetSelected(bool selected) { SafeSetActive(selectedImg_, selected); }

void CoopDifficultySelectDialog::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("floorButtons", floorButtons_, Need::Required, 5);
}

void CoopDifficultySelectDialog::Init(Type type, std::int32_t floors, std::int32_t lastOpen,
                                      std::function<void(std::int32_t)> onSelected, std::int32_t firstOpen) {
  struct Texts {
    const char *title, *message, *confirm;
  };
  constexpr Texts texts[] = {
      {"label_combat_stats_title", "label_select_difficulty_for_combat_stats", "replayList_btnView"},
      {"label_view_replay_title", "label_select_difficulty_for_view_replay", "replayList_btnView"},
      {"label_select_difficulty_title", "label_select_difficulty_general", "coop_dungeon_enter_button"}};
  const Texts& its = texts[static_cast<std::size_t>(type)];
  NullSafeSetTextFromLoc(DialogTitleText, its.title);
  NullSafeSetTextFromLoc(DialogMessage, its.message);
  NullSafeSetTextFromLoc(ConfirmButtonText, its.confirm,
                         {GameData::Current().gameDefs.GetOr("coop_dungeon_energy_cost", std::int64_t{0})});
  onSelected_ = std::move(onSelected);
  for (std::size_t i = 0; i < floorButtons_.size(); ++i) {
    CoopDifficultyButton& button = *floorButtons_[i];
    button.floorIndex = static_cast<std::int32_t>(i);
    SafeSetActive(floorButtons_[i], button.floorIndex < floors);
    button.SetAvailable(button.floorIndex >= firstOpen && button.floorIndex <= lastOpen);
    button.button().onClick.Add([this, floor = button.floorIndex] { SetSelectedDifficulty(floor); });
  }
  SetSelectedDifficulty(std::clamp(lastOpen, 0, std::max(floors - 1, 0)));
}

void CoopDifficultySelectDialog::SetSelectedDifficulty(std::int32_t floor) {
  selectedIndex_ = floor;
  for (const auto& button : floorButtons_) button->SetSelected(button->floorIndex == floor);
}

void CoopDifficultySelectDialog::DialogDidConfirm() {
  const auto tell = std::exchange(onSelected_, nullptr);
  const std::int32_t floor = selectedIndex_;
  BasicDialogController::DialogDidConfirm();
  if (tell) tell(floor);
}

}  // namespace corvane
