// Simulates two players for 35 days with the realm's own answers: one plays half an hour per day, the other two hours.
// Shows whether a daily player always has a next goal, and what remains after a month. It is neither a test nor a speed
// measurement. Run it after changes to prices, rewards or enemies and check its output.
#include <cstdio>
#include <set>

#include "assets/Assets.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"
#include "month/Battles.h"
#include "protocol/dailydungeon.h"
#include "protocol/mission.h"
#include "protocol/quest.h"
#include "protocol/raid.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/game/Offers.h"
#include "realm/game/Rewards.h"
#include "realm/web/Loop.h"

namespace corvane::month {
namespace {

// Both simulated players live one after the other in the same world, so its clock and realm carry
// on from the first to the second.
struct World {
  World() {
    realm::AnswerAll(server);
    loop.Stop();
  }
  /// In small steps, because many events cause others.
  void Pass(TimeSpan time) {
    constexpr TimeSpan step = TimeSpan::FromMinutes(5);
    // Rounds up to whole steps: 7 minutes pass as 10. Zero or negative time does nothing.
    for (; time.ticks > 0; time.ticks -= step.ticks) {
      Clock::Skip(step);
      // The clock moves first, so that events which became due in this step run before the next
      // one.
      loop.RunDue();
    }
  }

  // The order of these members matters. Players refer to the loop and the content, and the server
  // refers to the loop and the players, so each must be constructed after what it uses.
  realm::Loop loop;
  realm::Content content{std::filesystem::path()};
  realm::Players players{loop, content, realm::NewPlayer()};
  realm::GameServer server{loop, players, "127.0.0.1", 0};
};

struct Habit {
  const char* name;
  int sessions;  ///< per day
  int battles;   ///< per session, 45 seconds each
};

class Month {
 public:
  // The name of the habit also serves as the device, which gives each habit its own player.
  Month(World& world, const Habit& habit)
      : habit_(habit), world_(world), account_(world.server, world.players.OfDevice(habit.name)) {}

  void Play() {
    std::printf("\n%s: %d times %d battles a day\n day level nodes strength mine    won\n", habit_.name,
                habit_.sessions, habit_.battles);
    std::string idleDays;
    // The counter is a reference to the day of the account, so that goals reached during a session
    // are recorded with the right day.
    for (int& day = account_.day = 1; day <= 35; ++day) {
      // Compared with the value at the end of the day. If it is unchanged, the day brought no
      // progress and is listed as idle.
      const int steps = account_.steps;
      TakeCalendar();
      for (int session = 0; session < habit_.sessions; ++session) {
        PlaySession();
        // The sessions share 14 hours and the night takes the other 10. Two sessions are 7 hours
        // apart, six are 2 hours and 20 minutes apart.
        world_.Pass(TimeSpan::FromHours(14.0 / habit_.sessions));
      }
      world_.Pass(TimeSpan::FromHours(10));
      if (account_.steps == steps) idleDays += ' ' + std::to_string(day);
      // Prints day 1 and then every fifth day up to 35.
      if (day == 1 || day % 5 == 0) PrintDay();
    }
    for (const auto& [goal, day] : account_.reached) std::printf("day %2d: %s\n", day, goal.c_str());
    std::printf("days without a next step:%s\nscarce:", idleDays.empty() ? " none" : idleDays.c_str());
    for (const auto& [wish, times] : account_.lacking) std::printf(" %s (%d times),", wish.c_str(), times);
    std::printf("\npiles up:");
    // A resource piles up if more than 20 are left and these are more than half of all that was
    // earned. With 100 earned, 60 left are reported and 50 are not.
    for (const auto& [key, earned] : account_.earned)
      if (const std::int64_t left = player_.Balance(key); left > 20 && left > earned / 2)
        std::printf(" %s (%lld),", key.c_str(), static_cast<long long>(left));
    std::printf("\n");
  }

 private:
  using Team = Heroes::Team;

  void PrintDay() const {
    const int level = realm::AccountLevel(player_), strength = heroes_.Strength();
    // The account level is used directly as a row number. The product is the strength that counts
    // as 100 percent in the mine column, so 600 of 800 is shown as 75%.
    const float safe = data_.minesData[static_cast<std::size_t>(level)].Get<float>("mineCapturingTargetPowerScore") *
                       data_.gameDefs.Get<float>("mine_capturing_ceiling");
    std::printf("%4d%6d%6d%9d%4.0f%%%5d/%d\n", account_.day, level, static_cast<int>(nodes_.size()), strength,
                100 * static_cast<float>(strength) / safe, battles_.won, battles_.fought);
  }

  // --- battles ---
  enum class Outcome { Refused, Lost, Won };
  /// `pay` receives the ticket before the battle.
  template <class Request>
  Outcome Play(Request begin, const Node& node, const Team& team, const std::function<void(QxGukey)>& pay = nullptr) {
    // The request is a copy, so the team can be filled in here and callers need to set only the
    // place.
    begin.characterIDs = Heroes::Keys(team);
    const auto begun = account_.Ask(begin);
    // A refusal uses up no battle. Loops that run while battles are left must therefore stop on
    // Refused, or they would never end.
    if (!begun) return Outcome::Refused;
    QxMission_MissionResultsRequest results;
    results.ticket = begun->missionInfo.ticket.ticket;
    // The payment needs the ticket, which exists only after the begin request, and it comes before
    // the result is reported.
    if (pay) pay(results.ticket);
    --battlesLeft_;
    results.result = battles_.Fight(node, team);
    const auto answer = account_.Ask(results);
    // Repeated victories are not progress. Only a first completion counts for the idle days.
    if (answer && answer->isFirstComplete) ++account_.steps;
    return results.result == QxMission_MissionResult::Victory ? Outcome::Won : Outcome::Lost;
  }

  static Node NodeAt(const Row& region, int index) {
    // Columns count from 1 while the index counts from 0, so index 0 reads `node1` and
    // `node1Level`. An index after the last node gives an empty key, which callers use as the end
    // mark.
    const std::string column = "node" + std::to_string(index + 1);
    return {std::string(region.Key()), region.GetOr(column, ""), region.GetOr(column + "Level", 0)};
  }

  // --- story ---
  Outcome PlayStory(const Node& node, const Team& team) {
    QxMission_BeginStoryMissionRequest begin;
    begin.regionKey = node.region;
    begin.nodeKey = node.key;
    return Play(begin, node, team);
  }
  /// Returns the easiest node that was not won, or one without a key.
  Node NextOfStory() const {
    Node next;
    for (const auto& region : player_.map.storyRegions) {
      // Regions that are finished in all difficulties have no next node.
      if (region.completedDifficulties.size() == data_.storyDifficultyData.Size()) continue;
      // The number of the highest node is also the index of the next one: after three nodes it
      // selects `node4`.
      const Node node = NodeAt(data_.storyRegionData.At(region.regionKey), region.highestNode);
      // With equal levels the earlier region wins, because the comparison is strict.
      if (next.key.empty() || node.level < next.level) next = node;
    }
    return next;
  }
  void AdvanceStory() {
    // The next node is determined again after each victory, because the answer of the realm
    // updates the player's map.
    for (Node node = NextOfStory(); battlesLeft_ > 0 && !node.key.empty(); node = NextOfStory()) {
      // One defeat ends the advance. The remaining battles go to RepeatStory, which can make the
      // team stronger.
      if (PlayStory(node, battles_.BestAgainst(node)) != Outcome::Won) return;
      // The size before the insertion is the index of the new node, so farming continues at the
      // latest victory.
      farmed_ = nodes_.size();
      nodes_.push_back(node);
      const auto& regions = player_.map.storyRegions;
      if (regions.size() < data_.storyRegionData.Size()) continue;
      std::size_t done = data_.storyDifficultyData.Size();
      // The weakest region decides: with 2, 1 and 3 completed difficulties, only difficulty 1 is
      // done everywhere. Reach ignores a goal that is already recorded.
      for (const auto& region : regions) done = std::min(done, region.completedDifficulties.size());
      if (done > 0) account_.Reach("all regions, difficulty " + std::to_string(done));
    }
  }
  /// Repeats nodes for heroes that still need experience.
  void RepeatStory() {
    while (battlesLeft_ > 0 && !nodes_.empty()) {
      const Outcome outcome = PlayStory(nodes_[farmed_], heroes_.BestWithPupil());
      if (outcome == Outcome::Refused) return;
      // Steps back to an earlier node after a defeat. At the first node it stays and tries again
      // until the battles are used up.
      if (outcome == Outcome::Lost && farmed_ > 0) --farmed_;
    }
  }
  /// Uses the remaining energy for raids until the player returns.
  void Raid() {
    // Without a won node, `farmed_` would point to nothing.
    if (nodes_.empty()) return;
    const Node& node = nodes_[farmed_];
    const Team team = heroes_.BestWithPupil();
    QxWorldMap_RaidRegionRequest begin;
    // Nodes remember the key of their region, but the request needs its ID.
    for (const auto& region : player_.map.storyRegions)
      if (region.regionKey == node.region) begin.regionID = region.regionID;
    begin.nodeKey = node.key;
    // Airships have fixed duties: the first raids, the second defends the mine, and the others
    // explore.
    begin.airshipID = player_.account.airships[0].uniqueID;
    begin.heroParticipantIDs = Heroes::Keys(team);
    // Finds the largest amount that the realm accepts by asking for one less each time. If four
    // raids are affordable, the seventh request succeeds.
    for (begin.raidAmount = 10; !account_.Ask(begin); --begin.raidAmount)
      if (begin.raidAmount == 0) return;
    QxWorldMap_RaidCompletePrecomputeRequest results;
    // The region is remembered, so that the next session can collect the raid.
    results.regionID = raided_ = begin.regionID;
    // The realm expects the results in advance, one for each raid. These fights do not reduce the
    // battles of the session.
    for (int i = 0; i < begin.raidAmount; ++i) results.results.emplace_back().result = battles_.Fight(node, team);
    account_.Ask(results);
  }

  // --- other regions ---
  /// Plays each region as far as the team can win, with at most half of the session's battles.
  template <class Begin, class Regions>
  void Climb(const Regions& regions) {
    // Works on a copy, because the answers can change the player's regions during the loop.
    for (const auto& region : Regions(regions)) {
      const Row row = data_.regionSchedulesData.At(region.regionKey);
      // A new region starts at index 0. The reference writes progress back, so the climb continues
      // there in later sessions.
      int& floor = floors_[region.regionKey];
      // At most three fights per region. With 20 battles per session the climb stops when 10 are
      // left, which keeps the rest for the story.
      for (int fights = 3; fights > 0 && battlesLeft_ > habit_.battles / 2; --fights) {
        const Node node = NodeAt(row, floor);
        Begin begin;
        begin.regionID = region.regionID;
        begin.nodeKey = node.key;
        const Outcome outcome = Play(begin, node, battles_.BestAgainst(node), [&](const QxGukey& ticket) {
          Spend<QxWorldMap_SpendTempleKeyRequest>(begin, ticket);
          Spend<QxWorldMap_SpendDungeonEventKeyRequest>(begin, ticket);
        });
        if (outcome == Outcome::Refused) break;
        if (outcome == Outcome::Lost && floor > 0) --floor;
        // Moves up only if there is a next node. At the top, the last node is repeated.
        if (outcome == Outcome::Won && !NodeAt(row, floor + 1).key.empty()) ++floor;
      }
    }
  }
  /// The realm uses the key that the region requires and refuses the other one.
  template <class Request>
  void Spend(const auto& begin, const QxGukey& ticket) {
    Request spend;
    spend.regionID = begin.regionID;
    spend.nodeKey = begin.nodeKey;
    spend.ticket = ticket;
    account_.Ask(spend);
  }

  void HoldMine() {
    if (player_.map.mineRegion.isNull) return;
    const QxWorldMap_ServerMineNode& mine = player_.Of<realm::Mine>().node;
    QxWorldMap_ClaimGemNodeRewardsRequest claim;
    claim.nodeID = mine.nodeID;
    // Claims what the mine has yielded so far, before a new battle for it begins.
    account_.Ask(claim);
    QxMission_BeginMineMissionRequest begin;
    begin.regionID = player_.map.mineRegion.regionID;
    begin.nodeID = mine.nodeID;
    // Defenders are sent only after a victory. The region stays empty, because the mine is not
    // part of a story region.
    if (Play(begin, {"", mine.nodeKey, mine.nodeLevel}, heroes_.Best()) != Outcome::Won) return;
    QxWorldMap_UpdateMineDefendersRequest defend;
    defend.nodeID = mine.nodeID;
    defend.defenders = Heroes::Keys(heroes_.Best());
    defend.airshipID = player_.account.airships[1].uniqueID;
    account_.Ask(defend);
  }

  void Explore() {
    // Scrolls come first, so that regions they open are already in the list below. Refusals are
    // ignored.
    for (const char* scroll : {"region_rift_nature", "region_rift_light", "region_rift_dark"}) {
      QxWorldMap_SpendRiftScrollRequest call;
      call.riftScrollCurrencyKey = scroll;
      account_.Ask(call);
    }
    // Collects the IDs first, because the requests below can change both region lists.
    std::vector<QxGukey> regions;
    for (const auto* all : {&player_.map.regions, &player_.map.epicRegions})
      for (const auto& region : *all) regions.push_back(region.regionID);
    for (std::size_t i = 0; i < regions.size(); ++i) {
      QxWorldMap_ClaimExploreRewardsRequest claim;
      claim.regionID = regions[i];
      account_.Ask(claim);
      const Team all = heroes_.Fighters();
      // Heroes are taken from the end of the list, and the first five always stay free. With eight
      // fighters, regions 0 to 2 get the heroes at 7, 6 and 5. The third airship is the first that
      // may explore. Rewards were claimed above even if nobody can be sent again.
      if (i + 5 >= all.size() || i + 2 >= player_.account.airships.size()) continue;
      QxWorldMap_ExploreRegionRequest explore;
      explore.regionID = regions[i];
      explore.heroParticipantIDs = {all[all.size() - 1 - i]->uniqueID};
      explore.airshipID = player_.account.airships[i + 2].uniqueID;
      account_.Ask(explore);
    }
  }

  // --- days ---
  /// The realm does not give these rewards automatically.
  void TakeCalendar() {
    // Day 1 takes the first row. A calendar with fewer rows than days simply ends.
    const auto day = static_cast<std::size_t>(account_.day - 1);
    for (const char* calendar : {"calendar_new_player", "calendar_month"})
      if (const Rows rewards = data_.calendarRewardsData.Find(calendar); day < rewards.Size())
        realm::Grant(player_, realm::ReadRewards(rewards[day].Get<std::string>("rewardItems")));
  }

  void Grow() {
    // Asks for every quest without checking its state and leaves the decision to the realm.
    for (const auto& quest : player_.content.Quests()) {
      QxQuest_CompletedQuestRewardsRequest claim;
      claim.questKey = quest.questKey;
      account_.Ask(claim);
    }
    heroes_.Grow();
  }

  void PlaySession() {
    // Shared by all activities of the session, so their order below is also their priority.
    battlesLeft_ = habit_.battles;
    account_.Ask(QxWorldMap_LoginDataRequest());
    account_.Ask(QxAccount_CurrencyLoginDataRequest());
    QxWorldMap_RaidRegionEndConfirmedRequest collect;
    // Collects the raid that the previous session started, before the heroes grow with what it
    // brought.
    collect.regionID = raided_;
    account_.Ask(collect);
    Grow();
    Explore();
    HoldMine();
    // Each climb stops at half of the battles, no matter how many regions there are, so later
    // climbs may get none.
    Climb<QxMission_BeginHeroEventNodeMissionRequest>(player_.map.heroEventRegions);
    // Alternate between equipment and essences.
    if (account_.day % 2 == 0) Climb<QxMission_BeginTempleMissionRequest>(player_.map.guildTempleRegions);
    Climb<QxMission_BeginTempleMissionRequest>(player_.map.dailyRegions);
    AdvanceStory();
    // Spends the gains of the new nodes at once, so that the repeated battles and the raid use the
    // stronger team.
    Grow();
    RepeatStory();
    Raid();
  }

  const Habit habit_;
  World& world_;
  Account account_;
  // These references and the helpers below are initialized from `account_`, so they must stay
  // declared after it.
  realm::Player& player_ = account_.player;
  const GameData& data_ = account_.data;
  Heroes heroes_{account_};
  Battles battles_{account_, heroes_};
  int battlesLeft_ = 0;
  std::vector<Node> nodes_;  ///< story nodes in the order of their first victory
  std::size_t farmed_ = 0;
  QxGukey raided_;
  std::map<std::string, int> floors_;
};

/// Lists items that no loot, calendar, quest or offer contains.
void PrintWithoutSource(const realm::Content& content) {
  const GameData& data = content.Data();
  std::set<std::string> given;
  // Reads the cells with the same function that grants calendar rewards, so both agree on what a
  // cell contains.
  const auto add = [&](std::string_view cell) {
    for (const realm::Reward& reward : realm::ReadRewards(cell)) given.insert(reward.key);
  };
  for (const auto& [key, table] : data.itemDropsData)
    for (const auto& drop : table.drops) add(drop.items);
  for (const char* calendar : {"calendar_month", "calendar_new_player", "calendar_welcome_back"})
    for (const Row day : data.calendarRewardsData.Find(calendar)) add(day.Get<std::string>("rewardItems"));
  for (const auto& quest : content.Quests())
    for (const std::string& item : {quest.rewardItem1, quest.rewardItem2, quest.rewardItem3}) add(item);
  for (const realm::Offer& offer : realm::OffersOf(data)) add(offer.brings);
  for (const Row region : data.regionSchedulesData) add(region.GetOr("festivalCurrency", ""));

  std::vector<std::string> wanted;
  // Checks all currencies, heroes of the material type and crowns. Other heroes and equipment are
  // not reported.
  for (const auto& [key, currency] : data.currencyData) wanted.push_back(key);
  for (const auto& [key, hero] : data.heroData)
    if (hero.heroType == HeroType::material) wanted.push_back(key);
  for (const Row piece : data.equipmentData)
    if (piece.GetOr("slotKey", "") == "crown") wanted.emplace_back(piece.Key());
  std::printf("\nwithout a source:");
  for (const std::string& key : wanted)
    if (!given.contains(key)) std::printf(" %s", key.c_str());
  std::printf("\n");
}

void Run() {
  Logger::SetReportingLevel(Logger::ReportingLevel::None);
  GameData::SetCurrent(
      std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
  World world;
  // Some regions open only on certain days, so each month starts on a Monday.
  while (Clock::UtcNow().Weekday() != DayOfWeek::Monday) Clock::Skip(TimeSpan::FromHours(1));
  for (const Habit& habit : {Habit{"modest", 2, 20}, Habit{"eager", 6, 27}}) {
    // The same seed for each habit makes runs repeatable, so that a changed output comes from
    // changed data or rules and not from luck.
    Random::Seed(1);
    Month(world, habit).Play();
  }
  PrintWithoutSource(world.content);
}

}  // namespace
}  // namespace corvane::month

int main() { corvane::month::Run(); }
