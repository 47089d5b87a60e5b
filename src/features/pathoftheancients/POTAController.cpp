#include "features/pathoftheancients/POTAController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// --- entrance on the map ---

void POTAController::Bind(engine::Binding& bind) {
  using engine::Need;
  RiftUnlockController::Bind(bind);
  bind("potaProgessIndicator", potaProgessIndicator_, Need::Optional);
  bind("potaProgessText", potaProgessText_, Need::Optional);
}

void POTAController::OnCreated() {
  RiftUnlockController::OnCreated();
  if (IsUnlocked()) RequestState();
  Listen<PathOfTheAncientsData::Updated>([this](const auto&) { UpdateProgressIndicator(); });
}

void POTAController::RequestState() {
  if (std::exchange(requestingState_, true)) return;
  Path().RequestState(TapShieldType::None, Bound(this, [this](bool) { requestingState_ = false; }));
}

void POTAController::UpdateProgressIndicator() {
  const PathOfTheAncientsData& path = Path();
  const bool isWalking = path.IsActive() && (!path.HasPassedAllCheckpoints() || path.HasNextRank());
  SafeSetActive(potaProgessIndicator_, isWalking);
  const std::int32_t passed = path.GetCompletedCheckpoints();
  if (passed > 0 && !path.HasPassedAllCheckpoints())
    NullSafeSetText(potaProgessText_, std::to_string(passed + 1));
  else
    NullSafeSetTextFromLoc(potaProgessText_, "worldmap_pota_start");
}

RiftUnlockController::LockedTexts POTAController::GetUnlockMessageAndTitle() const {
  const GameData& data = GameData::Current();
  const Row story = data.storyRegionData.Find(data.gameDefs.GetOr(gameDefStoryKeyUnlock, ""));
  return {Localized("worldmap_pota_locked"),
          Localized("worldmap_defeat_pota_to_unlock", {story ? Localized(story.GetOr("title", "")) : std::string()})};
}

void POTAController::OnClick() {
  if (IsUnlocked() && !Path().IsKnown()) return RequestState();  // the player can enter with the next tap
  RiftUnlockController::OnClick();
}

// --- event icon ---

std::vector<std::string> POTAButtonController::PathIDs() {
  std::vector<std::string> ids;
  for (const Row path : GameData::Current().pathOfTheAncientsScheduleData)
    if (AreAnyTimesWithinTimespan(path.GetOr("activeTimespan", ""), false)) ids.emplace_back(path.Key());
  return ids;
}

Row POTAButtonController::GetDataRow() const { return GameData::Current().pathOfTheAncientsScheduleData.Find(eventID); }

/// Returns the active one if there are several.
std::string POTAButtonController::GetTimeSpanID() const {
  const std::string ids = GetDataRow().GetOr("activeTimespan", "");
  for (const std::string_view id : Split(ids, ','))
    if (IsTimespanPresent(id, false)) return std::string(id);
  return ids;
}

EventButtonController::Texts POTAButtonController::TextsOf(const Row& row) const {
  return {"worldMap_POTA", "pota", row.GetOr("title", "worldMap_POTA"), row.GetOr("description", "worldMap_POTA")};
}

}  // namespace corvane
