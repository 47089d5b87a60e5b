/*
 * Reads rigs and clips from JSON and animates figures whose parts hang on each other. Bind fetches
 * the shared data and SetRig sizes the arrays for it. From then on, OnStep advances the time,
 * raises the events passed on the way and ends in Pose, which turns the keys of the current clip
 * into one Joint for each part. Paint and the locator methods only read those joints, so they show
 * the state of the last Pose. Begin is the one way to change clips, and the counter it raises
 * tells running loops that a listener has switched.
 */
#include "engine/space/Puppet.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/space/SpacePainter.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace engine {
namespace {

using corvane::FormatError;
using corvane::JsonArray;
using corvane::JsonObject;

// Counted in step time without the clip's speed, so slow clips blend in just as fast.
constexpr float blendSeconds = 0.1f;

Vec2 Pair(const JsonObject& object, std::string_view name, Vec2 fallback = {}) {
  if (!object.Has(name)) return fallback;
  const JsonArray& values = object.GetArray(name);
  return {values.Get<float>(0), values.Get<float>(1)};
}

// A key with one number uses it for both x and y, so [0.5, 2] in a scale track doubles width and
// height. Angle tracks use only x.
std::vector<PuppetClips::Key> Keys(const JsonObject& track, std::string_view name) {
  std::vector<PuppetClips::Key> keys;
  if (!track.Has(name)) return keys;
  for (const corvane::JsonValue& value : track.GetArray(name)) {
    const JsonArray* key = value.AsArray();
    if (!key || key->Size() < 2) throw FormatError(std::string(name) + ": keys must be [time, value]");
    const float first = key->Get<float>(1);
    keys.push_back({key->Get<float>(0), {first, key->Size() > 2 ? key->Get<float>(2) : first}});
    // Equal times are allowed and make the value jump, because At then starts from the later of
    // the two keys.
    if (keys.size() > 1 && keys[keys.size() - 2].time > keys.back().time)
      throw FormatError(std::string(name) + ": times must increase");
  }
  return keys;
}

// Before the first key and after the last one the nearest value holds. Between [0, 0] and [0.2,
// 60], time 0.05 gives way = 0.25, eased to 0.0625 * 2.5 = 0.156, so about 9.4 instead of 15.
Vec2 At(const std::vector<PuppetClips::Key>& keys, float time, Vec2 fallback) {
  if (keys.empty()) return fallback;
  // Finds the first key later than the time, so the key before it is at or before the time and the
  // divisor below is above zero.
  const auto after = std::ranges::upper_bound(keys, time, {}, &PuppetClips::Key::time);
  if (after == keys.begin()) return keys.front().value;
  if (after == keys.end()) return keys.back().value;
  const auto before = after - 1;
  const float way = (time - before->time) / (after->time - before->time);
  return Lerp(before->value, after->value, way * way * (3 - 2 * way));
}

template <class T>
std::shared_ptr<const T> Named(std::string_view kind, std::string_view name, std::string_view json,
                               const std::function<void(T&, const JsonObject&)>& read) {
  // Errors from reading are thrown again with the kind and name in front, since the parser's own
  // message does not know which asset it came from.
  auto result = std::make_shared<T>();
  try {
    read(*result, JsonObject::Parse(json));
  } catch (const corvane::Error& error) {
    throw FormatError(std::string(kind) + " " + std::string(name) + ": " + error.what());
  }
  return result;
}

std::function<std::string(std::string_view)>& Reader() {
  static std::function<std::string(std::string_view)> reader;
  return reader;
}

/// Puppets of the same kind share their data.
template <class T>
std::shared_ptr<const T> Read(const std::string& name) {
  // Weak pointers let the data go with its last user, after which the next Read parses it again.
  // If parsing throws, the entry stays empty and a later call tries anew.
  static std::map<std::string, std::weak_ptr<const T>> known;
  if (auto found = known[name].lock()) return found;
  auto made = T::Parse(name, Reader() ? Reader()(name) : std::string());
  known[name] = made;
  return made;
}

}  // namespace

// --- rigs and clips ---

std::shared_ptr<const PuppetRig> PuppetRig::Parse(std::string_view name, std::string_view json) {
  return Named<PuppetRig>("Rig", name, json, [](PuppetRig& rig, const JsonObject& data) {
    // Searches only the parts read so far. A carrier therefore has a lower index than what it
    // carries, which rules out cycles and lets Pose work through the parts in a single pass.
    const auto partNamed = [&](const std::string& wanted) {
      const auto found = std::ranges::find(rig.parts, wanted, &Part::name);
      if (found == rig.parts.end()) throw FormatError("the part " + wanted + " must be defined before it is used");
      return static_cast<int>(found - rig.parts.begin());
    };
    rig.clips = data.Get<std::string>("clips");
    rig.height = data.Get<float>("height", 2.0f);
    const std::string sheet = data.Get<std::string>("sheet", std::string());
    for (const corvane::JsonValue& value : data.GetArray("parts")) {
      const JsonObject* object = value.AsObject();
      if (!object) throw FormatError("parts must be objects");
      Part part;
      part.name = object->Get<std::string>("name");
      if (object->Has("on")) part.on = partNamed(object->Get<std::string>("on"));
      const std::string sprite = object->Get<std::string>("sprite", std::string());
      // With the sheet "pistoleer", "fire_body" becomes "pistoleer/fire_body". A name that already
      // has a slash is kept, so a part can come from another sheet.
      if (!sprite.empty()) part.sprite.Set(sprite.find('/') == sprite.npos ? sheet + '/' + sprite : sprite);
      part.at = Pair(*object, "at");
      part.pivot = Pair(*object, "pivot", {0.5f, 0.5f});
      part.size = Pair(*object, "size");
      part.angle = object->Get<float>("angle", 0.0f);
      part.order = object->Get<int>("order", 0);
      rig.painted.push_back(static_cast<int>(rig.parts.size()));
      rig.parts.push_back(std::move(part));
    }
    // Must be stable, so that parts of equal order stay in the order of the data. Only the indices
    // are sorted, because "on" and the locators refer to positions in parts.
    std::ranges::stable_sort(rig.painted, {},
                             [&](int part) { return rig.parts[static_cast<std::size_t>(part)].order; });
    if (const JsonObject* locators = data.FindObject("locators"))
      for (const auto& [locator, value] : *locators) {
        const JsonArray* place = value.AsArray();
        if (!place || place->Size() != 3) throw FormatError(locator + " must be [part, x, y]");
        const auto part = place->Get<std::string>(0);
        rig.locators[locator] = {part == "root" ? -1 : partNamed(part), {place->Get<float>(1), place->Get<float>(2)}};
      }
  });
}

std::shared_ptr<const PuppetClips> PuppetClips::Parse(std::string_view name, std::string_view json) {
  return Named<PuppetClips>("Clips", name, json, [](PuppetClips& all, const JsonObject& data) {
    // Keeps the time at which each event first occurs in the data, for the general clip below.
    std::map<std::string, float> everyEvent;
    for (const auto& [clipName, value] : data) {
      const JsonObject* object = value.AsObject();
      if (!object) throw FormatError(clipName + " must be an object");
      Clip& clip = all.clips[clipName];
      // The lower limit makes each round in OnStep use up some time, even for a looping clip with
      // a length of 0.
      clip.length = std::max(object->Get<float>("length", 1.0f), 0.05f);
      clip.loop = object->Get<bool>("loop", false);
      clip.next = object->Get<std::string>("next", std::string("idle"));
      if (object->Has("events"))
        for (const corvane::JsonValue& event : object->GetArray("events")) {
          const JsonArray* moment = event.AsArray();
          if (!moment || moment->Size() != 2) throw FormatError(clipName + ": events must be [time, name]");
          // An event after the end would not be reached, since time_ stops at the length. It is
          // moved to the end instead.
          clip.events.emplace_back(std::min(moment->Get<float>(0), clip.length), moment->Get<std::string>(1));
          const auto& [time, known] = clip.events.back();
          everyEvent.try_emplace(known, time);
        }
      std::ranges::stable_sort(clip.events, {}, &std::pair<float, std::string>::first);
      if (const JsonObject* parts = object->FindObject("parts"))
        for (const auto& [part, track] : *parts) {
          const JsonObject* keys = track.AsObject();
          if (!keys) throw FormatError(clipName + ": " + part + " must be an object");
          clip.tracks.push_back({part, Keys(*keys, "angle"), Keys(*keys, "at"), Keys(*keys, "scale")});
        }
    }
    // Unknown clips use this one, which raises all events, so that waiting code continues.
    Clip& general = all.clips["*"];
    for (const auto& [event, time] : everyEvent)
      if (std::ranges::find(general.events, event, &std::pair<float, std::string>::second) == general.events.end())
        general.events.emplace_back(std::min(time, general.length), event);
    std::ranges::stable_sort(general.events, {}, &std::pair<float, std::string>::first);
  });
}

// Relies on Parse having added "*". The result points into clips, so it is valid only as long as
// the PuppetClips object.
const PuppetClips::Clip& PuppetClips::Find(std::string_view name) const {
  const auto found = clips.find(name);
  return found == clips.end() ? clips.find("*")->second : found->second;
}

// --- the puppet ---

void Puppet::SetReader(std::function<std::string(std::string_view)> reader) { Reader() = std::move(reader); }

void Puppet::Bind(Binding& bind) {
  // Set before the base class binds, because that takes the current value as the default. Data can
  // still turn it off.
  lit = true;
  SpaceGraphic::Bind(bind);
  std::string rig, clip;
  bind.Value("rig", rig);
  bind.Value("clip", clip, "idle");
  if (rig.empty()) return;
  corvane::Logger::Guard([&] {
    // Both assets are read before SetRig changes anything, so if one fails, the puppet keeps its
    // old rig and clips.
    auto made = Read<PuppetRig>(rig);
    auto clips = Read<PuppetClips>(made->clips);
    SetRig(std::move(made), std::move(clips));
    Play(clip);
  });
}

// The order matters: the arrays need their new size before Begin copies bends_ and before Pose
// fills them. Setting blend_ to 1 after Begin shows the first pose at once, as there is no earlier
// pose of this rig to blend from.
void Puppet::SetRig(std::shared_ptr<const PuppetRig> rig, std::shared_ptr<const PuppetClips> clips) {
  rig_ = std::move(rig);
  clips_ = std::move(clips);
  clip_ = nullptr;
  bends_.assign(rig_->parts.size() + 1, {});
  earlier_ = bends_;
  joints_.assign(rig_->parts.size() + 1, {});
  Begin("idle");
  blend_ = 1;
  static unsigned made = 0;  // lets puppets that appear together breathe at different times
  time_ = clip_->length * static_cast<float>(made++ % 7) / 7;
  Pose();
}

// Without a rig only the speed is kept. The clip is not remembered, and SetRig starts with "idle".
void Puppet::Play(std::string_view clip, float speed) {
  speed_ = speed;
  if (rig_) Begin(clip);
}

bool Puppet::WillRaise(std::string_view event) const {
  return clip_ &&
         std::ranges::any_of(clip_->events, [&](const auto& its) { return its.first > time_ && its.second == event; });
}

void Puppet::RaiseRest() {
  // time_ moves to the end before the listeners run, so a listener that calls this again raises
  // nothing twice. In a clip of 0.9 seconds at 0.3, events at 0.35 and 0.9 are both raised.
  // Looping clips have no end and are left alone.
  if (clip_ && !clip_->loop) Raise(std::exchange(time_, clip_->length), clip_->length);
}

void Puppet::Begin(std::string_view clip) {
  ++plays_;
  // Holds the name that was asked for, not the clip found. IsPlaying("idle") is thus true while
  // "stunned" plays in its place, and SetBool can tell that it has to switch.
  name_ = clip;
  clip_ = &clips_->Find(clip == "idle" && GetBool("stunned") ? std::string_view("stunned") : clip);
  time_ = 0;
  // bends_ holds the pose last shown, even one in the middle of a blend, so an interrupted clip
  // passes on without a jump.
  earlier_ = bends_;
  blend_ = 0;
  trackParts_.clear();
  // Names are resolved once here to spare Pose the search. Rigs may lack parts that a shared clip
  // moves, and such tracks are skipped. A part that is itself named "root" takes precedence over
  // the whole puppet.
  for (const PuppetClips::Track& track : clip_->tracks) {
    const auto part = std::ranges::find(rig_->parts, track.part, &PuppetRig::Part::name);
    trackParts_.push_back(part != rig_->parts.end() ? static_cast<int>(part - rig_->parts.begin())
                          : track.part == "root"    ? -1
                                                    : -2);
  }
}

void Puppet::SetBool(std::string_view name, bool value) {
  if (GetBool(name) == value) return;
  if (value)
    bools_.emplace(name);
  else
    bools_.erase(bools_.find(name));
  // Any other clip plays on, and the switch takes effect when "idle" next begins.
  if (rig_ && name_ == "idle") Begin("idle");
}

/// A listener may play another clip. The rest of this one is then skipped.
void Puppet::Raise(float from, float to) {
  // Comparing the counter instead of the name also notices a listener that restarts the same clip.
  const std::uint32_t play = plays_;
  const PuppetClips::Clip& clip = *clip_;
  for (const auto& [time, event] : clip.events) {
    // The start is excluded and the end included, so steps from 0.3 to 0.35 and from 0.35 to 0.4
    // raise an event at 0.35 once. Time 0 needs its own case, because no step ends there.
    if ((time > from || (time == 0 && from == 0)) && time <= to) OnEvent(event);
    if (plays_ != play) return;
  }
}

void Puppet::OnStep() {
  if (!clip_) return;
  const auto step = static_cast<float>(Driver::Current().DeltaTime());
  blend_ = std::min(1.0f, blend_ + step / blendSeconds);
  float left = step * speed_;
  // One step can cross several clips. At 0.8 of a clip of 0.9 seconds, a step of 0.3 first uses
  // 0.1 to reach the end, then runs the next clip to 0.2. After eight rounds the remaining time is
  // dropped, which bounds the work for short loops.
  for (int rounds = 0; left > 0 && rounds < 8; ++rounds) {
    const std::uint32_t play = plays_;
    const float from = time_, to = std::min(time_ + left, clip_->length);
    left -= to - from;
    time_ = to;
    Raise(from, to);
    // If a listener has begun another clip, the rest of the step is not spent on it, so it starts
    // from its beginning.
    if (plays_ != play || time_ < clip_->length) break;
    if (clip_->loop)
      time_ = 0;
    else if (clip_->next.empty())
      break;  // stays at its last position
    else
      Begin(std::string(clip_->next));
  }
  Pose();
}

void Puppet::Pose() {
  // Parts without a track in this clip must return to the rig's own position, not keep the bend of
  // the last step.
  std::ranges::fill(bends_, Bend{});
  for (std::size_t i = 0; i < clip_->tracks.size(); ++i) {
    if (trackParts_[i] == -2) continue;
    const PuppetClips::Track& track = clip_->tracks[i];
    Bend& bend = trackParts_[i] == -1 ? bends_.back() : bends_[static_cast<std::size_t>(trackParts_[i])];
    bend = {At(track.angle, time_, {}).x, At(track.at, time_, {}), At(track.scale, time_, {1, 1})};
  }
  // Halfway through the blend, an earlier angle of 60 and a new one of 0 give 30. Angles are mixed
  // as plain numbers, without looking for the shorter way round.
  if (blend_ < 1)
    for (std::size_t i = 0; i < bends_.size(); ++i)
      bends_[i] = {Lerp(earlier_[i].angle, bends_[i].angle, blend_), Lerp(earlier_[i].at, bends_[i].at, blend_),
                   Lerp(earlier_[i].scale, bends_[i].scale, blend_)};

  // Places the pivot along the carrier's axes, then turns and scales these axes for the part
  // itself. Whatever it carries inherits both. With 90 degrees, x {1, 0} becomes {0, 1} and y
  // becomes {-1, 0}, which is counterclockwise.
  const auto joint = [](const Joint& on, Vec2 at, float degrees, Vec2 scale) {
    const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
    return Joint{on.Of(at), (on.x * c + on.y * s) * scale.x, (on.y * c - on.x * s) * scale.y};
  };
  const Bend& whole = bends_.back();
  // Comes before the parts, since those without a carrier hang on this joint.
  joints_.back() = joint({}, whole.at, whole.angle, whole.scale);
  for (std::size_t i = 0; i < rig_->parts.size(); ++i) {
    const PuppetRig::Part& part = rig_->parts[i];
    const Joint& on = part.on < 0 ? joints_.back() : joints_[static_cast<std::size_t>(part.on)];
    joints_[i] = joint(on, part.at + bends_[i].at, part.angle + bends_[i].angle, bends_[i].scale);
  }
  // Only the position is passed on, not the turn or scale of the part. A carrier whose locator is
  // missing in the current rig stays where it was.
  for (const auto& [locator, carrier] : carriers_)
    if (const auto found = rig_->locators.find(locator); carrier && found != rig_->locators.end()) {
      const Vec2 at = Place(found->second);
      carrier->position = {at.x, at.y, 0};
    }
}

void Puppet::Paint(SpacePainter& painter) const {
  if (!rig_) return;
  for (const int index : rig_->painted) {
    const PuppetRig::Part& part = rig_->parts[static_cast<std::size_t>(index)];
    const Sprite* sprite = part.sprite.Get();
    if (!sprite) continue;
    const Joint& joint = joints_[static_cast<std::size_t>(index)];
    // Corners are measured from the pivot, so the part turns around it. Size {0.8, 1} with pivot
    // {0.5, 0.1} reaches from {-0.4, -0.1} to {0.4, 0.9}. They are passed on clockwise from the
    // upper left.
    const Vec2 low = Vec2{-part.pivot.x, -part.pivot.y} * part.size, high = low + part.size;
    painter.Upright(sprite, {joint.Of({low.x, high.y}), joint.Of(high), joint.Of({high.x, low.y}), joint.Of(low)},
                    color);
  }
}

bool Puppet::HasPictures() const {
  return !rig_ || std::ranges::all_of(rig_->parts, [](const auto& part) { return part.sprite.IsThere(); });
}

std::optional<Rect> Puppet::Box() const {
  if (!rig_) return std::nullopt;
  return Rect{-rig_->height * 0.35f, 0, rig_->height * 0.7f, rig_->height};
}

Vec2 Puppet::Place(const PuppetRig::Locator& locator) const {
  return (locator.part < 0 ? joints_.back() : joints_[static_cast<std::size_t>(locator.part)]).Of(locator.at);
}

Vec3 Puppet::LocatorPoint(std::string_view name) const {
  const Spot* spot = Spot::Of(Object());
  if (!spot) return {};
  Vec2 at;
  if (rig_)
    if (const auto found = rig_->locators.find(name); found != rig_->locators.end()) at = Place(found->second);
  return spot->ToWorld({at.x, at.y, 0});
}

SceneObject& Puppet::LocatorObject(std::string_view name) {
  if (!HasLocator(name)) return Object();
  // Creates an empty entry on the first call. Later calls return the same child as long as the
  // entry refers to one.
  Ref<Spot>& carrier = carriers_[std::string(name)];
  if (!carrier) {
    SceneObject& object = SceneObject::Create(std::string(name), &Object());
    object.SetLayer(Object().Layer());
    carrier = &object.Add<Spot>();
    // Placed right away, because Pose will not move it before the next step.
    const Vec2 at = Place(rig_->locators.find(name)->second);
    carrier->position = {at.x, at.y, 0};
  }
  return carrier->Object();
}

}  // namespace engine
