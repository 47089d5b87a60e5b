#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callbacks.h"
#include "engine/space/SpaceGraphic.h"
#include "foundation/Json.h"

namespace engine {

/// What a puppet is made of. As data:
/// ```
/// { "clips": "figures/humanoid", "height": 2.1, "sheet": "pistoleer",
///   "parts": [ { "name": "body", "sprite": "fire_body", "at": [0, 0.9], "pivot": [0.5, 0.1], "size": [0.8, 1] },
///              { "name": "arm", "on": "body", "sprite": "fire_arm", "at": [0.1, 0.7], "pivot": [0.1, 0.9],
///                "size": [0.7, 0.2], "angle": -20 }, ... ],
///   "locators": { "locator_hit": ["body", 0.1, 0.4], "locator_weapon01_end": ["weapon", 0.6, 0] } }
/// ```
/// Parts are painted in this order. One that hangs on another moves with it; "at" is where its pivot sits there, in
/// units, from that one's own pivot.
struct PuppetRig {
  struct Part {
    std::string name;
    int on = -1;  ///< which part carries it; always an earlier one
    std::string sprite;
    Vec2 at, pivot, size;
    float angle = 0;
    int order = 0;  ///< of painting, where it differs from the order of the list
  };
  struct Locator {
    int part;
    Vec2 at;
  };
  std::string clips;  ///< the asset with the movements
  std::string sheet;
  float height = 2;
  std::vector<Part> parts;
  std::map<std::string, Locator, std::less<>> locators;

  /// Throws FormatError for what no puppet could be made of.
  static std::shared_ptr<const PuppetRig> Parse(std::string_view name, std::string_view json);
};

/// Movements that puppets with parts of the same names share. As data, by name:
/// ```
/// { "blow": { "length": 0.9, "next": "idle", "events": [[0.35, "hit"], [0.9, "animComplete"]],
///             "parts": { "arm": { "angle": [[0, 0], [0.2, 60], [0.35, -80], [0.9, 0]], "at": [[0, 0, 0]] },
///                        "body": { "angle": ..., "scale": [[0, 1, 1], [0.3, 1.1, 0.9]] } } },
///   "idle": { "length": 2.4, "loop": true, ... },
///   "*": { ... the general attack, for names that are not here; it raises all events ... } }
/// ```
/// "root" moves the whole puppet. Values are added to those of the rig, and run smoothly between their times.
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

  const Clip& Find(std::string_view name) const;  ///< or the general one
  static std::shared_ptr<const PuppetClips> Parse(std::string_view name, std::string_view json);
};

/// A figure of parts that moves: the animator of heroes and enemies. Clips run in game time and blend into each other.
class Puppet : public SpaceGraphic {
 public:
  void Bind(Binding& bind) override;  ///< "rig": the name of its asset, "bundle/name"; "clip"
  void OnStep() override;
  void Paint(SpacePainter& painter) const override;
  std::optional<Rect> Box() const override;

  void SetRig(std::shared_ptr<const PuppetRig> rig, std::shared_ptr<const PuppetClips> clips);
  const PuppetRig* Rig() const { return rig_.get(); }

  /// From its beginning, also when it runs already.
  void Play(std::string_view clip, float speed = 1);
  void SetSpeed(float speed) { speed_ = speed; }
  bool IsPlaying(std::string_view clip) const { return current_ == clip; }
  /// Stays dazed between its movements: idles as the clip "stunned".
  void SetBool(std::string_view name, bool value);
  bool GetBool(std::string_view name) const;
  /// Names of events, as their moments pass.
  Callbacks<const std::string&> OnEvent;

  /// In the world, now; the spot itself for a locator that the rig lacks.
  Vec3 LocatorPoint(std::string_view name) const;
  bool HasLocator(std::string_view name) const;
  void ShowPart(std::string_view name, bool shown);

 private:
  std::shared_ptr<const PuppetRig> rig_;
  std::shared_ptr<const PuppetClips> clips_;
  std::string current_ = "idle";
  float speed_ = 1;
};

}  // namespace engine
