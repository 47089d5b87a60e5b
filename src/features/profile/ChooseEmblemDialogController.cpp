#include "features/profile/ChooseEmblemDialogController.h"

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "foundation/NumberText.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;
using engine::Preferences;

namespace {

constexpr const char* refreshedKey = "HasRefreshedEmblems";
constexpr std::string_view heroPrefix = "hero|";

void ShowEmblem(const engine::Ref<engine::Image>& image, const std::string& emblemID, bool isGuildEmblem) {
  SafeSetSpriteAsync(image, isGuildEmblem ? "guild-icons" : "atlas-avatars", emblemIDToPath(emblemID, isGuildEmblem),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
}

/// Having one form of the hero is enough for the avatars of both.
bool IsCollected(std::string_view emblemID) {
  if (!emblemID.starts_with(heroPrefix)) return true;
  const std::string hero(emblemID.substr(heroPrefix.size()));
  return LocalPlayer().Get<HeroCollection>().isHeroInCollection(hero) ||
         LocalPlayer().Get<HeroCollection>().isHeroInCollection(hero + "_a");
}

void TellHowToGet(std::string_view emblemID) {
  const auto hero = Character::FromHeroKey(emblemID.substr(heroPrefix.size()));
  const char* how = hero->IsAscended ? "chooseEmblemDialog_locked_ascended" : "chooseEmblemDialog_locked";
  TellPlayer("Locked", Localized(how, {hero->LocalizedName()}));
}

bool HasPortrait(const HeroData& hero) {
  return hero.isCollectible && !hero.isEvoHero && !hero.isRankHero && !hero.isSkillHero && !hero.isXpHero &&
         !hero.isRankXpHero;
}

}  // namespace

void ChooseEmblemContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("emblemImage", emblemImage_);
  bind("greyedOutEmblemImage", greyedOutEmblemImage_, Need::Optional);
  bind("selectedFrame", selectedFrame_, Need::Optional);
  bind("checkmark", checkmark_, Need::Optional);
  bind("lockImage", lockImage_, Need::Optional);
}

void ChooseEmblemContentCell::SetEmblemID(const std::string& emblemID, bool guildEmblem, bool showGreyedOut) {
  SafeSetActive(emblemImage_, !showGreyedOut);
  SafeSetActive(greyedOutEmblemImage_, showGreyedOut);
  SafeSetActive(lockImage_, showGreyedOut);
  ShowEmblem(showGreyedOut ? greyedOutEmblemImage_ : emblemImage_, emblemID, guildEmblem);
}

void ChooseEmblemContentCell::SetSelected(bool selected) {
  SafeSetActive(selectedFrame_, selected);
  SafeSetActive(checkmark_, selected);
}

void ChooseEmblemDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("TitleText", TitleText_);
  bind("emblemImage", emblemImage_);
  bind("tabGroup", tabGroup_);
  ExpectTabs(tabGroup_, {"1", "2", "3", "4", "5"});
  bind.List("scrollView", scrollView_).Cells<ChooseEmblemContentCell>(this);
  bind("BaseAscendedToggleButton", BaseAscendedToggleButton_);
  bind("BaseAscendedToggleButtonText", BaseAscendedToggleButtonText_, Need::Optional);
  bind("NoItemsText", NoItemsText_, Need::Optional);
}

void ChooseEmblemDialogController::OnCreated() {
  BaseAscendedToggleButton_->onClick.Add([this] { OnAscendedBaseButtonPressed(); });
  tabGroup_->onSelected.Add([this](const TabButton& tab) { changeStarTabChanged(tab); });
}

void ChooseEmblemDialogController::setFilter(DisplayType kind) {
  emblemDisplayType_ = kind;
  const bool ascended = kind == DisplayType::PlayerAscendedAvatars;
  NullSafeSetTextFromLocOverride(
      TitleText_, ShowsGuilds() ? "chooseEmblemDialog_panel_title" : "chooseEmblemDialog_avatar_panel_title");
  SafeSetActive(BaseAscendedToggleButton_, !ShowsGuilds());
  SafeSetActive(tabGroup_, !ShowsGuilds());
  NullSafeSetTextFromLoc(BaseAscendedToggleButtonText_, ascended ? "chooseEmblemDialog_show_base_avatar_button"
                                                                 : "chooseEmblemDialog_show_ascended_avatar_button");
  if (ShowsGuilds()) return MakeGuildEmblems();
  LocalPlayer().Get<HeroCollection>().SyncHeroCollectionInfo(Bound(this, [this](bool success) {
    if (!success || ShowsGuilds()) return;
    MakePlayerEmblems();
    if (!Preferences::Has(refreshedKey)) RefreshEmblems();
  }));
}

void ChooseEmblemDialogController::MakeGuildEmblems() {
  guildEmblemIDs_.clear();
  for (const Row row : GameData::Current().emblemsData)
    if (row.GetOr("type", "guild") == "guild") guildEmblemIDs_.push_back(row.GetOr("emblemID", ""));
  RecreateCells();
}

void ChooseEmblemDialogController::MakePlayerEmblems() {
  const GameData& data = GameData::Current();
  starRatedEmblemIDs_.clear();
  for (const Row row : data.emblemsData) {
    const std::string id = row.GetOr("emblemID", "");
    if (row.GetOr("type", "") == "player" && row.GetOr("default", false) && !id.empty())
      starRatedEmblemIDs_[1].push_back(id);
  }
  for (const auto& [key, hero] : data.heroData) {
    const std::string& name = emblemDisplayType_ == DisplayType::PlayerAscendedAvatars ? hero.ascendedXmlName : key;
    if (HasPortrait(hero) && !name.empty())
      starRatedEmblemIDs_[hero.natStars].push_back(std::string(heroPrefix) + name);
  }
  RecreateCells();
}

void ChooseEmblemDialogController::RefreshEmblems() {
  LocalPlayer().Get<HeroCollection>().SearchForNewHeroCollectionHeroes(
      Bound(this, [this](bool success, std::int32_t newHeroes) {
        if (!success) return;
        Preferences::SetInt(refreshedKey, 1);
        if (newHeroes < 1) return;
        TellPlayer("emblemDialogRefresh_newHeroesTitle", Localized("emblemDialogRefresh_newHeroesDesc", {newHeroes}));
        setFilter(DisplayType::PlayerBaseAvatars);
      }));
}

void ChooseEmblemDialogController::OnAscendedBaseButtonPressed() {
  setFilter(emblemDisplayType_ == DisplayType::PlayerAscendedAvatars ? DisplayType::PlayerBaseAvatars
                                                                     : DisplayType::PlayerAscendedAvatars);
}

void ChooseEmblemDialogController::changeStarTabChanged(const TabButton& tab) {
  selectedStarTab_ = ParseInteger<std::int32_t>(tab.tabData).value_or(1);
  if (starRatedEmblemIDs_.empty()) return;  // not loaded yet
  RecreateCells();
  scrollView_->ScrollToIndex(0);
}

void ChooseEmblemDialogController::RecreateCells() {
  scrollView_->RecreateAllCells();
  const bool ofCommonHeroes = selectedStarTab_ == 1 && emblemDisplayType_ == DisplayType::PlayerAscendedAvatars;
  SafeSetActive(NoItemsText_, Shown().empty());
  NullSafeSetTextFromLoc(NoItemsText_, ofCommonHeroes ? "choose_avatar_no_items_1_star" : "choose_avatar_no_items");
}

void ChooseEmblemDialogController::setPreviewImage(const std::string& emblemID) {
  chosenEmblemID_ = emblemID;
  ShowEmblem(emblemImage_, emblemID, ShowsGuilds());
}

// --- list ---

const std::vector<std::string>& ChooseEmblemDialogController::Shown() const {
  static const std::vector<std::string> none;
  if (ShowsGuilds()) return guildEmblemIDs_;
  const auto found = starRatedEmblemIDs_.find(selectedStarTab_);
  return found == starRatedEmblemIDs_.end() ? none : found->second;
}

int ChooseEmblemDialogController::NumberOfCellsInTable() { return static_cast<int>(Shown().size()); }

void ChooseEmblemDialogController::ConfigureCellForIndex(ChooseEmblemContentCell& cell, int index) {
  const std::string& id = Shown().at(static_cast<std::size_t>(index));
  cell.SetEmblemID(id, ShowsGuilds(), !ShowsGuilds() && !IsCollected(id));
  cell.SetSelected(id == chosenEmblemID_);
}

void ChooseEmblemDialogController::CellSelected(ChooseEmblemContentCell&, int index) {
  const std::string id = Shown().at(static_cast<std::size_t>(index));
  if (!ShowsGuilds() && !IsCollected(id)) return TellHowToGet(id);
  setPreviewImage(id);
  scrollView_->ReconfigureAllCells();
}

}  // namespace corvane
