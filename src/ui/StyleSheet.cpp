#include "ui/StyleSheet.h"

#include "gamedata/GameData.h"
#include "ui/controls/Dropdown.h"
#include "ui/currency/CurrencyTextControl.h"

namespace corvane {

void StyleSheet::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("dropdown", dropdown_);
  bind("price", price_);
}

void StyleSheet::BeginScreen() {
  dropdown_->SetOptions({"By name", "By stars", "By level", "By element"}, 1);
  if (GameData::IsLoaded()) price_->SetWithCurrencyPair("hard_currency", 1250);
}

}  // namespace corvane
