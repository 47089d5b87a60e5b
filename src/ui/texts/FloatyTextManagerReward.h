#pragma once

#include <deque>
#include <span>
#include <string>

#include "engine/Routine.h"
#include "ui/texts/FloatyTextManager.h"

namespace corvane {

class Character;
class CurrencyItem;
class Equipment;
class QxCurrency_Pair;

/// Shows what the player has got, one thing after another, as texts that rise with a picture and stars. There is one,
/// on the root canvas. A null container means that canvas.
class FloatyTextManagerReward : public FloatyTextManager {
 public:
  static constexpr float FLOATY_REWARD_DELAY = 0.9f;
  static FloatyTextManagerReward* Instance();
  void OnCreated() override;

  /// While something is still to be seen of it all.
  bool Shows() const { return !queue_.empty() || ShowsAny(); }

  void factoryCurrency(const CurrencyItem& currency, engine::SceneObject* container = nullptr);
  /// One text for each of the keys that comes, with the sum of its pairs; none for a sum of 0.
  void factoryCurrency(std::span<const QxCurrency_Pair> currencies, std::span<const std::string> keys,
                       engine::SceneObject* container = nullptr);
  void factoryHero(const Character& hero, engine::SceneObject* container = nullptr);
  void factoryEquipment(const Equipment& piece, engine::SceneObject* container = nullptr);

 private:
  struct FloatyReward {
    FloatyTextType type;
    std::string text, bundle, sprite;
    int stars;
    engine::Ref<engine::SceneObject> container;
  };
  void Add(FloatyReward reward);
  engine::Routine ShowOneAfterAnother();

  std::deque<FloatyReward> queue_;
  engine::RoutineHandle loop_;
};

}  // namespace corvane
