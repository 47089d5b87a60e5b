/*
 * Shows one hero's equipment slot by slot, with set bonuses and leader abilities, and leads to the
 * screens and dialogs that change it. Drawing goes through setCharacter, which gives each slot
 * item the hero and the piece in that slot and then decides which buttons appear. The click
 * handlers are added once, in OnCreated, and read currentCharacter_ when they fire, so a hero must
 * be set before a slot is tapped. A RefreshEquipmentScreenEvent repeats setCharacter with the same
 * hero.
 */
#include "features/heroes/EquipmentPanel.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "battle/units/EnhancementBonus.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/equipment/AutoEquip.h"
#include "features/equipment/AutoUpgrade.h"
#include "features/equipment/UpgradeDialogs.h"
#include "features/equipment/events.h"
#include "features/heroes/BarracksPanels.h"
#include "features/heroes/LeaderAbilityTabControl.h"
#include "foundation/Localized.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Compares unique IDs, so a copy of one of the player's heroes counts as own too.
bool IsOwn(const Character& hero) { return LocalPlayer().checkHeroIDExists(hero.uniqueID); }

/// One line per bonus. Repeated bonuses are counted.
std::string BonusesOf(const Character& hero) {
  // A vector rather than a map keeps the bonuses in the order they first appear: descriptions A,
  // B, A give "A x2", then "B".
  std::vector<std::pair<std::string, int>> bonuses;
  for (const auto& bonus : hero.EnhancementBonuses) {
    const std::string text = bonus->getDesc();
    const auto known = std::ranges::find(bonuses, text, &std::pair<std::string, int>::first);
    if (known == bonuses.end())
      bonuses.emplace_back(text, 1);
    else
      ++known->second;
  }
  std::string lines;
  // The header takes the place of the line break before the first bonus. Without bonuses the
  // result stays empty, which setCharacter uses to hide the text.
  for (const auto& [text, count] : bonuses)
    lines += (lines.empty() ? Localized("equipment_inventory_set_bonus_header") : "\n") + text +
             (count > 1 ? " x" + std::to_string(count) : "");
  return lines;
}

}  // namespace

void EquipmentPanelItem::Bind(engine::Binding& bind) {
  EquipmentVis::Bind(bind);
  bind.Value("slot", slot, slot, NamesOf(slot));
  bind("availableItemsIndicator", availableItemsIndicator_, engine::Need::Optional);
}

// Adds the button on first use if the slot's object has none, so layouts need not bind one.
engine::Button& EquipmentPanelItem::Button() const { return Object().GetOrAdd<engine::Button>(); }

void EquipmentPanelItem::setEquipment(std::shared_ptr<Equipment> piece) {
  EquipmentVis::setEquipment(piece);
  // The indicator is for empty slots only. Without a hero it stays off, as GetCharacter() is
  // tested before it is dereferenced.
  SafeSetActive(availableItemsIndicator_, !piece && GetCharacter() && HasAnythingFor(*GetCharacter()));
  if (!piece) ShowPlaceholder("itemGeneric_" + std::string(convertToString(slot)));
}

bool EquipmentPanelItem::HasAnythingFor(const Character& hero) const {
  // A piece that is already equipped does not count, even if this hero could wear it.
  return IsOwn(hero) && std::ranges::any_of(LocalPlayer().getEquipmentBySlots({slot}), [&](const auto& piece) {
           return !piece->IsEquipped() && hero.CanEquipItem(*piece);
         });
}

void EquipmentPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind.Value("isForShow", isForShow_);
  bind("equipment", equipment_);
  bind("setText", setText_, Optional);
  bind("inventoryButton", inventoryButton_, Optional);
  bind("autoEquipButton", autoEquipButton_, Optional);
  bind("autoUpgradeButton", autoUpgradeButton_, Optional);
  bind("undeadAutoUpgradeButton", undeadAutoUpgradeButton_, Optional);
  bind("leaderAbilityPanel", leaderAbilityPanel_, Optional);
  bind("nonLeaderAbilityPanel", nonLeaderAbilityPanel_, Optional);
}

void EquipmentPanel::OnCreated() {
  for (const auto& item : equipment_) {
    item->Button().SetTints(false);  // other players' items can be tapped too
    item->Button().onClick.Add([this, slot = item->slot] { GoToInventory(slot); });
    item->Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add([this, item] {
      // Read at the time of the press, so the dialog gets the piece now in the slot. An empty slot
      // does nothing.
      const auto piece = item->GetEquipment();
      if (!piece || isForShow_ || !IsOwn(*currentCharacter_)) return;
      ScreenDirector::Director().PushDialogWithKey("EquipmentUpgradeDialog",
                                                   [piece](EquipmentUpgradeDialog& dialog) { dialog.SetItem(piece); });
    });
  }
  if (inventoryButton_) inventoryButton_->onClick.Add([this] { GoToInventory(QxEquipment_SlotType::none); });
  if (autoEquipButton_) autoEquipButton_->onClick.Add([this] { ShowAutoEquip(currentCharacter_); });
  // Both buttons open the same dialog. setCharacter shows at most one of them.
  for (const auto& button : {autoUpgradeButton_, undeadAutoUpgradeButton_})
    if (button) button->onClick.Add([this] { ShowAutoUpgradeEquipment(currentCharacter_); });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) {
    // A hidden panel skips the event and keeps its old content until setCharacter runs again.
    if (Object().ActiveInTree()) setCharacter(currentCharacter_);
  });
}

bool EquipmentPanel::CanDisplayHero(const Character& hero) const {
  const HeroData& kind = hero.EntityData();
  return !kind.isSkillHero && !kind.isEvoHero && !kind.isXpHero && !kind.isRankHero;
}

void EquipmentPanel::setCharacter(std::shared_ptr<Character> hero) {
  // A null hero still reaches the base class, but the slots, buttons and texts here stay as they
  // were.
  PanelBase::setCharacter(hero);
  if (!hero) return;
  const bool canChange = !isForShow_ && CanOpenScreenFor(*hero, "Equipment");
  for (const auto& item : equipment_) {
    item->setEquipment(hero, hero->getEquipmentInSlot(item->slot));
    item->Button().SetInteractable(canChange);
  }
  SafeSetActive(inventoryButton_, canChange);
  SafeSetActive(autoEquipButton_, canChange);
  // If the hero can be changed, exactly one of the two upgrade buttons shows; if not, neither
  // does.
  const bool canUpgrade = canChange && CanAffordAnUpgrade(*hero);
  SafeSetActive(autoUpgradeButton_, canUpgrade);
  SafeSetActive(undeadAutoUpgradeButton_, canChange && !canUpgrade);  // explains what is missing

  const std::string bonuses = BonusesOf(*hero);
  SafeSetActive(setText_, !bonuses.empty());
  NullSafeSetText(setText_, bonuses);
  // The result of each panel's setCharacter decides whether that panel is visible.
  for (const auto& abilities : {leaderAbilityPanel_, nonLeaderAbilityPanel_})
    if (abilities) SafeSetActive(abilities, abilities->setCharacter(hero, {}, true));
}

void EquipmentPanel::GoToInventory(QxEquipment_SlotType slot) const {
  const auto own = LocalPlayer().getHeroByID(currentCharacter_->uniqueID);  // the hero shown can be a copy
  ScreenDirector::Director().PushScreenWithKey(
      "Equipment", [own, slot](IEquipmentScreen& screen) { screen.InitializeEquipmentScreen(own, slot); });
}

}  // namespace corvane
