/*
 * Tests how shown steps are timed and how a shown battle is recorded and restored. The first part
 * feeds hand-made groups to a controller whose player only writes down the names of begun
 * animations, with time passing in ticks of a tenth of a second. The second part records a real
 * battle, packs and unpacks it, and then damages the data in many ways. Both rely on events or
 * host calls, which arrive while the controller or the battle is at work.
 */
#include <gtest/gtest.h>

#include <random>

#include "battle/flow/BattleHost.h"
#include "battle/flow/ContentBattle.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceController.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/Compressor.h"
#include "battle/show/ReplayData.h"
#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "foundation/Services.h"
#include "support/TestPlayer.h"

namespace corvane {
namespace {

const QxGukey knight(1, 2);
const QxGukey wolf(3, 4);

EffectStep Animation(const char* name) {
  EffectSequence_PlayAnimation step;
  step.animName = name;
  return step;
}

/// Records which animations begin. If a name starts with '!', it also fires an event of that name.
struct Notes : StepPlayer {
  explicit Notes(std::string& begun) : begun(begun) {}
  void Begin(std::span<const EffectStep> steps) override {
    for (const EffectStep& step : steps) {
      const auto& name = std::get<EffectSequence_PlayAnimation>(step).animName;
      begun += name + ' ';
      // Fires while the controller is still beginning steps, so the next step is triggered from
      // inside this call.
      if (name.starts_with('!')) EventManager::Fire(AnimationEventFired(knight, name));
    }
  }
  void Tick(float) override {}
  std::string& begun;
};

class AnimationSequenceTest : public ::testing::Test {
 protected:
  void Pass(float seconds) {
    // The margin absorbs rounding: Pass(0.3f) makes three ticks even if the added steps of 0.1f
    // end up slightly below 0.3.
    for (float passed = 0; passed < seconds - 0.001f; passed += 0.1f) controller.tick(0.1f);
  }
  std::string begun;
  // Must stay below the string, since the notes owned by the controller keep a reference to it.
  AnimationSequenceController controller{nullptr, {}, std::make_unique<Notes>(begun)};
};

TEST_F(AnimationSequenceTest, StepsBeginAtTheirTimeOrEvent) {
  const auto group = std::make_shared<AnimationSequenceGroup>();
  AnimationSequence& sequence = group->getOrCreateSequenceForCharacter(knight);
  // Items are added out of order on purpose: when they begin depends on their time or event, not
  // on their place in the list.
  sequence.When("hit", knight, 2).effects = {Animation("second")};
  sequence.At(0.5f).effects = {Animation("late")};
  sequence.At(0).effects = {Animation("first")};
  sequence.When("never", knight).effects = {Animation("timeout")};
  group->completeSequences.emplace_back().At(0.5f).effects = {Animation("end")};
  bool done = false;
  group->scriptCompleteDelegate = [&] { done = true; };
  controller.playAnimationGroup(group, false);

  Pass(0.3f);
  EXPECT_EQ(begun, "first ");
  // The name is right but the sender is not, so the step for the knight's event does not begin.
  EventManager::Fire(AnimationEventFired(wolf, "hit"));
  EXPECT_EQ(begun, "first ");
  // The step begins at once when the event arrives, without another tick.
  EventManager::Fire(AnimationEventFired(knight, "hit"));
  EXPECT_EQ(begun, "first second ");
  Pass(0.5f);
  EXPECT_EQ(begun, "first second late ");
  // Now 0.3 + 0.5 + 3.4 = 4.2 seconds have passed. The event "never" did not come, so its step
  // began by its time limit.
  Pass(3.4f);
  EXPECT_EQ(begun, "first second late timeout ");
  EXPECT_FALSE(done);
  // The closing sequence counts its own time from the end of the others, so its step at 0.5 comes
  // only now, and the group is complete after it.
  Pass(0.6f);
  EXPECT_EQ(begun, "first second late timeout end ");
  EXPECT_TRUE(done);
  EXPECT_TRUE(controller.DoingNothing());
}

TEST_F(AnimationSequenceTest, StepsCanTriggerEachOther) {
  const auto group = std::make_shared<AnimationSequenceGroup>();
  AnimationSequence& sequence = group->getOrCreateSequenceForCharacter(knight);
  sequence.At(0).effects = {Animation("!a")};
  sequence.When("!a", knight).effects = {Animation("!b")};
  sequence.When("!b", knight).effects = {Animation("c")};
  int ended = 0;
  group->scriptCompleteDelegate = [&] { ++ended; };
  controller.playAnimationGroup(group, false);
  // A single tick runs the whole chain, as each event starts the next step immediately. The group
  // must still report its end only once.
  Pass(0.1f);
  EXPECT_EQ(begun, "!a !b c ");
  EXPECT_EQ(ended, 1);
}

TEST_F(AnimationSequenceTest, AStageWaitsForItsBannerWithATimeLimit) {
  // Both rounds use the same controller, so the first one also has to leave it ready for another
  // group.
  for (const bool answered : {true, false}) {
    const auto group = std::make_shared<AnimationSequenceGroup>();
    group->getOrCreateSequenceForCharacter({}).items.push_back(
        {AnimationSequenceItem_StageTransition{"The Gate", 2}, {}});
    int shown = 0;
    const auto banner = EventManager::Listen<StageTransitionBeginMessage>([&](const auto& it) { shown = it.stageNum; });
    controller.playAnimationGroup(group, false);
    Pass(3);
    EXPECT_EQ(shown, 2);
    EXPECT_FALSE(controller.DoingNothing());
    if (answered) EventManager::Fire(StageTransitionCompleteMessage());
    // With the answer the group ends almost at once. Without it the banner is given up by itself,
    // at the latest after 3 + 7.5 = 10.5 seconds.
    Pass(answered ? 0.2f : 7.5f);
    EXPECT_TRUE(controller.DoingNothing());
  }
}

struct ReplayShelf : BattleHost {
  void KeepReplay(std::shared_ptr<ReplayData> recording) override { replay = std::move(recording); }
  std::shared_ptr<ReplayData> replay;
};

std::string TextOf(const ReplayData& replay, std::size_t group) {
  std::string text;
  // Groups are compared by the text they record, which covers all their steps without comparing
  // each type.
  replay.Group(group)->Record(text);
  return text;
}

TEST(ReplayDataTest, RestoresARecordedBattle) {
  engine::Driver driver({.offScreen = true});
  GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()});
  const TestPlayer player;
  // No texts are loaded, so each key stands for its own text.
  Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([](auto key) {
    return std::string(key);
  });
  const auto shelf = std::make_shared<ReplayShelf>();
  BattleHost::SetCurrent(shelf);
  ContentBattle battle(7, {"knight_fire 3 20 false", "reedbow_nature 3 20 false"}, "mission_story_1_1");
  battle.instance->stagehand = std::make_shared<AnimationSequenceController>(
      battle.info, AnimationSequenceController::Options{.forceSaveReplay = true});
  battle.Fight();
  // The host must stay set up to here, since the recording is handed over through KeepReplay.
  battle.instance->Shutdown();
  BattleHost::SetCurrent(nullptr);
  ASSERT_TRUE(shelf->replay);
  const ReplayData& replay = *shelf->replay;
  EXPECT_GT(replay.GroupCount(), 5u);

  const std::string packed = replay.ToBytes();
  const auto read = ReplayData::FromBytes(packed);
  EXPECT_EQ(read->uniqueID, replay.uniqueID);
  EXPECT_EQ(read->playerWon, replay.playerWon);
  EXPECT_EQ(read->missionInfo->stages.size(), battle.info->stages.size());
  ASSERT_EQ(read->GroupCount(), replay.GroupCount());
  for (std::size_t i = 0; i < read->GroupCount(); ++i) EXPECT_EQ(TextOf(*read, i), TextOf(replay, i)) << i;
  EXPECT_EQ(ReplayData::FromBytes(read->ToBytes())->GroupCount(), replay.GroupCount());
  // Nothing, half of the data and all but the final byte. Each must be refused with Error, as
  // another exception or a partly read replay fails the test.
  for (const std::size_t length : {std::size_t{0}, packed.size() / 2, packed.size() - 1})
    EXPECT_THROW(ReplayData::FromBytes(packed.substr(0, length)), Error) << length;

  // Replays of other players may contain anything. Bad data is refused or shown, but must do no harm.
  const std::string text = Compressor::DecompressBytesToString(packed);
  constexpr std::string_view things[] = {"-1", "99999999999", "1e300", "null", "[]", "{}", "\"\"", "\"None\"", "true"};
  // The fixed seed gives the same changes in each run, as the standard defines the numbers of this
  // generator.
  std::mt19937 random(1);
  int refused = 0;
  for (int i = 0; i < 100; ++i) {
    std::string other = text;
    // The first part says who fought, the rest what was shown.
    const std::size_t some = random() % (i % 2 ? text.find("\"groups\"") : text.size());
    // Takes the next value after a colon, up to the next comma or bracket: 12 in "a":12, may
    // become null. If the value is itself an object or a list, only its beginning is replaced,
    // which often leaves broken text.
    const std::size_t begin = other.find(':', some) + 1, end = other.find_first_of(",]}", begin);
    // If no colon follows, find returns npos, and adding 1 wraps it to 0, so begin is 0.
    if (begin == 0 || end == other.npos) continue;
    other.replace(begin, end - begin, things[random() % std::size(things)]);
    try {
      const auto strange = ReplayData::FromBytes(Compressor::CompressStringToBytes(other));
      // Each group is also asked for inside the try block, because bad data may show only when its
      // group is read.
      for (std::size_t k = 0; k < strange->GroupCount(); ++k) strange->Group(k);
    } catch (const Error&) {
      ++refused;
    }
  }
  // Makes sure that the changes really hit something: if nearly all were accepted, the loop would
  // prove little.
  EXPECT_GT(refused, 15);
}

}  // namespace
}  // namespace corvane
