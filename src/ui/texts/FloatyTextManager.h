#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "gamedata/FloatyTextType.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class StarWidget;

/// One text that rises and fades; its template gives each type its look.
class FloatyTextPrefab : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< also "rise", "life", "pop"

  void setText(const std::string& text);
  /// Hidden without a name.
  void setImage(const std::string& bundle, const std::string& asset);
  void SetStars(int stars);

 private:
  friend class FloatyTextManager;
  void Begin();
  bool Go(float seconds);  ///< false when it has gone
  float Risen() const;
  /// Where it will have risen to, in units of the canvas.
  engine::Rect Goal() const;

  engine::Ref<engine::Text> text_;
  engine::Ref<engine::Image> image_;
  engine::Ref<StarWidget> stars_;
  engine::Ref<engine::CanvasGroup> group_;
  float rise_ = 0, life_ = 0, pop_ = 0;
  float age_ = 0, delay_ = 0;
  float push_ = 0, pushed_ = 0;  // by later ones below it: how far, and how far it has come
  engine::Vec2 from_, letters_;  // where it began, and what its text measures
  FloatyTextType type_ = FloatyTextType::Normal;
};

/// Makes the texts that rise over units, rewards and places of a screen: "-120", "Stunned". Those over the same thing
/// come one after another, and none covers another one. What is hidden with the thing below it waits. They stay within
/// the manager's own place.
class FloatyTextManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

  /// Begins to rise within the container, from `height` over its middle. After the delay, or, below 0, when its turn
  /// has come.
  FloatyTextPrefab& factory(FloatyTextType type, const std::string& text, float delay, engine::SceneObject& container,
                            float height = 0);
  void clear();

 protected:
  bool ShowsAny() const { return !shown_.empty(); }

 private:
  FloatyTextPrefab& Take(FloatyTextType type, engine::SceneObject& container);
  void KeepInside(FloatyTextPrefab& begun) const;
  void MakeRoom(FloatyTextPrefab& begun);
  void PushOthers(const FloatyTextPrefab& below);

  std::map<FloatyTextType, engine::Prototype<FloatyTextPrefab>> prototypes_;
  std::vector<engine::Ref<FloatyTextPrefab>> shown_;
  std::map<FloatyTextType, std::vector<engine::Ref<FloatyTextPrefab>>> free_;
  std::vector<std::pair<engine::Ref<engine::SceneObject>, double>> lastSpawn_;  // over which place, and when
};

}  // namespace corvane
