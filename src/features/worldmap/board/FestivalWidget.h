#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

/// A round icon over a place of the map with a special event.
class FestivalWidget : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Does nothing if the icon is already visible.
  void SafeInitIcon(const std::string& bundle, const std::string& icon, std::function<void()> onTapped);

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Button> button_;
  std::string loadedIcon_;
  std::function<void()> onTapped_;
};

}  // namespace corvane
