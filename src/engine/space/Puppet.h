#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callbacks.h"
#include "engine/space/SpaceGraphic.h"

namespace engine {

/// The parts of a puppet. In data:
/// ```
/// { "clips": "figures/humanoid", "sheet": "pistoleer", "height": 2.1,
///   "parts": [ { "name": "body", "sprite": "fire_body", "at": [0, 0.9], "pivot": [0.5, 0.1], "size": [0.8, 1] },
///              { "name": "arm", "on": "body", "sprite": "fire_arm", "at": [0.1, 0.7], "pivot": [0.1, 0.9],
///                "size": [0.7, 0.2], "angle": -20 }, ... ],
///   "locators": { "locator_hit": ["body", 0.1, 0.4], "locator_weapon01_end": ["weapon", 0.6, 0] } }
/// ```
/// Parts are drawn in this order, unless they have an "order". "on" names the part that carries another one. "at" is
/// the distance between their pivots. Pivots are fractions of the sprite from its lower left corner.
struct PuppetRig {
  struct Part {
    std::string name;
    int on = -1;  ///< index of an earlier part that carries it, or -1
    LazySprite sprite;
    Vec2 at, pivot, size;
    float angle = 0;
    int order = 0;
  };
  struct Locator {
    int part = -1;  ///< -1 is the puppet itself
    Vec2 at;
  };
  std::string clips;
  float height = 2;
  std::vector<Part> parts;
  std::vector<int> painted;  ///< indices in drawing order
  std::map<std::string, Locator, std::less<>> locators;

  /// Throws FormatError if the data is invalid.
  static std::shared_ptr<const PuppetRig> Parse(std::string_view name, std::string_view json);
};

/// Movements for puppets whose parts have the same names. In data, by name:
/// ```
/// { "blow": { "length": 0.9, "events": [[0.35, "hit"], [0.9, "animComplete"]],
///             "parts": { "arm": { "angle": [[0, 0], [0.2, 60], [0.35, -80], [0.9, 0]], "at": [[0, 0, 0]] },
///                        "body": { "scale": [[0, 1, 1], [0.3, 1.1, 0.9], [0.9, 1, 1]] } } },
///   "idle": { "length": 2.4, "loop": true, ... } }
/// ```
/// "root" moves the whole puppet. Angles and positions are added to those of the rig, scales are multiplied. Values
/// between the times are interpolated smoothly. The clip "next" follows, by default "idle". Unknown names play the clip
/// "*", which raises the events of all clips.
struct PuppetClips {
  struct Key {
    float time;
    Vec2 value;
  };
  struct Track {
    std::string part;
    std::vector<Key> angle, at, scale;
  };
  struct Clip {
    float length = 1;
    bool loop = false;
    std::string next = "idle";
    std::vector<std::pair<float, std::string>> events;
    std::vector<Track> tracks;
  };
  std::map<std::string, Clip, std::less<>> clips;

  const Clip& Find(std::string_view name) const;
  static std::shared_ptr<const PuppetClips> Parse(std::string_view name, std::string_view json);
};

/// An animated figure made of parts. Clips run in game time and blend into each other.
class Puppet : public SpaceGraphic {
 public:
  /// Sets the function that reads rigs and clips by "bundle/asset". Their bundles are loaded before templates use them.
  static void SetReader(std::function<std::string(std::string_view name)> reader);

  void Bind(Binding& bind) override;  ///< "rig" names an asset, "clip" is the first clip
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override;
  std::optional<Rect> Box() const override;

  void SetRig(std::shared_ptr<const PuppetRig> rig, std::shared_ptr<const PuppetClips> clips);
  const PuppetRig* Rig() const { return rig_.get(); }
  const PuppetClips* Clips() const { return clips_.get(); }

  /// Starts the clip from its beginning, even if it is playing.
  void Play(std::string_view clip, float speed = 1);
  void SetSpeed(float speed) { speed_ = speed; }
  bool IsPlaying(std::string_view clip) const { return name_ == clip; }
  /// True if the current clip will still raise the event.
  bool WillRaise(std::string_view event) const;
  /// Raises the remaining events of the clip. Needed before it is replaced, because other code may wait for them.
  void RaiseRest();
  /// The only switch is "stunned", which plays the clip of this name instead of "idle".
  void SetBool(std::string_view name, bool value);
  bool GetBool(std::string_view name) const { return bools_.contains(name); }
  /// Called with the name of each event at its time. No event is skipped or repeated, even in long steps.
  Callbacks<const std::string&> OnEvent;

  /// Returns the current world position. Unknown locators give the position of the spot.
  Vec3 LocatorPoint(std::string_view name) const;
  bool HasLocator(std::string_view name) const { return rig_ && rig_->locators.contains(name); }
  /// Returns a child object that follows the locator, so that its own children move with the figure. Unknown locators
  /// return this object.
  SceneObject& LocatorObject(std::string_view name);

 private:
  struct Bend {  // changes to a part of the rig
    float angle = 0;
    Vec2 at{}, scale{1, 1};
  };
  struct Joint {  // a part in units from the spot
    Vec2 at, x{1, 0}, y{0, 1};
    Vec2 Of(Vec2 own) const { return at + x * own.x + y * own.y; }
  };
  void Begin(std::string_view clip);
  void Raise(float from, float to);
  void Pose();
  Vec2 Place(const PuppetRig::Locator& locator) const;

  std::shared_ptr<const PuppetRig> rig_;
  std::shared_ptr<const PuppetClips> clips_;
  const PuppetClips::Clip* clip_ = nullptr;
  std::vector<int> trackParts_;  // the part of each track; -1 is the whole puppet, -2 a missing part
  std::string name_;
  std::uint32_t plays_ = 0;
  float time_ = 0, speed_ = 1, blend_ = 1;
  std::vector<Bend> earlier_, bends_;  // the last one is the whole puppet
  std::vector<Joint> joints_;
  std::set<std::string, std::less<>> bools_;
  std::map<std::string, Ref<Spot>, std::less<>> carriers_;  // keyed by locator
};

}  // namespace engine
