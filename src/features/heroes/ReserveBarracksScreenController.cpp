#include "features/heroes/ReserveBarracksScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/BusyHeroes.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* tabPreference = "ReserveBarracksTab";
constexpr const char* spiritTab = "otherHeroes";
constexpr int mostSelected = 30;

/// Heroes who are busy, in a team or lent to friends cannot be moved.
std::vector<QxGukey> BusyHeroes() {
  const ClientAccountData& player = LocalPlayer();
  std::vector<QxGukey> ids = player.getOccupiedItemIDs();
  for (const auto& team : player.getAllTeams())
    for (const auto& hero : team->getAllEntities()) ids.push_back(hero->uniqueID);
  const auto* friends = player.Find<FriendsManager>();
  if (friends && !friends->GetLocalRepresentativeHeroGukey().IsEmpty())
    ids.push_back(friends->GetLocalRepresentativeHeroGukey());
  return ids;
}

void ShowWhyItStays(const Character& hero) {
  if (ShowWhyAway(hero)) return;
  for (const auto& team : LocalPlayer().getAllTeams())
    for (const auto& member : team->getAllEntities())
      if (member->uniqueID == hero.uniqueID)
        return TellPlayer("char_busy_title",
                          Localized("char_busy_team", {hero.LocalizedName(), AsTyped(team->getName())}));
  ShowWhyBusy(hero);  // lent to friends
}

}  // namespace

void ReserveBarracksScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("heroTypeTabGroup", heroTypeTabGroup_);
  ExpectTabs(heroTypeTabGroup_, {"normalHeroes", spiritTab});
  bind("activeChooser", sides_[0].chooser);
  bind("deactivateButton", sides_[0].button);
  bind("inactiveChooser", sides_[1].chooser);
  bind("activateButton", sides_[1].button);
}

void ReserveBarracksScreenController::OnCreated() {
  heroTypeTabGroup_->onSelected.Add([this](TabButton&) { OnHeroTypeSelected(); });
  for (const Side& side : sides_) side.button->onClick.Add([this, &side] { OnMoveClicked(side); });
  sides_[0].chooser->SetSelectWhenBusyFunc([](const auto& hero) { ShowWhyItStays(*hero); });
  Listen<CharacterRosterChangeMessage>([this](const auto&) { UpdateCharacterChoosers(); });
  Listen<InventoryDataChangeMessage>([this](const auto&) { UpdateCharacterChoosers(); });
}

void ReserveBarracksScreenController::BeginScreen() {
  for (const Side& side : sides_) side.button->Object().SetActive(false);
  LocalPlayer().forceReserveBarracksLoaded(Bound(this, [this] { Start(); }));
}

void ReserveBarracksScreenController::Start() {
  isLoaded_ = true;
  heroTypeTabGroup_->setSelectedByData(engine::Preferences::GetInt(tabPreference) == 1 ? spiritTab : "normalHeroes");
}

void ReserveBarracksScreenController::ScreenDidAppear() {
  ScreenController::ScreenDidAppear();
  UpdateCharacterChoosers();
}

void ReserveBarracksScreenController::OnHeroTypeSelected() {
  for (const Side& side : sides_) {
    side.chooser->ClearSelectedCharacters();
    side.chooser->Init({.maxSelected = mostSelected,
                        .optionsContext = ScreenKey(),
                        .selectFunc = [this, &side](const auto&, bool) { ShowButton(side); },
                        .listFunc = [&side] { return side.heroes; }});
    ShowButton(side);
  }
  const TabButton* tab = heroTypeTabGroup_->CurrentlySelectedTabButton();
  selectedHeroType_ = tab && tab->tabData == spiritTab ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
  engine::Preferences::SetInt(tabPreference, IsSpirits());
  UpdateCharacterChoosers();
}

void ReserveBarracksScreenController::UpdateCharacterChoosers() {
  if (!isLoaded_) return;
  auto& barracks = Services::Get<BarracksManager>();
  barracks.LoadBarracks();
  sides_[0].heroes = barracks.GetHeroesInBarracks(selectedHeroType_);
  sides_[1].heroes = LocalPlayer().getAllInactiveHeroes();
  std::erase_if(sides_[1].heroes, [this](const auto& hero) { return GetBarracksType(*hero) != selectedHeroType_; });
  for (const Side& side : sides_) ShowSide(side);
}

void ReserveBarracksScreenController::ShowSide(const Side& side) {
  side.chooser->RecreateAllCells();
  if (side.isActive) side.chooser->SetBusyCharacters(BusyHeroes());
  std::vector<QxGukey> selected = side.chooser->SelectedCharacterIDs();
  std::erase_if(selected, [&side](const QxGukey& id) {
    return std::ranges::count(side.heroes, id, [](const auto& hero) { return hero->uniqueID; }) == 0;
  });
  side.chooser->SetSelectedCharacterIDs(std::move(selected));
  ShowButton(side);
  const std::int32_t limit = side.isActive ? BarracksManager::GetHeroLimit(selectedHeroType_)
                                           : BarracksManager::GetInactiveHeroLimit(selectedHeroType_);
  const auto count = static_cast<std::int32_t>(side.heroes.size());
  SafeSetActive(side.chooser->heroCountText, true);
  if (limit == InventoryData::UNLIMITED)
    NullSafeSetTextFromLoc(side.chooser->heroCountText, "barracks_hero_count_no_limit", {count});
  else
    NullSafeSetTextFromLoc(side.chooser->heroCountText,
                           side.isActive ? "reserve_barracks_hero_count" : "reserve_barracks_inactive_hero_count",
                           {count, limit});
}

void ReserveBarracksScreenController::ShowButton(const Side& side) {
  side.button->Object().SetActive(!side.chooser->SelectedCharacterIDs().empty());
}

void ReserveBarracksScreenController::OnMoveClicked(const Side& side) {
  const auto count = side.chooser->SelectedCharacterIDs().size();
  if (side.isActive && count >= side.heroes.size())
    return TellPlayer("abandoned_barracks_title", "abandoned_barracks_message");
  using enum QxItem_InventoryType;
  const QxItem_InventoryType room = side.isActive ? (IsSpirits() ? HeroShadowEtherealInactive : HeroRegularInactive)
                                                  : (IsSpirits() ? HeroShadowEthereal : HeroRegular);
  BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(room, static_cast<std::int32_t>(count),
                                                                         Bound(this, [this, &side] { Move(side); }));
}

/// The lists are updated when the server reports each hero.
void ReserveBarracksScreenController::Move(const Side& side) {
  QxHero_ActivateRequest request;
  request.activate = !side.isActive;
  request.isShadowEtherealHero = IsSpirits();
  request.heroIds = side.chooser->SelectedCharacterIDs();
  CommsManager::Instance().Request(
      std::move(request), {}, Bound(this, [this, &side](ResponseResult result, QxHero_ActivateResponse* response) {
        const std::string error = side.isActive ? "** deactivate heroes error: " : "** activate heroes error: ";
        if (!response) {
          Logger::Error(error + "timed out");
          return Dialogs::Current().PresentBasicConnectionErrorDialog("");
        }
        if (!response->success) {
          Logger::Error(error + response->failReasonStr, Logger::LocalAndRemote);
          return TellFailure(result, response);
        }
        side.chooser->ClearSelectedCharacters();
        ShowButton(side);
        if (side.isActive)
          LocalPlayer().Get<HeroCollection>().SyncHeroCollectionInfo(Bound(this, [this](bool success) {
            if (success) sides_[1].chooser->RecreateAllCells();
          }));
      }));
}

}  // namespace corvane
