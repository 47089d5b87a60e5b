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

/// An icon for an offer at the edge of the main screens.
class StoreOfferHudIcon final : public HudIcon {
 public:
  /// Returns the numbers of the current rows. An offer can have several rows with different times and conditions.
  static std::vector<std::string> CurrentRows();

  void Bind(engine::Binding& bind) override;
  void Init(const std::string& rowNumber) override;

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Text> label_;
};

}  // namespace corvane
