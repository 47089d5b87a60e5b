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

/// Shows rewards one after another as rising texts with a picture and stars. There is a single instance on the root
/// canvas. A null container means this canvas.
class FloatyTextManagerReward : public FloatyTextManager {
 public:
  static constexpr float FLOATY_REWARD_DELAY = 0.9f;
  static FloatyTextManagerReward* Instance();
  /// Shows a message that disappears by itself. Does nothing while another text is visible.
  static void Tell(const std::string& message);
  void OnCreated() override;

  /// True while texts are waiting or visible.
  bool Shows() const { return !queue_.empty() || ShowsAny(); }

  void factoryCurrency(const CurrencyItem& currency, engine::SceneObject* container = nullptr);
  /// Shows the sum of each of these currencies, unless it is 0.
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
