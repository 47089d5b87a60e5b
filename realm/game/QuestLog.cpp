#include "realm/game/QuestLog.h"

#include <algorithm>

#include "foundation/Clock.h"
#include "foundation/TextTools.h"
#include "protocol/EnumNames.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/Player.h"
#include "realm/game/Rewards.h"
#include "realm/game/Seasons.h"

namespace corvane::realm {
namespace {

bool IsDaily(const DB_quest_Entry& quest) { return quest.questType == QxQuest_Constants::QUESTTYPE_DAILY; }

/// Returns true if the quest requires other daily quests. It does not count as one of them.
bool AsksForDailies(const DB_quest_Entry& quest) {
  return quest.questObjective == convertToString(QxQuest_ObjectiveType::CompleteDailyQuests);
}

bool IsInSeason(const DB_quest_Entry& quest) {
  const auto timespans = Split(quest.activeTimespan, ',');
  return timespans.empty() ||
         std::ranges::any_of(timespans, [](std::string_view timespan) { return IsOpen(timespan, Now()); });
}

bool MayBegin(Player& player, const DB_quest_Entry& quest) {
  const std::int32_t level = AccountLevel(player);
  if (!quest.isLive || level < quest.prereqAccountLevel || !IsInSeason(quest)) return false;
  if (quest.prereqMaxAccountLevel > 0 && level > quest.prereqMaxAccountLevel) return false;
  const auto& quests = player.Of<QuestLog>().quests;
  return std::ranges::all_of(Split(quest.prereqQuestComplete, ','), [&](std::string_view key) {
    const auto before = quests.find(key);
    return before != quests.end() && before->second.state == QuestState::Rewarded;
  });
}

bool Asks(const DB_quest_Entry& quest, std::string_view argument) {
  const auto wanted = Split(quest.questArgument, ',');
  return wanted.empty() || wanted.front() == "all" || std::ranges::count(wanted, argument) > 0;
}

/// Counts the daily quests that the player has finished today, except the one that requires them.
std::int32_t DailiesDone(const Player& player) {
  const auto& quests = player.Of<QuestLog>().quests;
  return static_cast<std::int32_t>(std::ranges::count_if(player.content.Quests(), [&](const DB_quest_Entry& quest) {
    const auto its = quests.find(quest.questKey);
    return IsDaily(quest) && !AsksForDailies(quest) && its != quests.end() && its->second.state != QuestState::Open;
  }));
}

/// Counts what the player has already done for a quest about certain battles, regions, a guild or the daily quests. It
/// need not be done again after the quest has started, and counts only once.
std::int32_t AlreadyDone(const Player& player, const DB_quest_Entry& quest) {
  if (IsDaily(quest) && AsksForDailies(quest)) return DailiesDone(player);
  if (quest.prereqQuestComplete.empty()) return 0;  // nothing can be done before the quest starts
  const auto asksFor = [&](QxQuest_ObjectiveType type) { return quest.questObjective == convertToString(type); };
  const auto count = [](const auto& all, const auto& isDone) {
    return static_cast<std::int32_t>(std::ranges::count_if(all, isDone));
  };
  if (asksFor(QxQuest_ObjectiveType::GuildJoin)) return player.guild.IsEmpty() ? 0 : 1;
  if (asksFor(QxQuest_ObjectiveType::NodeDefeat) && quest.questArgument != "all")
    return count(Split(quest.questArgument, ','), [&](std::string_view node) { return HasWon(player, node); });
  if (asksFor(QxQuest_ObjectiveType::RegionDefeat))
    return count(player.map.storyRegions, [&](const auto& region) {
      return !region.completedDifficulties.empty() && Asks(quest, region.regionKey);
    });
  return 0;
}

/// Sets the progress of an open quest. Returns true if that completes it.
bool SetCount(QuestLog::Entry& entry, const DB_quest_Entry& quest, std::int32_t count) {
  count = std::min(count, quest.questQuantity);
  if (std::exchange(entry.count, count) != count) entry.told = false;
  if (count < quest.questQuantity) return false;
  entry.state = QuestState::Completed;
  entry.told = false;
  return true;
}

}  // namespace

void BeginDay(Player& player) {
  QuestLog& log = player.Of<QuestLog>();
  const DateTime today = Now().Date();
  const DateTime before = std::exchange(log.day, today);
  if (before == today || !before.IsSet()) return;
  const auto hasReturned = [&](std::string_view timespan) { return LastStart(timespan, Now()) > before; };
  for (const DB_quest_Entry& quest : player.content.Quests())
    if (IsDaily(quest) || std::ranges::any_of(Split(quest.activeTimespan, ','), hasReturned))
      log.quests.erase(quest.questKey);
}

QxQuest_QuestInstanceStatusMessage StatusOfQuests(Player& player, QuestNews news) {
  BeginDay(player);
  QxQuest_QuestInstanceStatusMessage status;
  QxQuest_IntroTutorialStatus& intro = status.introTutorialStatus;
  intro.introTutorialCompleted = true;
  intro.tutorialFlowID = "flow_a";
  QxQuest_DailyQuestCounts& daily = status.dailyQuestCounts;
  // Quests that were available from the start are not new.
  const bool begins =
      std::ranges::none_of(player.Of<QuestLog>().quests, [](const auto& its) { return its.second.isKnown; });
  for (const DB_quest_Entry& quest : player.content.Quests()) {
    QuestLog::Entry& entry = player.Of<QuestLog>().quests[quest.questKey];
    intro.introTutorialCompleted &= !quest.isIntroTutorial || entry.state != QuestState::Open;
    if (entry.state == QuestState::Open) {
      if (!MayBegin(player, quest)) continue;
      if (const std::int32_t done = AlreadyDone(player, quest); done > entry.count) SetCount(entry, quest, done);
    }
    if (IsDaily(quest) && AsksForDailies(quest)) daily.dailyQuestsCount = quest.questQuantity;
    if (news == QuestNews::Fresh && entry.told) continue;
    if (entry.state == QuestState::Open) {
      QxQuest_QuestInstance& active = status.activeInstances.emplace_back();
      active.questKey = quest.questKey;
      active.questStatus = std::to_string(entry.count);
      active.newlyActive = !std::exchange(entry.isKnown, true) && !begins;
      // Unfinished introduction quests restart after each login.
      active.newlyActive |= news == QuestNews::All && quest.isIntroTutorial;
      active.hasSeenStory = entry.hasSeenStory;
    } else {
      (entry.state == QuestState::Completed ? status.completedInstances : status.rewardedInstances)
          .push_back(quest.questKey);
    }
    entry.told = true;
  }
  daily.dailyQuestsCompletedCount = std::min(DailiesDone(player), daily.dailyQuestsCount);
  daily.allCompleted = daily.dailyQuestsCompletedCount == daily.dailyQuestsCount;
  return status;
}

void AwaitNextDay(Players& players, Player& player) {
  const DateTime now = Now(), midnight = now.Date() + TimeSpan::FromHours(24);
  DateTime& awaited = *player.Of<QuestLog>().awaited;
  if (std::exchange(awaited, midnight) == midnight) return;
  player.After((midnight - now).TotalSeconds() + 1, [&players](Player& later) {
    BeginDay(later);
    for (const DB_quest_Entry& quest : later.content.Quests())
      if (IsDaily(quest)) later.Of<QuestLog>().quests[quest.questKey].told = false;
    later.Push(QxQuest_DailyQuestResetMessage());
    later.Push(StatusOfQuests(later, QuestNews::Fresh));
    SendMap(later);  // other regions are open today
    RewardPlaces(players, later);
    AwaitNextDay(players, later);
  });
}

void Score(Player& player, QxQuest_ObjectiveType objective, std::string_view argument, std::int32_t amount) {
  BeginDay(player);
  bool scored = false;
  std::int32_t dailiesDone = 0;
  for (const DB_quest_Entry& quest : player.content.Quests()) {
    if (quest.questObjective != convertToString(objective) || !Asks(quest, argument)) continue;
    if (quest.questType == QxQuest_Constants::QUESTTYPE_CLIENT || !MayBegin(player, quest)) continue;
    QuestLog::Entry& entry = player.Of<QuestLog>().quests[quest.questKey];
    if (entry.state != QuestState::Open) continue;
    const std::int32_t done = AlreadyDone(player, quest);
    const bool isComplete = SetCount(entry, quest, done > 0 ? std::max(entry.count, done) : entry.count + amount);
    dailiesDone += isComplete && IsDaily(quest) && !AsksForDailies(quest);
    scored = true;
  }
  if (dailiesDone > 0) Score(player, QxQuest_ObjectiveType::CompleteDailyQuests, "all", dailiesDone);
  if (scored) player.Push(StatusOfQuests(player, QuestNews::Fresh));
}

}  // namespace corvane::realm
