#include "features/worldmap/board/MapNotifications.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/quests/QuestInstance.h"
#include "features/quests/QuestManager.h"
#include "features/quests/events.h"
#include "features/rewards/CalendarDialogs.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/board/events.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/story/events.h"
#include "features/worldmap/temples/TempleUnlock.h"
#include "features/worldmap/temples/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/RunningTutorials.h"
#include "ui/StoryProgress.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Seconds for the board's animation after a notification.
constexpr float toLookAt = 1;

/// Features unlocked by the story, as prefixes of settings such as "arena_unlockedStoryKey" and
/// "arena_unlockedStoryDiff".
constexpr const char* openedByStory[] = {"arena", "POTA", "tournament", "coop_dungeon", "hero_event", "hero_vault"};

ClientNotificationsManager& Queue() { return LocalPlayer().Get<ClientNotificationsManager>(); }

template <class... Notifs>
void RefreshOnceFor() {
  Queue().ClearNotifsWithTypes({typeid(Notifs)...});
  EventManager::Fire(RefreshBoardMessage());
}

/// Epic rifts show their notification after they were placed on the board.
void KeepForItsController(const std::shared_ptr<const AddEpicRegionMessage>& notif) {
  if (!WorldMapBoard::GateIsOpen("epicRiftQuestGate")) return;
  static std::unordered_map<QxGukey, int> triesOf;
  constexpr int most = 10;  // afterwards there is no free place
  int& tries = triesOf[notif->region->regionID];
  if (++tries == 1) EventManager::Fire(HideStoryRegionViewMessage());
  if (tries > most) return void(triesOf.erase(notif->region->regionID));
  Queue().AddNotif(notif);
  EventManager::Fire(RefreshBoardMessage());
}

/// Reports shrines and dungeons that the player has just unlocked.
void TellOpenTemples(const StoryRegion& region, std::int32_t reachedNode) {
  const Row story = region.RegionTypeData();
  const std::string reached = "node" + std::to_string(reachedNode + 1);
  if (!story || !story.Has(reached)) return;  // the story region is complete
  std::vector<std::string> keys;
  for (const Row row : GameData::Current().regionSchedulesData) {
    const TempleUnlock unlock(row.Key());
    if (!unlock.isActive || unlock.storyKey != region.regionKey) continue;
    const auto node = region.NodeForDifficultyAndLevel(unlock.difficulty, unlock.node);
    if (node && node->nodeKey == story.GetOr(reached, "") &&
        node->difficulty == story.GetOr(reached + "Difficulty", ""))
      keys.emplace_back(row.Key());
  }
  if (!keys.empty()) Queue().AddNotif(std::make_shared<TempleUnlockedMessage>(std::move(keys)));
}

void OnStoryProgress(const UpdateStoryProgressMessage& progress) {
  if (!MapNotifications::showMapNotifs || !progress.storyRegion) return;
  if (progress.isNew) {
    EventManager::Fire(HideStoryRegionViewMessage());
    return EventManager::Fire(StoryUnlockedMessage(progress.storyRegion));
  }
  TellOpenTemples(*progress.storyRegion, progress.reachedNode);
  if (progress.completedDifficulty.empty()) return;
  const JsonObject& tunables = GameData::Current().gameDefs;
  for (const std::string feature : openedByStory)
    if (tunables.GetOr(feature + "_unlockedStoryKey", "") == progress.storyRegion->regionKey &&
        tunables.GetOr(feature + "_unlockedStoryDiff", "") == progress.completedDifficulty)
      Queue().AddNotif(std::make_shared<FeatureUnlockedMessage>(feature));
}

bool TutorialRuns() {
  const auto* tutorials = Services::Find<RunningTutorials>();
  return tutorials && tutorials->ScriptIsActive();
}

/// A running tutorial takes precedence, because it waits for the player on the map.
void PlayMission(const PlayMissionEvent& event) {
  if (TutorialRuns()) return;
  const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID(event.regionID);
  if (!region || event.nodeKey.empty()) return;
  if (dynamic_cast<const StoryRegion*>(region.get()))
    EventManager::Fire(ShowAndPlayStoryMessage(region->regionKey, event.nodeKey));
  else
    EventManager::Fire(event);
}

std::string DialogOf(const DailyLoginRewardsEvent& reward) {
  return reward.isNewPlayerCalendar      ? "NewPlayerRewards"
         : reward.isLapsedPlayerCalendar ? "LapsedPlayerRewards"
                                         : "DailyLoginRewards";
}

/// Only after the story has unlocked it and never during a tutorial.
void ShowCalendar(const std::shared_ptr<const DailyLoginRewardsEvent>& notif) {
  if (!StoryProgress::OpenedBy("main_hud_daily_login_unlock")) return;
  if (TutorialRuns()) return Queue().AddNotif(notif);
  const std::string dialog = DialogOf(*notif);
  // If the game stayed open for several days, their rewards are shown together.
  const auto isInSameCalendar = [&](const EventManagerEvent& other) {
    const auto* reward = dynamic_cast<const DailyLoginRewardsEvent*>(&other);
    return reward && DialogOf(*reward) == dialog;
  };
  std::int32_t rewards = 1;
  while (Queue().NextNotifThat(isInSameCalendar)) ++rewards;
  ScreenDirector::Director().PushDialogWithKey(dialog, [rewards](ScreenDialogController& calendar) {
    dynamic_cast<IRewardCalendar&>(calendar).AnimateNewRewards(rewards);
  });
}

/// The quest feature receives these events and shows the dialogs.
void TellQuest(const AutoShowStoryDialogEvent& event) {
  const QuestInstance& quest = *event.questInstance;
  const bool isRunning = quest.IsActive() || quest.state == QuestInstanceState::Completed;
  if (!isRunning || (event.allowCancel && quest.hasSeenStory) || !engine::Templates::Has("StoryQuestSummary")) return;
  EventManager::Fire(HideStoryRegionViewMessage());
  EventManager::Fire(event);
}

void BeginTalk(const AutoShowStoryConvoEvent& event) {
  if (!engine::Templates::Has("NPCDialog")) return;
  if (QuestInstance* quest = event.questInstance.get()) {
    if (quest->state == QuestInstanceState::Rewarded || quest->hasSeenStory) return;
    quest->hasSeenStory = true;
  }
  EventManager::Fire(HideStoryRegionViewMessage());
  EventManager::Fire(QuestConvoRequested(event.convoID));
}

}  // namespace

void MapNotifications::Register() {
  using Handler = NotificationsHandler;
  // One refresh is enough for several new or removed regions.
  Handler::On<AddRegionMessage>([](const auto&) { RefreshOnceFor<AddRegionMessage, AddArenaRegionMessage>(); });
  Handler::On<AddArenaRegionMessage>([](const auto&) { RefreshOnceFor<AddRegionMessage, AddArenaRegionMessage>(); });
  Handler::On<RemoveRegionMessage>([](const auto&) { RefreshOnceFor<RemoveRegionMessage>(); });
  Handler::On<AddEpicRegionMessage>(KeepForItsController, toLookAt);
  Handler::On<AddMineRegionMessage>(
      [](const auto& notif) {
        EventManager::Fire(HideStoryRegionViewMessage());
        EventManager::Fire(*notif);
        EventManager::Fire(RefreshBoardMessage());
      },
      toLookAt);
  Handler::On<MineLostMessage>([](const auto& notif) {
    TellPlayer("worldmap_mine_title",
               notif->hasRewards ? "worldmap_mine_lost_body_collect_rewards" : "worldmap_mine_lost_body");
  });
  Handler::On<ExpiredMineRegionMessage>([](const auto&) {});

  Handler::On<UpdateStoryProgressMessage>([](const auto& notif) { OnStoryProgress(*notif); }, toLookAt);
  Handler::On<DifficultyUnlockedMessage>([](const auto& notif) {
    TellPlayer("worldmap_unlocked_difficulty_title",
               Localized("worldmap_unlocked_difficulty_message", {notif->difficulty}));
  });
  Handler::On<FeatureUnlockedMessage>(
      [](const auto& notif) {
        EventManager::Fire(HideStoryRegionViewMessage());
        EventManager::Fire(*notif);
      },
      toLookAt);
  Handler::On<TempleUnlockedMessage>(
      [](const auto& notif) {
        EventManager::Fire(HideStoryRegionViewMessage());
        EventManager::Fire(*notif);
      },
      toLookAt);
  Handler::On<ShowMapUnlockMessage>(
      [](const auto& notif) {
        EventManager::Fire(HideStoryRegionViewMessage());
        if (notif->target && LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted())
          MapUnlockDialog::ShowFor(*notif->target, notif->msg);
      },
      toLookAt);

  Handler::On<CompletedNodeMessage>([](const auto& notif) {
    if (notif->nodeKey == GameData::Current().gameDefs.GetOr("rate_game_unlockedNodeKey", ""))
      Queue().AddNotif(std::make_shared<RateGameEvent>());
  });
  Handler::On<RateGameEvent>([](const auto&) { ScreenDirector::Director().PushDialogWithKey("RateGameDialog"); });
  Handler::On<ShowPanelTimesEvent>([](const auto& notif) {
    if (!TutorialRuns()) EventManager::Fire(*notif);
  });
  Handler::On<DailyLoginRewardsEvent>(ShowCalendar, toLookAt);
  Handler::On<AutoShowStoryDialogEvent>([](const auto& notif) { TellQuest(*notif); });
  Handler::On<AutoShowStoryConvoEvent>([](const auto& notif) { BeginTalk(*notif); });
  // The pause lets the launch screen open before anything else is shown.
  Handler::On<PlayMissionEvent>([](const auto& notif) { PlayMission(*notif); }, toLookAt);
}

}  // namespace corvane
