#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

/// The round icon over a place of the map that tells of something special there.
class FestivalWidget : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Nothing is loaded again for an icon that shows already.
  void SafeInitIcon(const std::string& bundle, const std::string& icon, std::function<void()> onTapped);

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Button> button_;
  std::string loadedIcon_;
  std::function<void()> onTapped_;
};

}  // namespace corvane
