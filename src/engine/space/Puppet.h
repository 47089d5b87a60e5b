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

/// What a puppet is made of. As data:
/// ```
/// { "clips": "figures/humanoid", "sheet": "pistoleer", "height": 2.1,
///   "parts": [ { "name": "body", "sprite": "fire_body", "at": [0, 0.9], "pivot": [0.5, 0.1], "size": [0.8, 1] },
///              { "name": "arm", "on": "body", "sprite": "fire_arm", "at": [0.1, 0.7], "pivot": [0.1, 0.9],
///                "size": [0.7, 0.2], "angle": -20 }, ... ],
///   "locators": { "locator_hit": ["body", 0.1, 0.4], "locator_weapon01_end": ["weapon", 0.6, 0] } }
/// ```
/// Parts are painted in this order, or by their "order". One that hangs on another moves with it; "at" is where its
/// pivot sits, in units from that one's pivot. Pivots are parts of the sprite from its lower left corner.
struct PuppetRig {
  struct Part {
    std::string name;
    int on = -1;  ///< which part carries it; always an earlier one
    LazySprite sprite;
    Vec2 at, pivot, size;
    float angle = 0;
    int order = 0;
  };
  struct Locator {
    int part = -1;  ///< -1: the puppet itself
    Vec2 at;
  };
  std::string clips;
  float height = 2;
  std::vector<Part> parts;
  std::vector<int> painted;  ///< the parts in their order of painting
  std::map<std::string, Locator, std::less<>> locators;

  /// Throws FormatError for what no puppet could be made of.
  static std::shared_ptr<const PuppetRig> Parse(std::string_view name, std::string_view json);
};

/// Movements that puppets with parts of the same names share. As data, by name:
/// ```
/// { "blow": { "length": 0.9, "events": [[0.35, "hit"], [0.9, "animComplete"]],
///             "parts": { "arm": { "angle": [[0, 0], [0.2, 60], [0.35, -80], [0.9, 0]], "at": [[0, 0, 0]] },
///                        "body": { "scale": [[0, 1, 1], [0.3, 1.1, 0.9], [0.9, 1, 1]] } } },
///   "idle": { "length": 2.4, "loop": true, ... } }
/// ```
/// "root" moves the whole puppet. Angles and places are added to those of the rig, scales multiply, and all run
/// smoothly between their times. Afterwards comes the clip "next", which is "idle" unless said otherwise. A name that
/// is not here plays the clip "*"; it raises every event that any of them has.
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

/// A figure of parts that moves: the animator of heroes and enemies. Clips run in game time and blend into each other.
class Puppet : public SpaceGraphic {
 public:
  /// Who reads rigs and clips by "bundle/asset"; their bundle is here when the template that names them is.
  static void SetReader(std::function<std::string(std::string_view name)> reader);

  void Bind(Binding& bind) override;  ///< "rig": the name of its asset; "clip": what it begins with
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  bool HasPictures() const override;
  std::optional<Rect> Box() const override;

  void SetRig(std::shared_ptr<const PuppetRig> rig, std::shared_ptr<const PuppetClips> clips);
  const PuppetRig* Rig() const { return rig_.get(); }
  const PuppetClips* Clips() const { return clips_.get(); }

  /// From its beginning, also when it runs already.
  void Play(std::string_view clip, float speed = 1);
  void SetSpeed(float speed) { speed_ = speed; }
  bool IsPlaying(std::string_view clip) const { return name_ == clip; }
  /// Whether the clip has still to come to that event.
  bool WillRaise(std::string_view event) const;
  /// Raises at once what the clip has left: who waits for it must not wait in vain when another takes its place.
  void RaiseRest();
  /// Of switches there is "stunned": instead of "idle" the clip of that name plays.
  void SetBool(std::string_view name, bool value);
  bool GetBool(std::string_view name) const { return bools_.contains(name); }
  /// Names of events, as their moments pass: each once, also when a step jumps over several.
  Callbacks<const std::string&> OnEvent;

  /// In the world, now; the spot itself for a locator that the rig lacks.
  Vec3 LocatorPoint(std::string_view name) const;
  bool HasLocator(std::string_view name) const { return rig_ && rig_->locators.contains(name); }
  /// An object beneath this one that stays there: what is put beneath it goes with the figure. This object itself for a
  /// locator that the rig lacks.
  SceneObject& LocatorObject(std::string_view name);

 private:
  struct Bend {  // of a part, beside what the rig says
    float angle = 0;
    Vec2 at{}, scale{1, 1};
  };
  struct Joint {  // of a part, in units from the spot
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
  std::vector<int> trackParts_;  // of the clip's tracks; -1: the whole, -2: a part that the rig lacks
  std::string name_;
  std::uint32_t plays_ = 0;
  float time_ = 0, speed_ = 1, blend_ = 1;
  std::vector<Bend> earlier_, bends_;  // the last one is the whole
  std::vector<Joint> joints_;
  std::set<std::string, std::less<>> bools_;
  std::map<std::string, Ref<Spot>, std::less<>> carriers_;  // by locator
};

}  // namespace engine
