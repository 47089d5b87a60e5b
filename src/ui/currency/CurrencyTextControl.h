#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxCurrency_Pair;

/// Shows the player's balance of a currency in the text on its object. The template sets the currency.
class CurrencyTextControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// An empty key clears the text.
  void SetCurrencyType(std::string key);

  // The format of amounts in the game: 9,999, 12.3K, 1.2M. Rounding down avoids promising too much.
  static std::string GetPrettyStringForNumber(std::int64_t amount, bool roundDown);
  static std::string GetPrettyStringForNumberWithMax(std::int64_t amount, float max);

 private:
  void Refresh();

  std::string currencyType_;
  engine::Ref<engine::Image> currencyImage_;
  engine::Ref<engine::Text> label_;
  bool useInlineSprite_ = false;
  std::optional<std::pair<std::int64_t, std::int32_t>> shown_;  // displayed amount and maximum
};

/// An amount with the picture of its currency.
class CurrencyPairControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetWithCurrencyPair(const std::string& key, std::int64_t amount);
  void SetWithCurrencyPair(const QxCurrency_Pair& pair);

 private:
  engine::Ref<engine::Text> amountText_;
  engine::Ref<engine::Image> icon_;
};

}  // namespace corvane
