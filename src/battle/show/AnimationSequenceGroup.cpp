/*
 * Holds the timeline of one group of battle steps and decides when each item begins. A sequence
 * contains items that wait for a time, an event or a stage banner; tick advances the clocks and
 * reactToEvent counts events, and both pass through WalkAll and Walk, which hand due steps to the
 * caller's callback and remove them. The completeSequences start only when the ordinary sequences
 * are used up. The same structure can be written as JSON text and read back, so a recording must
 * be made before playback consumes the items.
 */
#include "battle/show/AnimationSequenceGroup.h"

#include <algorithm>

#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceController.h"
#include "battle/show/RecordedFields.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace corvane {

/// Waits until the requested banner has disappeared.
class StageBanner {
 public:
  // The listener exists before the request is fired, so a banner that completes during that very
  // call is noticed too.
  StageBanner(const std::string& stageName, std::int32_t stageNum)
      : gone_(EventManager::Listen<StageTransitionCompleteMessage>([this](const auto&) { hasGone = true; })) {
    EventManager::Fire(StageTransitionBeginMessage(stageName, stageNum));
  }
  bool hasGone = false;

 private:
  Subscription gone_;
};

namespace {

constexpr float longestBanner = 10;  // in seconds

using Item = AnimationSequenceItem;

// The order must match the alternatives of AnimationSequenceItem::when, because the variant's
// index picks the name when writing and the name's position picks the alternative when reading.
constexpr std::string_view classIdents[] = {"AnimationSequenceItem_WaitForTime", "AnimationSequenceItem_WaitForEvent",
                                            "AnimationSequenceItem_StageTransition"};

bool IsDue(AnimationSequenceItem_WaitForTime& wait, const AnimationSequence& sequence) {
  return sequence.elapsedTime >= wait.elapsedTimeMarker;
}

// Handles only the timeout, since the awaited event itself is matched in reactToEvent. When the
// time is up, the item begins anyway after a warning, so a missing event cannot block the group
// forever.
bool IsDue(AnimationSequenceItem_WaitForEvent& wait, const AnimationSequence& sequence) {
  if (sequence.elapsedTime < wait.elapsedTimeMarker) return false;
  Logger::Warning("WaitForEvent item timed out", Logger::LocalOnly,
                  {{"eventName", wait.eventNameMarker},
                   {"uniqueID", wait.uniqueID.ToString()},
                   {"count", std::to_string(wait.eventCountThreshold)}});
  return true;
}

bool IsDue(AnimationSequenceItem_StageTransition& stage, const AnimationSequence& sequence) {
  // Measured from the start of the sequence, not from the banner's appearance. After more than 10
  // seconds the item is due even if the banner never reports its end.
  if (sequence.elapsedTime > longestBanner) return true;
  // The banner is requested on the first check, and later ticks just ask whether it has gone.
  if (!stage.banner) stage.banner = std::make_shared<StageBanner>(stage.stageName, stage.stageNum);
  return stage.banner->hasGone;
}

void Describe(AnimationSequenceItem_WaitForTime& wait, RecordedFields& f) {
  f.Optional("elapsedTimeMarker", wait.elapsedTimeMarker);
}
void Describe(AnimationSequenceItem_WaitForEvent& wait, RecordedFields& f) {
  f.Optional("elapsedTimeMarker", wait.elapsedTimeMarker);
  f("eventNameMarker", wait.eventNameMarker);
  f("eventCountThreshold", wait.eventCountThreshold);
  f("uniqueID", wait.uniqueID);
}
void Describe(AnimationSequenceItem_StageTransition& stage, RecordedFields& f) {
  f("stageNum", stage.stageNum);
  f("stageName", stage.stageName);
}

/// Omits elements for which `write` adds nothing.
template <class List, class Write>
void RecordList(std::string& out, const List& list, const Write& write) {
  out += '[';
  const std::size_t begin = out.size();
  for (const auto& element : list) {
    const std::size_t before = out.size();
    if (before > begin) out += ',';
    // Cuts off whatever the element wrote along with the comma before it. For A, B and C where B
    // adds nothing, the comma for B is removed again and the result is [A,C].
    if (!write(element)) out.resize(before);
  }
  out += ']';
}

void RecordItem(const Item& item, std::string& out) {
  RecordedWriter writer(out);
  writer.Open(classIdents[item.when.index()]);
  std::string& effects = writer.Name("effectsGroup");
  RecordedWriter group(effects);
  group.Open("EffectSequenceGroup");
  // The lambda appends to out while RecordList trims the string from group.Name, so both must be
  // the same string.
  RecordList(group.Name("effects"), item.effects, [&](const EffectStep& step) { return Record(step, out); });
  group.Close();
  // Describe takes a mutable reference because it serves reading as well as writing. Here the
  // const is cast away only to pass the item to the writer.
  std::visit([&](const auto& when) { Describe(const_cast<std::decay_t<decltype(when)>&>(when), writer); }, item.when);
  writer.Close();
}

void RecordSequences(const std::vector<AnimationSequence>& sequences, std::string& out) {
  RecordList(out, sequences, [&](const AnimationSequence& sequence) {
    RecordedWriter writer(out);
    writer.Open("AnimationSequence");
    RecordList(writer.Name("sequenceItemArray"), sequence.items, [&](const Item& item) {
      // Items without steps are left out, but their sequence is still written, with an empty array
      // if nothing remains.
      if (item.effects.empty()) return false;
      RecordItem(item, out);
      return true;
    });
    QxGukey id = sequence.characterUniqueID;
    writer("characterUniqueID", id);
    writer.Close();
    return true;
  });
}

const JsonObject& ObjectOf(const JsonValue& value) {
  if (const JsonObject* object = value.AsObject()) return *object;
  // A value of the wrong type aborts reading of the whole group, whereas an unknown classIdent
  // costs only its own item.
  throw FormatError("The recorded battle is invalid: expected an object.");
}

template <std::size_t i>
void ReadWhen(Item& item, const JsonObject& json) {
  auto& when = item.when.emplace<i>();
  RecordedReader fields(json);
  Describe(when, fields);
}

bool Read(const JsonObject& json, Item& item) {
  const auto ident = json.Get<std::string>("classIdent");
  const auto kind = std::ranges::find(classIdents, ident);
  if (kind == std::end(classIdents)) {
    Logger::Error("failed to FactoryFromJson in AnimationSequenceItem with classIdent " + ident, Logger::LocalOnly);
    return false;
  }
  // Steps for which the factory returns nothing are skipped, and the item keeps the others.
  for (const JsonValue& effect : json.GetObject("effectsGroup").GetArray("effects"))
    if (auto step = FactoryFromJson(ObjectOf(effect))) item.effects.push_back(std::move(*step));
  // A template argument must be known at compile time, so the position found at run time selects
  // from a table of instances: "AnimationSequenceItem_StageTransition" is at position 2 and leads
  // to ReadWhen<2>.
  constexpr void (*read[])(Item&, const JsonObject&) = {ReadWhen<0>, ReadWhen<1>, ReadWhen<2>};
  read[kind - std::begin(classIdents)](item, json);
  return true;
}

std::vector<AnimationSequence> Read(const JsonArray& array) {
  std::vector<AnimationSequence> sequences;
  for (const JsonValue& value : array) {
    const JsonObject& json = ObjectOf(value);
    AnimationSequence& sequence = sequences.emplace_back();
    if (json.Has("characterUniqueID")) sequence.characterUniqueID = QxGukey(json.Get<std::string>("characterUniqueID"));
    for (const JsonValue& stored : json.GetArray("sequenceItemArray")) {
      Item item;
      if (Read(ObjectOf(stored), item)) sequence.items.push_back(std::move(item));
    }
  }
  return sequences;
}

}  // namespace

AnimationSequenceItem& AnimationSequence::At(float seconds) {
  return items.emplace_back(AnimationSequenceItem{AnimationSequenceItem_WaitForTime{seconds}, {}});
}

// The count is compared with the number of such events in the whole group, whoever fired them, but
// only an event from `who` can start the item. With a count of 2, one event from another unit
// followed by one from `who` is enough.
AnimationSequenceItem& AnimationSequence::When(std::string event, const QxGukey& who, std::int32_t count) {
  return items.emplace_back(
      AnimationSequenceItem{AnimationSequenceItem_WaitForEvent{std::move(event), who, count}, {}});
}

// The reference is valid only until another sequence is added, since the vector may then move its
// elements.
AnimationSequence& AnimationSequenceGroup::getOrCreateSequenceForCharacter(const QxGukey& uniqueID) {
  const auto found = std::ranges::find(sequences, uniqueID, &AnimationSequence::characterUniqueID);
  return found != sequences.end() ? *found : sequences.emplace_back(AnimationSequence{uniqueID, {}});
}

// Counts single steps, not items: two items with 3 and 0 steps give 3. The result shrinks during
// playback as begun items are removed.
std::size_t AnimationSequenceGroup::GetItemCount() const {
  std::size_t count = 0;
  for (const auto* list : {&sequences, &completeSequences})
    for (const AnimationSequence& sequence : *list)
      for (const AnimationSequenceItem& item : sequence.items) count += item.effects.size();
  return count;
}

// Starting steps may fire events that lead back here through reactToEvent. Indices are used
// because they survive additions to the vectors, and depth_ tells how many calls are nested.
void AnimationSequenceGroup::Walk(std::vector<AnimationSequence>& list, const Due& due, const Begin& begin) {
  ++depth_;
  for (std::size_t i = 0; i < list.size(); ++i)
    for (std::size_t k = 0; k < list[i].items.size(); ++k) {
      AnimationSequenceItem& item = list[i].items[k];
      if (item.begun || !due(list[i], item)) continue;
      // Set before the steps start, so that a nested call does not begin the same item again.
      item.begun = true;
      if (!item.effects.empty()) begin(item.effects);
    }
  // Only the outermost call removes items, otherwise the indices of the loops still running would
  // point to the wrong ones.
  if (--depth_ > 0) return;
  for (AnimationSequence& sequence : list) std::erase_if(sequence.items, [](const auto& item) { return item.begun; });
  std::erase_if(list, [](const AnimationSequence& sequence) { return sequence.items.empty(); });
}

void AnimationSequenceGroup::WalkAll(const Due& due, const Begin& begin, float seconds) {
  for (auto* list : {&sequences, &completeSequences}) {
    for (AnimationSequence& sequence : *list) sequence.elapsedTime += seconds;
    Walk(*list, due, begin);
    // While ordinary sequences remain, the second list neither ages nor begins. Once they are gone
    // it follows within the same call and receives the full `seconds`.
    if (!list->empty()) return;
  }
}

void AnimationSequenceGroup::tick(float seconds, const Begin& begin) {
  WalkAll(
      [](const AnimationSequence& sequence, AnimationSequenceItem& item) {
        return std::visit([&](auto& when) { return IsDue(when, sequence); }, item.when);
      },
      begin, seconds);
}

void AnimationSequenceGroup::reactToEvent(const std::string& event, const QxGukey& who, const Begin& begin) {
  // Counted even if no item is waiting for the event, so earlier occurrences in this group still
  // contribute to a threshold.
  const std::int32_t count = ++eventCounts_[event];
  if (AnimationSequenceController::verboseVisualScriptDebug)
    AnimationSequenceController::Trace({"AnimationSequenceGroup reactToEvent, count for ", event, " is now ",
                                        std::to_string(count), " charUniqueID was ", who.ToString()});
  WalkAll(
      [&](const AnimationSequence&, AnimationSequenceItem& item) {
        const auto* wait = std::get_if<AnimationSequenceItem_WaitForEvent>(&item.when);
        // Items waiting for a time or a banner are never started by an event; they are left to the
        // next tick. The 0 below keeps events from advancing the clocks.
        return wait && wait->uniqueID == who && wait->eventNameMarker == event && count >= wait->eventCountThreshold;
      },
      begin, 0);
}

void AnimationSequenceGroup::Record(std::string& out) const {
  RecordedWriter writer(out);
  writer.Open("AnimationSequenceGroup");
  RecordSequences(sequences, writer.Name("sequencesArray"));
  RecordSequences(completeSequences, writer.Name("completeSequencesArray"));
  writer.Close();
}

std::shared_ptr<AnimationSequenceGroup> AnimationSequenceGroup::FactoryFromJson(const JsonObject& json) {
  auto group = std::make_shared<AnimationSequenceGroup>();
  group->sequences = Read(json.GetArray("sequencesArray"));
  group->completeSequences = Read(json.GetArray("completeSequencesArray"));
  return group;
}

}  // namespace corvane
