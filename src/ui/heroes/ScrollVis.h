#pragma once

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CurrencyItem;

/// An amount of a currency, an emblem or a hero in lists of rewards and summons.
class ScrollVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void setScroll(const CurrencyItem& scroll);

 private:
  void ShowName(const CurrencyItem& scroll);

  engine::Ref<engine::Image> scrollImage_, rewardFragmentIcon_;
  engine::Ref<engine::Text> nameText_, quantityText_;
};

}  // namespace corvane
