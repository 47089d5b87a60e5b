#include "features/pathoftheancients/PathOfTheAncientsData.h"

#include "account/Player.h"
#include "features/pathoftheancients/events.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace corvane {
namespace {

using Phase = QxPathOfTheAncients_PhaseType;

class PathOfTheAncientsDataTest : public PlayerTest {
 protected:
  PathOfTheAncientsDataTest() {
    GameData::SetCurrent(SmallGameData({{"game_defs", R"({"pota_rank3_timespan": "third"})"},
                                        {"pathoftheancients_data",
                                         "pathID,phaseID,phaseType,nodeID,cost,costRank2,nodeLevelRank3\n"
                                         "p,A,checkpoint,,,,\np,B,,n1,1 key,2 key,30\np,B,,n2,,,\n"
                                         "p,C,checkpoint,,,,\np,D,survival,,,,\np,D,survival,n2,,,"}}));
    features = {FeatureManager::Make<PathOfTheAncientsData>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    account().LocalPlayerDidLogin();
  }
  PathOfTheAncientsData& path() { return account().Get<PathOfTheAncientsData>(); }
};

TEST_F(PathOfTheAncientsDataTest, CountsCompletedCheckpoints) {
  EXPECT_FALSE(path().IsKnown());
  const struct {
    const char* path;
    const char* phase;
    const char* checkpoints;
  } cases[] = {{"p", "A", "0/2"}, {"p", "B", "1/2"},        {"p", "C", "1/2"},       {"p", "D", "2/2"},
               {"p", "E", "0/2"}, {"p", "complete", "2/2"}, {"", "complete", "0/0"}, {"q", "complete", "0/0"}};
  for (const auto& its : cases) {
    QxPathOfTheAncients_RefreshStateMessage message;
    message.playerData.currentPathID = its.path;
    message.playerData.currentPhaseID = its.phase;
    Push(message);
    EXPECT_EQ(std::to_string(path().GetCompletedCheckpoints()) + '/' + std::to_string(path().GetNumCheckpoints()),
              its.checkpoints)
        << its.path << its.phase;
  }
}

TEST_F(PathOfTheAncientsDataTest, NodesOpenByTheRulesOfTheirPhase) {
  const struct {
    const char* phase;
    std::vector<std::string> won;
    const char* lost;
    const char* states;  // of the nodes in A, B, C and D: passed, open or locked
    const char* camps;   // the last and the next checkpoint
  } cases[] = {{"B", {}, "", "poolll", "AC"},          {"B", {"B|n1"}, "B|n2", "ppolll", "AC"},
               {"D", {}, "", "ppppol", "C-"},          {"D", {}, "D|node1", "ppppol", "C-"},
               {"D", {"D|node1"}, "", "pppppo", "C-"}, {"complete", {}, "", "pppppp", "--"}};
  for (const auto& its : cases) {
    QxPathOfTheAncients_PlayerData data;
    data.currentPathID = "p";
    data.currentPhaseID = its.phase;
    for (const std::string& node : its.won) {
      data.nodeData.emplace_back().nodeID = node;
      data.nodeData.back().complete = true;
    }
    if (*its.lost) data.nodeData.emplace_back().nodeID = its.lost;
    path().setPlayerData(data);
    std::string states;
    for (const PathNode& node : PathNode::NodesOf(GameData::Current(), "p"))
      states += "lop"[static_cast<std::size_t>(path().StateOf(node))];
    EXPECT_EQ(states, its.states) << its.phase << ' ' << its.lost;
    const auto name = [](const PathNode* camp) { return camp ? camp->PhaseID : "-"; };
    EXPECT_EQ(name(path().LastCheckpoint()) + name(path().NextCheckpoint()), its.camps) << its.phase;
  }
}

TEST_F(PathOfTheAncientsDataTest, CompletionIsReportedOnce) {
  int told = 0;
  const auto subscription = EventManager::Listen<PathCompleted>([&](const PathCompleted& end) { told += end.rank; });
  QxPathOfTheAncients_PlayerData data;
  data.currentPathID = "p";
  data.currentRank = 2;
  for (const Phase phase : {Phase::complete, Phase::survival, Phase::complete, Phase::complete}) {
    data.currentPhaseType = phase;
    path().setPlayerData(data);
  }
  EXPECT_EQ(told, 2) << "neither at login nor repeatedly";
}

TEST_F(PathOfTheAncientsDataTest, ThePhaseDecidesWhichHeroesAreBusy) {
  QxPathOfTheAncients_PlayerData data;
  auto& heroes = data.nodeData.emplace_back().heroData;
  heroes.resize(2);
  heroes[0].heroID = Key(10);
  heroes[1].heroID = Key(11);
  heroes[1].healthFraction = 0.3f;
  const std::pair<Phase, std::size_t> busy[] = {{Phase::standard, 0}, {Phase::survival, 1}, {Phase::split, 2}};
  for (const auto& [phase, count] : busy) {
    data.currentPhaseType = phase;
    path().setPlayerData(data);
    EXPECT_EQ(account().getOccupiedItemIDsByContext(BusyContext::PathOfTheAncients).size(), count);
    EXPECT_EQ(account().IsItemWithIDBusyInContext(Key(11), BusyContext::Any), phase == Phase::split);
  }
}

TEST_F(PathOfTheAncientsDataTest, NodesDependOnThePlayersRank) {
  const auto phases = PathPhase::PhasesOf(GameData::Current(), "p");
  ASSERT_EQ(phases.size(), 4u);
  EXPECT_EQ(phases[0].nodes[0].GlobalID(), "A|node1");
  const PathNode& node = phases[1].nodes[0];
  EXPECT_EQ(node.PhaseType, Phase::standard);
  EXPECT_EQ(node.CostForRank[PathNode::ColumnForRank(1)], "1 key");
  EXPECT_EQ(node.CostForRank[PathNode::ColumnForRank(3)], "2 key");  // rank 3 is not open yet

  QxTimeSpanData timespan;
  timespan.key = "third";
  timespan.startTime = "20291231-00-00";
  timespan.endTime = "20300102-00-00";
  SetTimeSpan(timespan);
  EXPECT_EQ(node.NodeLevelForRank[PathNode::ColumnForRank(5)], 30);
  EXPECT_EQ(PathNode::ColumnForRank(2), 1u);
}

}  // namespace
}  // namespace corvane
