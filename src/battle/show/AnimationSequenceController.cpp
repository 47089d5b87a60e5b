/*
 * Queues the groups of a battle's steps, plays them one after another and records them on the way.
 * The battle gets a group from NewGroup, fills it and hands it to Play, which records it first and
 * queues it only if there is a player. After that, tick and animation events drive the current
 * group until it is complete, run its callback and move on to the next. Shutdown ends the
 * recording and decides whether it is kept.
 */
#include "battle/show/AnimationSequenceController.h"

#include <deque>

#include "account/Team.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/show/Moments.h"
#include "battle/show/ReplayData.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "foundation/Tracked.h"
#include "gamedata/GameData.h"
#include "session/BuildConfig.h"
#include "session/Session.h"

namespace corvane {
namespace {

/// Limit for recordings if the game data does not define one.
constexpr std::int32_t usualReplayLimit = 20000;

/// Returns the player's heroes, whose equipment is part of the recording.
std::vector<std::shared_ptr<Character>> OwnHeroes(const MissionInfo& info) {
  std::vector<std::shared_ptr<Character>> heroes;
  // An empty result is valid: StartRecording then begins at once, without loading equipment.
  if (!info.primaryTeam || !Session::Current().HasLocalPlayer()) return heroes;
  for (const auto& unit : info.primaryTeam->getAllEntities())
    if (auto hero = std::dynamic_pointer_cast<Character>(unit); hero && !hero->NotOwnedByLocalPlayer())
      heroes.push_back(std::move(hero));
  return heroes;
}

/// Describes a step for the log.
std::string TextOf(const EffectStep& step) {
  if (const auto* its = std::get_if<EffectSequence_PlayAnimation>(&step))
    return "EffectSequence_PlayAnimation " + its->animName + " w/target ID " + its->charUniqueID.ToString();
  if (const auto* its = std::get_if<EffectSequence_SetStunned>(&step))
    return std::string("EffectSequence_SetStunned ") + (its->isStunned ? "True" : "False") + " w/target ID " +
           its->charUniqueID.ToString();
  std::string text;
  // Steps that have no recorded form are logged by their class name alone.
  if (Record(step, text)) return text;
  return std::string(std::visit([](const auto& its) { return its.classIdent; }, step));
}

}  // namespace

void AnimationSequenceController::Trace(std::initializer_list<std::string_view> parts) {
  if (!verboseVisualScriptDebug) return;
  std::string line;
  for (const std::string_view part : parts) line += part;
  Logger::Log(line);
}

struct AnimationSequenceController::State : Tracked {
  using Group = std::shared_ptr<AnimationSequenceGroup>;
  std::shared_ptr<MissionInfo> info;
  Options options;
  std::unique_ptr<StepPlayer> player;
  Subscription events;

  std::deque<Group> groups;
  Group current;
  std::int32_t lastNumber = 0;

  // Once false it stays false. The callback in StartRecording checks it, so a recording that was
  // stopped while equipment was still loading does not start late.
  bool mayRecord = true;
  std::shared_ptr<ReplayData> recording;

  void Begin(std::span<const EffectStep> steps) const {
    if (verboseVisualScriptDebug) {
      Trace({"playEffectsGroup ", std::to_string(steps.size())});
      for (const EffectStep& step : steps) Trace({"  eff ", TextOf(step)});
    }
    if (player) player->Begin(steps);
  }
  auto Beginning() {
    return [this](std::span<const EffectStep> steps) { Begin(steps); };
  }

  // Requires a waiting group, because front() on an empty deque is undefined. Both calls in tick
  // check this first.
  void MakeNextCurrent() {
    current = std::move(groups.front());
    groups.pop_front();
    // Without a speed function, as in replays, the screen's own playbackSpeed must stay untouched.
    if (options.speed) playbackSpeed = current->desiredPlaybackSpeed;
  }
  /// The callback may add the next group.
  void FinishCurrent() {
    // The current group is cleared before its callback runs, so the callback sees a finished
    // controller state, and the local pointer keeps the group alive while its own delegate
    // executes.
    const Group done = std::exchange(current, nullptr);
    if (done->scriptCompleteDelegate) done->scriptCompleteDelegate();
  }

  void StartRecording() {
    if (!info || !options.forceSaveReplay || !BuildConfig::GetBoolConfigValue("REPLAY_ENABLED")) return;
    auto begin = Bound(this, [this] {
      if (mayRecord) recording = std::make_shared<ReplayData>(info->ticketID(), info, info->missionDescription, true);
    });
    auto heroes = OwnHeroes(*info);
    // With heroes, recording begins only after their equipment has been loaded. Groups played
    // before that are not recorded.
    if (heroes.empty()) return begin();
    Character::LoadEquipmentIfNeeded(std::move(heroes), std::move(begin));
  }

  void Record(const AnimationSequenceGroup& group) {
    if (!recording) return;
    recording->addGroup(group);
    const std::int32_t limit = GameData::Current().gameDefs.GetOr("replay_entries_limit", usualReplayLimit);
    // The limit itself is still allowed: with 20000, a recording of 20000 entries is kept and one
    // of 20001 is dropped. A negative limit counts as 0, since the cast would otherwise turn it
    // into a huge number.
    if (!options.limitReplaySize || recording->ItemCount() <= static_cast<std::size_t>(std::max(limit, 0))) return;
    std::string team;
    for (const auto& unit : info->primaryTeam->getAllEntities()) team += unit->XmlName() + ' ';
    Logger::Error("Replay Data too large", Logger::LocalAndRemote,
                  {{"missionXML", info->missionXMLFilename}, {"team", team}});
    // Dropping the recording is final for this controller, so no partial recording starts with a
    // later group.
    mayRecord = false;
    recording = nullptr;
  }
};

AnimationSequenceController::AnimationSequenceController(std::shared_ptr<MissionInfo> info, Options options,
                                                         std::unique_ptr<StepPlayer> player)
    : state_(std::make_unique<State>()) {
  // The flag is static, so creating a controller sets it for all of them.
  verboseVisualScriptDebug = BuildConfig::GetBoolConfigValue("VISUALSCRIPT_DEBUG");
  state_->info = std::move(info);
  state_->options = std::move(options);
  state_->player = std::move(player);
  if (state_->player)
    state_->events = EventManager::Listen<AnimationEventFired>([state = state_.get()](const auto& event) {
      Trace({"reactToEvent ", event.evt, " ", event.uniqueID.ToString()});
      const auto group = state->current;  // an event may replace it
      if (!group) return Trace({"currentGroup is null, so not doing anything"});
      group->reactToEvent(event.evt, event.uniqueID, state->Beginning());
      // Starting steps can fire further events that finish this group or replace it. The
      // comparison keeps its callback from running twice and the new group from being finished too
      // early.
      if (group->complete() && state->current == group) state->FinishCurrent();
    });
  state_->StartRecording();
}

AnimationSequenceController::~AnimationSequenceController() = default;

std::shared_ptr<ShowGroup> AnimationSequenceController::NewGroup() {
  // If nobody will show or record the steps, the base class supplies the group and Play later
  // ignores it.
  if (!state_->player && !state_->recording) return Stagehand::NewGroup();
  // Speeds below 1 are raised to 1, so 0.5 gives 1 while 2 stays 2.
  return std::make_shared<Moments>(state_->lastNumber,
                                   std::max(1.0f, state_->options.speed ? state_->options.speed() : 1.0f));
}

void AnimationSequenceController::Play(std::shared_ptr<ShowGroup> group) {
  if (auto* moments = dynamic_cast<Moments*>(group.get())) playAnimationGroup(moments->Take(), true);
}

void AnimationSequenceController::playAnimationGroup(std::shared_ptr<AnimationSequenceGroup> group, bool saveInReplay) {
  if (!group) return Logger::Error("WTF?  got a null group");
  // Recording must come before queueing, because the pointer is moved away below and playback
  // removes steps from the group as they begin.
  if (saveInReplay) state_->Record(*group);
  if (state_->player) state_->groups.push_back(std::move(group));
}

void AnimationSequenceController::tick(float seconds) {
  // At a playbackSpeed of 2, a frame of 0.1 seconds advances both the player and the group by 0.2.
  seconds *= playbackSpeed;
  if (state_->player) state_->player->Tick(seconds);
  if (DoingNothing()) return;
  if (!state_->current) state_->MakeNextCurrent();
  // This copy keeps the group alive during its tick and shows afterwards whether an event has
  // already replaced it.
  const auto group = state_->current;
  group->tick(seconds, state_->Beginning());
  if (!group->complete() || state_->current != group) return;
  state_->FinishCurrent();
  if (state_->current || state_->groups.empty()) return;
  Trace({"moving to next group"});
  // The next group becomes current now, but its timed steps begin with the next tick at the
  // earliest.
  state_->MakeNextCurrent();
}

bool AnimationSequenceController::DoingNothing() const { return !state_->current && state_->groups.empty(); }

void AnimationSequenceController::ClearAnimationGroupCallbacks() {
  // Affects only waiting groups. The current one keeps its callback and still runs it when it
  // completes.
  for (const auto& group : state_->groups) group->scriptCompleteDelegate = nullptr;
}

void AnimationSequenceController::StopRecording() {
  state_->mayRecord = false;
  state_->recording = nullptr;
}

void AnimationSequenceController::SetPlayerWon(bool won) {
  if (state_->recording) state_->recording->playerWon = won;
}

void AnimationSequenceController::Shutdown() {
  state_->events = {};
  // Taking the recording out of the state makes a second call harmless, as it finds nothing to
  // keep.
  const auto recording = std::exchange(state_->recording, nullptr);
  state_->mayRecord = false;
  if (!recording || !BattleHost::Current().IntroTutorialsCompleted()) return;
  // Lost battles are kept, won ones only if the recording has forceSave set.
  if (!recording->playerWon || recording->forceSave) BattleHost::Current().KeepReplay(recording);
}

}  // namespace corvane
