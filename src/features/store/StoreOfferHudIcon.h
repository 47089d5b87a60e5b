#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// Sells one offer from the edge of the main screens.
class StoreOfferHudIcon final : public HudIcon {
 public:
  /// The numbers of the rows to show now. An offer can have several, each for its own time or condition.
  static std::vector<std::string> CurrentRows();

  void Bind(engine::Binding& bind) override;
  void Init(const std::string& rowNumber) override;

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Text> label_;
};

}  // namespace corvane
