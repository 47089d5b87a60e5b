#include "features/quests/QuestInfo.h"

#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "protocol/EnumNames.h"
#include "protocol/quest.h"

namespace corvane {
namespace {

constexpr TimeSpan timeBetweenTimespanChecks = TimeSpan::FromMinutes(1);

bool HoldsAnyOf(std::string timespans) {
  std::erase(timespans, ' ');
  return AreAnyTimesWithinTimespan(timespans, false);
}

}  // namespace

QuestInfo::QuestInfo(DB_quest_Entry row)
    : DB_quest_Entry(std::move(row)), questObjectiveType(convertToEnum<QxQuest_ObjectiveType>(questObjective)) {
  for (const std::string_view argument : SplitAll(questArgument, ',')) questArgumentsSplit.emplace_back(argument);
  for (const auto& [item, amount] :
       {std::pair(&rewardItem1, rewardAmt1), std::pair(&rewardItem2, rewardAmt2), std::pair(&rewardItem3, rewardAmt3)})
    if (amount > 0 && !item->empty()) questRewardItems.push_back({*item, amount});
}

std::optional<QuestInfo> QuestInfo::Find(std::string_view key) {
  std::optional<QuestInfo> info;
  const auto& database = GameData::Current().database;
  if (key.empty() || !database) return info;
  Logger::Guard([&] {
    if (auto row = database->FindQuest(key)) info.emplace(*std::move(row));
  });
  return info;
}

bool QuestInfo::AnyArgumentCounts() const {
  return questArgument.empty() || EqualsIgnoringCase(questArgument, "all") || EqualsIgnoringCase(questArgument, "true");
}

bool QuestInfo::IsActiveForTimespan() const {
  const DateTime now = ClientTime::CurrentTime();
  if (now < nextTimespanCheckTime_) return isWithinTimespan_;
  nextTimespanCheckTime_ = std::min(now + timeBetweenTimespanChecks, ClientTime::NextRolloverTime());
  const bool isOpen = activeTimespan.empty() ? questType != "daily" : HoldsAnyOf(activeTimespan);
  return isWithinTimespan_ = isOpen && !HoldsAnyOf(inactiveTimespan);
}

}  // namespace corvane
