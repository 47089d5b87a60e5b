#include "ui/screens/PlainParts.h"

#include "engine/Binding.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace corvane {

void PlainParts::Offer::Bind(engine::Binding& bind) {
  bind("nameText", nameText);
  bind("priceText", priceText);
  bind("icon", icon);
  bind("buyButton", buyButton);
  bind.Action("OnBuyClicked", [] {});
}

void PlainParts::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("welcomeText", welcomeText);
  bind("powerText", powerText);
  bind("heroPortrait", heroPortrait);
  bind("autoplayToggle", autoplayToggle);
  bind("musicVolume", musicVolume);
  bind("teamName", teamName);
  bind("heroList", heroList);
  bind("emptyState", emptyState);
  bind("offers", offers);
  bind.Action("OnPowerUpClicked", [] {});
  bind.Action("OnSacrificeClicked", [] {});
}

void PlainParts::BeginScreen() {
  welcomeText->SetText("Good morning, Mia");
  powerText->SetText("12,450");
}

}  // namespace corvane
