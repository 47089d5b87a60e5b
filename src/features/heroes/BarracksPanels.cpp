#include "features/heroes/BarracksPanels.h"

#include <set>

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/BarracksManager.h"
#include "features/heroes/HeroInfoControl.h"
#include "features/heroes/HeroRatingPanel.h"
#include "features/heroes/HeroViewer.h"
#include "foundation/EnumTable.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

bool CanOpenScreenFor(const Character& hero, std::string_view screenKey) {
  return LocalPlayer().checkHeroIDExists(hero.uniqueID) && engine::Templates::Has(screenKey) &&
         !BaseMissionVisualizer::GetCurrentVisualizer();
}

PanelBase* PanelOf(const TabButton* tab) {
  return tab && tab->tabContentObject ? tab->tabContentObject->Get<PanelBase>() : nullptr;
}

void OfferPanels(TabButtonGroup& tabs, const Character& hero) {
  for (const auto& tab : tabs.tabButtonList)
    if (const PanelBase* panel = PanelOf(tab.Get())) tab->SetInteractable(panel->CanDisplayHero(hero));
  tabs.RefreshVisualState();
}

void Barracks_InfoPanel::Bind(engine::Binding& bind) {
  bind("heroInfo", heroInfo_);
  bind("rateButton", rateButton_, engine::Need::Optional);
}

void Barracks_InfoPanel::OnCreated() {
  if (!rateButton_) return;
  rateButton_->onClick.Add([this] {
    if (!currentCharacter_) return;
    ScreenDirector::Director().PushDialogWithKey(
        "HeroRating", [name = currentCharacter_->BaseXMLName](HeroRatingDialog& dialog) { dialog.Init(name); });
  });
}

void Barracks_InfoPanel::setCharacter(std::shared_ptr<Character> hero) {
  PanelBase::setCharacter(hero);
  if (!hero) return;
  heroInfo_->SetHero(hero);
  SafeSetActive(rateButton_, hero->IsUsableInCombat() &&
                                 (Services::Get<BarracksManager>().ViewingLocalPlayer() ||
                                  LocalPlayer().Get<HeroCollection>().isHeroInCollection(hero->BaseXMLName)));
}

void ViewPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("levelText", levelText_, Optional);
  bind("factorImage", factorImage_, Optional);
  bind("characterNameText", characterNameText_, Optional);
  bind("characterClassText", characterClassText_, Optional);
  bind("stars", stars_, Optional);
  bind("stars2", stars2_, Optional);
  bind("heroViewer", heroViewer_);
}

void ViewPanel::setCharacter(std::shared_ptr<Character> hero) {
  const bool isSame = hero == currentCharacter_ && hero && hero->XmlName() == look_;
  PanelBase::setCharacter(hero);
  if (!hero) return;
  look_ = hero->XmlName();
  SafeSetSpriteAsync(factorImage_, "shared-dynamic", "icon" + std::string(convertToString(hero->Element, elementNames)),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  NullSafeSetTextFromLoc(levelText_, "heroinfo_level", {hero->Level()});
  NullSafeSetText(characterNameText_, hero->LocalizedName());
  NullSafeSetText(characterClassText_, hero->localizedClassName());
  if (stars_) stars_->SetEntity(*hero);
  if (stars2_) stars2_->SetEntity(*hero);
  // Keep the figure if only a dialog above it was closed.
  if (isSame && (heroViewer_->IsLoadingHero() || heroViewer_->LoadedHero())) return;
  heroViewer_->SetHero(hero, false);
}

std::int32_t UnseenCharacterCountControl::GetCount() {
  const auto& collection = LocalPlayer().Get<HeroCollection>();
  std::set<std::string> unseen;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (collection.isHeroUnseen(hero->XmlName())) unseen.insert(hero->XmlName());
  return static_cast<std::int32_t>(unseen.size());
}

}  // namespace corvane
