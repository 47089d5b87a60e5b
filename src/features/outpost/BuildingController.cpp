/*
 * Draws the buildings of the outpost and decides what a tap on them does. The game data names a
 * building's screen or dialog, except for a small table of buildings that are opened by other
 * means. Display and tap both ask whether the building leads somewhere, so that the button's state
 * matches what a tap can do. A tap then passes the check for locked or unbuilt buildings, which
 * can also be called with just a key. A second component reads the level cached by the last
 * refresh to show or hide a badge.
 */
#include "features/outpost/BuildingController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Building.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/heroes/BarracksManager.h"
#include "features/outpost/BuildingUpgradeDialogController.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "protocol/equipment.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Buildings that do not open a screen of their own.
constexpr struct {
  std::string_view buildingKey;
  bool (*isThere)();
  void (*open)();
} others[] = {
    {"barracks", [] { return engine::Templates::Has("Barracks"); },
     [] { Services::Get<BarracksManager>().ShowBarracks(); }},
    {"store", [] { return LeadsOn("store"); }, [] { PerformAction("store"); }},
};

// Returns the end of the table if the building has no entry there, so callers compare with
// `std::end(others)`.
auto FindOther(std::string_view buildingKey) {
  return std::ranges::find(others, buildingKey, &std::remove_cvref_t<decltype(others[0])>::buildingKey);
}

bool LeadsSomewhere(std::string_view buildingKey) {
  if (const auto other = FindOther(buildingKey); other != std::end(others)) return other->isThere();
  const Row row = GameData::Current().buildingsData[buildingKey];
  // The first column with a text decides. If a screen is named but its template is missing, the
  // result is false even if there is a dialog too. `Open` prefers the screen in the same way.
  for (const char* column : {"screen", "dialog"})
    if (const std::string key = row.GetOr(column, ""); !key.empty()) return engine::Templates::Has(key);
  return false;
}

void Open(std::string_view buildingKey, BuildingController::OnBuildingOpened callback) {
  // The table's functions take no callback, so it is dropped here.
  if (const auto other = FindOther(buildingKey); other != std::end(others)) return other->open();
  const Row row = GameData::Current().buildingsData[buildingKey];
  if (const std::string screen = row.GetOr("screen", ""); !screen.empty())
    ScreenDirector::Director().PushScreenWithKey(screen, [callback](ScreenController& opened) {
      if (callback) callback(opened);
    });
  else if (const std::string dialog = row.GetOr("dialog", ""); !dialog.empty())
    ScreenDirector::Director().PushDialogWithKey(dialog);
}

/// Selects the first hero.
void ShowFirstHero(ScreenController& screen) {
  if (auto* equipment = dynamic_cast<IEquipmentScreen*>(&screen))
    equipment->InitializeEquipmentScreen(nullptr, QxEquipment_SlotType::none);
}

}  // namespace

void BuildingController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind.Value("buildingKey", buildingKey_, "");
  bind("nameText", nameText_, Optional);
  bind("levelImage", levelImage_, Optional);
  bind("lockIcon", lockIcon_, Optional);
  bind("buildTooltip", buildTooltip_, Optional);
  bind("button", button_, Optional);
}

void BuildingController::OnCreated() {
  // The equipment screen has to be given a hero after it opens, so its building passes a callback.
  // Other buildings pass an empty one.
  if (button_)
    button_->onClick.Add([this] { DoClick(buildingKey_ == "equipment" ? ShowFirstHero : OnBuildingOpened()); });
  Listen<BuildingChangeMessage>([this](const BuildingChangeMessage& message) {
    if (message.building->GetBuildingKey() == buildingKey_) RefreshDisplay();
  });
  Listen<ClientAccountData::Updated>([this](const auto&) { RefreshDisplay(); });  // a new level unlocks buildings
  Listen<LocaleChanged>([this](const auto&) { RefreshDisplay(); });
}

void BuildingController::RefreshDisplay() {
  // Can run before a key is bound or a player is logged in, since it is also called when the
  // component is enabled.
  if (buildingKey_.empty() || !Session::Current().HasLocalPlayer()) return;
  const auto building = LocalPlayer().GetBuildingByBuildingKey(buildingKey_);
  if (!building) return Logger::Error("invalid building key", Logger::LocalAndRemote, {{"buildingKey", buildingKey_}});
  level_ = building->GetLevel();
  ShowLevel(*building);
  const bool isOpen = LeadsSomewhere(buildingKey_);
  const bool isLocked = building->IsLocked();
  // At most one of the two signs is visible. An unlocked building at level 0 shows the tooltip, a
  // locked one the lock, and an unlocked one at level 2 neither. Decoration shows none.
  SafeSetActive(lockIcon_, isOpen && isLocked);
  SafeSetActive(buildTooltip_, isOpen && !isLocked && level_ == 0);
  // Stays enabled for a locked building, so that a tap can explain what is missing.
  if (button_) button_->SetInteractable(isOpen);
}

void BuildingController::ShowLevel(const Building& building) {
  const GameData& data = GameData::Current();
  NullSafeSetTextFromLoc(nameText_, data.buildingsData[buildingKey_].GetOr("displayNameID", ""));
  // The row's key joins building and level: "barracks" at level 2 becomes "barracks_2".
  const Row level = data.buildingLevelsData.Find(buildingKey_ + '_' + std::to_string(building.GetLevel()));
  if (!level) return;  // reported by `IsLocked`
  const std::string image = level.GetOr("image", "");
  SafeSetActive(levelImage_, !image.empty());
  if (levelImage_ && !image.empty()) levelImage_->SetSprite("outpost-dynamic/" + image);
  // The old level's object is hidden before the member is overwritten. Otherwise it would stay
  // visible beside the new one.
  SafeSetActive(levelObject_, false);
  levelObject_ = Object().Find(level.GetOr("object", ""));
  SafeSetActive(levelObject_, true);
}

void BuildingController::DoClick(OnBuildingOpened callback) {
  if (!LocalPlayer().GetBuildingByBuildingKey(buildingKey_) || !LeadsSomewhere(buildingKey_)) return;
  // The check also opens the dialog that explains or offers the building, so nothing more is
  // opened after it returns true.
  if (!HasToBeBuilt(buildingKey_)) Open(buildingKey_, std::move(callback));
}

bool BuildingController::HasToBeBuilt(const std::string& buildingKey) {
  const auto building = LocalPlayer().GetBuildingByBuildingKey(buildingKey);
  // An unknown key returns false as well. `NavigateToSubscene` relies on this for IDs that are not
  // buildings.
  if (!building || (!building->IsLocked() && building->GetLevel() > 0)) return false;
  if (building->IsLocked()) {
    // The texts come from the row of the level that the building would get next, not of its
    // present level.
    const Row next = GameData::Current().buildingLevelsData[building->GetUpgradeLevelKey()];
    TellPlayer(next.GetOr("lockedTitleID", ""), next.GetOr("lockedMessageID", ""));
  } else {
    ScreenDirector::Director().PushDialogWithKey(
        "UpgradeBuilding", [buildingKey](BuildingUpgradeDialogController& dialog) { dialog.SetData(buildingKey); });
  }
  return true;
}

void BuildingVisibilityControl::Bind(engine::Binding& bind) {
  bind("building", building_);
  bind.Value("minVisibleLevel", minVisibleLevel_, 0);
  bind.Value("maxVisibleLevel", maxVisibleLevel_, -1);
}

bool BuildingVisibilityControl::IsVisible() const {
  const std::int32_t level = building_->GetBuildingLevel();
  // With 1 and -1, the badge shows from level 1 on. With 0 and 0, it shows only at level 0, before
  // the building is built.
  return level >= minVisibleLevel_ && (maxVisibleLevel_ < 0 || level <= maxVisibleLevel_);
}

}  // namespace corvane
