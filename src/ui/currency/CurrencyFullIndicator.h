#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/ui/Image.h"

namespace corvane {

/// A mark above a place of the map whose currency is full.
class CurrencyFullIndicator : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

  /// Sets whether the player has unlocked the place. Takes effect with the next change of a currency.
  void SetUnlocked(bool unlocked) { unlocked_ = unlocked; }
  bool IsUnlocked() const { return unlocked_; }
  bool IsActive() const { return indicator_ && indicator_->ActiveSelf(); }

 private:
  void Refresh();

  std::string currencyType_;
  engine::Prototype<engine::Image> fullIndicatorTemplate_;
  engine::Vec2 offset_;
  engine::Ref<engine::SceneObject> indicator_;
  bool unlocked_ = false;
};

}  // namespace corvane
