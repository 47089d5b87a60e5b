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
  /// Of the offers that the table of icons wants to show now.
  static std::vector<std::string> OfferIDs();

  void Bind(engine::Binding& bind) override;
  void Init(const std::string& offerID) override;

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::Text> label_;
};

}  // namespace corvane
