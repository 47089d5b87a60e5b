/*
 * Runs one story island of the world map, which stays locked until the player's WorldMap holds a
 * region for its key and then shows its completed difficulties as stars. Creation builds stars and
 * texts, checks the lock once and then listens for story and map events. Their handlers check the
 * lock before the progress, because progress is drawn only for an unlocked island. This class sets
 * the unlocked flag of the base class and never clears it. A tap leads to the locked message, to
 * the raids, or to a camera move followed by the story view.
 */
#include "features/worldmap/board/StoryRegionController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "features/quests/QuestManager.h"
#include "features/quests/events.h"
#include "features/raids/RaidScreenController.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/story/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void StoryRegionController::Bind(engine::Binding& bind) {
  RiftUnlockController::Bind(bind);
  using enum engine::Need;
  bind.Value("storyKey", storyKey_);
  bind.Value("zoomInLevel", zoomInLevel_, zoomInLevel_);
  bind("billBoard", billBoard_, Optional);
  bind("badge", badge_, Optional);
  bind("starContainer", starContainer_, Optional);
  bind("extraImagery", extraImagery_, Optional);
  bind("starPrefab", starPrefab_);
}

void StoryRegionController::OnCreated() {
  MakeStars();
  if (riftOn) {
    // The button stays dead until CheckUnlockState finds a region, which can already happen in the
    // check further down.
    riftOn->SetInteractable(false);
    riftOn->onClick.Add([this] { OnClick(); });
  }
  SafeSetActive(extraImagery_, false);
  SafeSetActive(badge_, false);
  // Takes any arguments, so the same lambda serves the direct call below and the LocaleChanged
  // event.
  const auto showTexts = [this](const auto&...) {
    const Row region = GameData::Current().storyRegionData.Find(storyKey_);
    NullSafeSetText(title, region ? Localized(region.GetOr("title", "")) : "");
    NullSafeSetText(lockedText, GetUnlockMessageAndTitle().message);
  };
  showTexts();
  Listen<LocaleChanged>(showTexts);
  if (billBoard_)
    billBoard_->Init({.target = &Object(), .onClicked = [this] { OnClick(); }, .indicatorLocation = indicatorLocation});
  CheckUnlockState(true);

  const auto isThis = [this](const std::shared_ptr<StoryRegion>& region) {
    return region && region->regionKey == storyKey_;
  };
  Listen<UpdateStoryProgressMessage>([this, isThis](const auto& message) {
    if (!isThis(message.storyRegion)) return;
    CheckUnlockState(false);
    CheckProgress();
  });
  // This message names no region, so each island checks itself again.
  Listen<WorldMapUpdatedMessage>([this](const auto&) {
    CheckUnlockState(false);
    CheckProgress();
  });
  Listen<StoryUnlockedMessage>([this, isThis](const auto& message) {
    // The tutorial leads the player to these regions.
    if (!isThis(message.storyRegion) || storyKey_ == "story_2" || storyKey_ == "story_3") return;
    Run(MoveToAndShowUnlock(message.storyRegion->RegionTitle()));
  });
  // The badge depends on the finished tutorials, so it has to be evaluated again here.
  Listen<IntroTutorialCompletedEvent>([this](const auto&) { CheckProgress(); });
}

std::shared_ptr<StoryRegion> StoryRegionController::Region() const {
  // Looked up on each call and not cached, so a region object replaced in the map is picked up.
  // Null without a player, without a WorldMap or while the region is locked.
  const auto* map = Session::Current().HasLocalPlayer() ? LocalPlayer().Find<WorldMap>() : nullptr;
  return map ? map->GetStoryRegionForKey(storyKey_) : nullptr;
}

void StoryRegionController::MakeStars() {
  if (!starContainer_) return;
  // One star per row, in table order. CheckProgress relies on this to match stars and difficulties
  // by index.
  for (std::size_t i = 0; i < GameData::Current().storyDifficultyData.Size(); ++i) {
    engine::Image& star = starPrefab_.Copy(starContainer_.Get());
    star.SetSprite("atlas-worldmap/iconstaroff");
    star.Object().SetActive(true);
    stars_.emplace_back(&star);
  }
}

void StoryRegionController::CheckUnlockState(bool isInit) {
  // Once unlocked, the lookup is skipped and this block never runs again, so repeated events cost
  // little and change nothing here.
  if (const auto region = unlocked_ ? nullptr : Region()) {
    unlocked_ = true;
    if (riftOn) riftOn->SetInteractable(true);
    SafeSetActive(riftOff, false);
    SafeSetActive(extraImagery_, true);
    if (billBoard_) billBoard_->SetRegion(region);
  }
  // Only the first check touches the clouds. An island that opens while the map is shown keeps
  // them, so that MoveToAndShowUnlock can remove them visibly.
  if (isInit) SafeSetActive(shroud, !unlocked_);
  SafeSetActive(billBoard_, unlocked_);
}

void StoryRegionController::CheckProgress() {
  const auto region = unlocked_ ? Region() : nullptr;
  if (!region) return;
  std::size_t star = 0;
  for (const Row difficulty : GameData::Current().storyDifficultyData) {
    // Without a star container there are no stars, and the loop ends at once. The badge below is
    // still updated.
    if (star == stars_.size()) break;
    if (region->HasCompleted(difficulty.GetOr("difficulty", "")) && stars_[star])
      stars_[star]->SetSprite("atlas-worldmap/iconstarawakened", true);
    // Also advances past an unfinished difficulty. If the first and third are completed, stars 0
    // and 2 light up and star 1 stays off.
    ++star;
  }
  // Marks an island where nothing has been completed yet, but not before the intro tutorials are
  // over.
  SafeSetActive(badge_,
                LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted() && region->completedDifficulties.empty());
}

/// A region opens after the first difficulty of the previous one.
RiftUnlockController::LockedTexts StoryRegionController::GetUnlockMessageAndTitle() const {
  // Ends up as the title of the row just before this island. With rows story_1, story_2, story_3,
  // the island story_3 gets the title of story_2. The first island gets an empty title and
  // therefore no message.
  std::string before;
  for (const Row region : GameData::Current().storyRegionData) {
    if (region.Key() == storyKey_) break;
    before = region.GetOr("title", "");
  }
  return {Localized("worldmap_area_locked"),
          before.empty() ? std::string() : Localized("worldmap_defeat_to_unlock", {Localized(before)})};
}

void StoryRegionController::OnClick() {
  // Asks the map and not the unlocked flag, so the tap follows the current state of the player's
  // regions.
  const auto region = Region();
  if (!region) return ShowLocked(GetUnlockMessageAndTitle());
  // A raid task takes precedence over the story view.
  if (region->raidTask()) return RaidScreenController::ShowRaidsOf({region->raidTask()});
  Run(MoveToAndOpenDialog());
}

engine::Routine StoryRegionController::MoveToAndOpenDialog() {
  if (GameData::Current().gameDefs.GetOr("moveToStoryRegionsOnClick", false)) {
    auto& camera = Services::Get<CameraService>();
    // Must come before the width is measured, because the visible width depends on the
    // orthographic size. A level of 0 keeps the current zoom.
    if (zoomInLevel_ != 0) camera.SetOrthographicSize(static_cast<float>(zoomInLevel_));
    const float width = camera.ViewportToWorldPoint({1, 0, 0}).x - camera.ViewportToWorldPoint({0, 0, 0}).x;
    // Aims a quarter of the view to the left, so the island appears right of the middle. With a
    // width of 800 and the island at x 1000, the camera goes to 800 and shows 600 less to the left
    // than the island's 3/4 mark at 1000.
    const engine::Vec2 place = WorldPlane::PositionOf(Object()), besides{place.x - width / 4, place.y};
    if (const engine::Vec3 at = camera.GetPosition(); at.x != besides.x || at.y != besides.y) {
      EventManager::Fire(CameraMoveToMessage(besides, MapUnlockDialog::MAP_UNLOCK_MOVE_SPEED));
      // The same constant goes into the message and into this wait, so the view opens when the
      // movement is due to end.
      co_await engine::Seconds(MapUnlockDialog::MAP_UNLOCK_MOVE_SPEED);
    }
  }
  co_await engine::NextFrame();
  EventManager::Fire(ShowStoryRegionViewMessage(storyKey_));
}

}  // namespace corvane
