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

/// A text that rises and fades. The template defines the look of each type.
class FloatyTextPrefab : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< also reads "rise", "life" and "pop"

  void setText(const std::string& text);
  /// An empty name hides the image.
  void setImage(const std::string& bundle, const std::string& asset);
  void SetStars(int stars);

 private:
  friend class FloatyTextManager;
  void Begin();
  bool Go(float seconds);  ///< returns false at its end
  float Risen() const;
  /// The final position in canvas units.
  engine::Rect Goal() const;

  engine::Ref<engine::Text> text_;
  engine::Ref<engine::Image> image_;
  engine::Ref<StarWidget> stars_;
  engine::Ref<engine::CanvasGroup> group_;
  float rise_ = 0, life_ = 0, pop_ = 0;
  float age_ = 0, delay_ = 0;
  float push_ = 0, pushed_ = 0;  // distance by which later texts push it up, and how much of it is done
  engine::Vec2 from_, letters_;  // its start and the size of its text
  FloatyTextType type_ = FloatyTextType::Normal;
};

/// Creates rising texts over units, rewards and other objects, such as "-120" or "Stunned". Texts over the same object
/// appear one after another and do not overlap. Texts over hidden objects wait. All stay inside the manager's
/// rectangle.
class FloatyTextManager : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

  /// Starts a text `height` above the centre of the container after the delay. A negative delay waits for earlier
  /// texts.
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
  std::vector<std::pair<engine::Ref<engine::SceneObject>, double>> lastSpawn_;  // container and time of the last texts
};

}  // namespace corvane
