#include "battleview/hud/BattleHUDs.h"

#include <algorithm>

#include "battle/flow/MissionInstance.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

// --- stages ---

namespace {
constexpr float bannerTime = 2, bannerFadeIn = 0.25f, bannerFadeOut = 0.5f;
}

void StageHUD::Bind(engine::Binding& bind) {
  bind("stageText", stageText_, Need::Optional);
  bind("stageTransit", stageTransit_);
  bind("transitStageText", transitStageText_);
  bind("transitMissionNameText", transitMissionNameText_);
}

void StageHUD::OnCreated() {
  stageTransit_->Object().SetActive(false);
  Listen<StageTransitionBeginMessage>([this](const auto& message) {
    setStage(message.stageNum);
    NullSafeSetTextFromLoc(transitStageText_, "combat_stage", {message.stageNum});
    NullSafeSetText(transitMissionNameText_, AsTyped(message.stageName));  // names players in replays
    stageTransit_->SetOpacity(0);
    stageTransit_->Object().SetActive(true);
    left_ = bannerTime;
  });
}

void StageHUD::setStage(std::int32_t stage) { NullSafeSetTextFromLoc(stageText_, "combat_stage", {stage}); }

void StageHUD::OnStep() {
  if (left_ < 0) return;
  left_ -= static_cast<float>(engine::Driver::Current().DeltaTime());
  stageTransit_->SetOpacity(
      std::min({1.0f, (bannerTime - left_) / bannerFadeIn, std::max(left_, 0.0f) / bannerFadeOut}));
  if (left_ >= 0) return;
  stageTransit_->Object().SetActive(false);
  EventManager::Fire(StageTransitionCompleteMessage());
}

// --- bosses ---

void BossHUD::Bind(engine::Binding& bind) { bind("bossBillboards", bossBillboards); }

bool BossHUD::HasActiveBillboards() const {
  return std::ranges::any_of(bossBillboards, [](const auto& board) { return board && board->Object().ActiveSelf(); });
}

void BossHUD::Reset() {
  for (const auto& board : bossBillboards) SafeSetActive(board, false);
}

// --- used abilities ---

void AbilityUsePanel::Bind(engine::Binding& bind) {
  bind("characterPortrait", characterPortrait_, Need::Optional);
  bind("abilityNameText", abilityNameText_);
}

void AbilityUsePanel::show(std::shared_ptr<BattleEntity> who, const std::string& abilityName, float seconds) {
  if (characterPortrait_) characterPortrait_->setCharacter(std::move(who));
  NullSafeSetText(abilityNameText_, abilityName);
  Object().SetActive(true);
  expiry_.Stop();
  expiry_ = Run(Expire(seconds));
}

void AbilityUsePanel::MakeRoomForBosses(bool areThere) {
  constexpr float edge = -18;
  if (!below_) below_ = Object().GetPlace().position.y;
  Object().SetPosition({Object().GetPlace().position.x, areThere ? *below_ : edge});
}

engine::Routine AbilityUsePanel::Expire(float seconds) {
  co_await engine::Seconds(seconds);
  Object().SetActive(false);
}

// --- autoplay ---

void AutoplayHUD::Bind(engine::Binding& bind) {
  bind("autoplayButton", autoplayButton_);
  bind("autoplaySpeedButton", autoplaySpeedButton_);
  bind("quitButton", quitButton_);
  bind("playing", playing_, Need::Optional);
  bind("waiting", waiting_, Need::Optional);
}

void AutoplayHUD::OnCreated() {
  autoplayButton_->onClick.Add([] { EventManager::Fire(RequestAutoplayToggleMessage()); });
  autoplaySpeedButton_->onClick.Add([] { EventManager::Fire(RequestAutoplaySpeedShiftMessage()); });
  Listen<AutoplaySettingChangedMessage>([this](const auto&) { ShowState(); });
  Listen<AutoplaySpeedSettingChangedMessage>([this](const auto&) { ShowState(); });
  Listen<PreBattleCompleteMessage>([this](const auto& message) {
    const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
    if (screen && screen->GetMissionData().get() == message.mission) quitButton_->SetInteractable(false);
  });
}

void AutoplayHUD::ShowState() {
  const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  if (!screen || !screen->GetMissionData()) return;
  const BaseMissionData& mission = *screen->GetMissionData();
  const bool plays = mission.autoPlayState != AutoplayState::Off;
  SafeSetActive(playing_, plays);
  SafeSetActive(waiting_, !plays);
  if (engine::Text* label = GetTextLabel(autoplaySpeedButton_))
    label->SetText("x" + std::to_string(static_cast<int>(mission.autoPlaySpeed)));
}

void AutoplayHUD::PressQuit() { quitButton_->Click(); }

}  // namespace corvane
