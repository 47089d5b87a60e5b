/*
 * Keeps the icons on screen in step with the rows of HudRows and shows the remaining time of
 * boosts. Events and a timer both lead to Refresh(), where ShowIcons() compares the wanted rows
 * and keys with icons_, reuses matches, builds the rest with Make() and destroys leftovers before
 * Sort() orders the columns. Boosts come last, because their place depends on the width of the
 * refreshed currencies. Building an icon needs no controller, so StyleSheetHud calls Make() too.
 */
#include "features/hud/MainHUDController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/ItemTexts.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "features/hud/HudIcon.h"
#include "features/quests/QuestManager.h"
#include "features/quests/events.h"
#include "features/store/StoreManager.h"
#include "foundation/TimeTools.h"
#include "gamedata/events.h"
#include "protocol/account.h"
#include "ui/StoryProgress.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/events.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/TextLocalizationController.h"

namespace corvane {
namespace {

// Seconds between two refreshes in Follow(), which also pick up changes that fire no event, such
// as a boost that runs out.
constexpr float refreshInterval = 2;

// Both `type` and `source` must match a perk for it to be listed, and the order here is the order
// of the lines in the banner.
constexpr struct {
  QxAccount_PerkType type;
  const char *source, *text;
} boosts[] = {
    {QxAccount_PerkType::MissionXPIncrease, "voucher perk MissionXPIncrease", "perk_ingame_MissionXPIncrease"},
    {QxAccount_PerkType::RankXPIncrease, "voucher perk RankXPIncrease", "perk_ingame_RankXPIncrease"},
    {QxAccount_PerkType::MissionGoldIncrease, "voucher perk MissionGoldIncrease", "perk_ingame_MissionGoldIncrease"},
    {QxAccount_PerkType::MissionRewardCurrencyModifier, "voucher perk MissionRewardCurrencyModifier",
     "perk_ingame_MissionRewardCurrencyModifier"},
};

/// Returns the keys of the icons that the row shows now.
std::vector<std::string> KeysOf(const HudRow& row) {
  std::vector<std::string> keys;
  Logger::Guard(
      [&] {
        if (!row.opens.empty() && !engine::Templates::Has(row.opens)) return;
        if (!row.unlockedBy.empty() && !StoryProgress::OpenedBy(row.unlockedBy)) return;
        if (row.isShown && !row.isShown()) return;
        // A row without `keys` gets one empty key and so one icon, while a key function that
        // returns an empty list gives none, just like the early returns above.
        keys = row.keys ? row.keys() : std::vector<std::string>(1);
      },
      Logger::LocalAndRemote);
  return keys;
}

// A row without a sprite names its own template in `icon`; otherwise a shared template is filled
// in and `icon` becomes the object's name. The shop row builds a "HudButton" called "HudShop",
// while "HudJoinGuild" is built as it is.
engine::SceneObject& Build(const HudRow& row, engine::SceneObject& column) {
  if (row.sprite.empty()) return engine::Templates::Build(row.icon, &column);
  const bool isLarge = row.column == HudRow::Column::Bottom;
  engine::SceneObject& button = engine::Templates::Build(isLarge ? "HudButton" : "HudColumnButton", &column);
  button.SetName(row.icon);
  button.Find("icon")->Get<engine::Image>()->SetSprite(row.sprite);
  button.Find("caption")->GetOrAdd<TextLocalizationController>().textId = row.text;
  if (!row.badge.empty()) engine::Templates::Build(row.badge, &button).SetActive(true);
  return button;
}

// The type of the loaded object decides whether it is pushed as a dialog or as a screen, so
// callers need not know which one a key stands for.
void Open(const std::string& screenKey) {
  ScreenDirector::Director().LoadScreen(screenKey, [](ScreenController& screen) {
    if (auto* dialog = dynamic_cast<ScreenDialogController*>(&screen))
      ScreenDirector::Director().PushDialog(*dialog);
    else
      ScreenDirector::Director().PushScreen(screen);
  });
}

}  // namespace

void MainHUDController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("questIconHolder", questIconHolder_, Optional);
  bind("eventButtonsParent", eventButtonsParent_, Optional);
  bind("navigation", navigation_, Optional);
  bind("chat", chat_, Optional);
  bind("eventBanner", eventBanner_, Optional);
  bind("eventBannerText", eventBannerText_, Optional);
  bind("headerBanner", headerBanner_, Optional);
  bind("headerBannerText", headerBannerText_, Optional);
  bind("currencies", currencies_, Optional);
}

void MainHUDController::OnCreated() {
  RefreshOn<PlayerGuildInformationChanged, EventsUpdatedEvent, UpdateStoryProgressMessage, UpdatedStoryQuestEvent,
            NewlyActiveQuestEvent, StoreManager::Updated>();
  // Some icons depend on the current screen, which was not set yet when this component was created.
  RefreshOn<ScreenEntered>();
}

void MainHUDController::OnEnabled() { Run(Follow()); }

engine::Routine MainHUDController::Follow() {
  for (;;) {
    Refresh();
    co_await engine::RealSeconds(refreshInterval);
  }
}

void MainHUDController::Refresh() {
  // Evaluating a row can fire an event that calls this function again.
  if (isRefreshing_ || !ActiveAndEnabled() || !Session::Current().HasLocalPlayer()) return;
  isRefreshing_ = true;
  Logger::Guard([this] { ShowIcons(); });
  isRefreshing_ = false;
  const auto* quests = LocalPlayer().Find<QuestManager>();
  SafeSetActive(chat_, quests && quests->IntroTutorialsCompleted());
  // The currencies must be up to date before ShowBoosts(), since FitsInHeader() measures them.
  if (currencies_) currencies_->Refresh();
  ShowBoosts();
}

void MainHUDController::ShowIcons() {
  std::vector<Icon> shown;
  for (const HudRow& row : HudRows::All()) {
    if (!ColumnOf(row)) continue;
    for (const std::string& key : KeysOf(row)) {
      // The row's address and the key together identify an icon, so a row must keep its address
      // while icons point to it.
      const auto here = std::ranges::find_if(icons_, [&](const Icon& i) { return i.row == &row && i.key == key; });
      if (here == icons_.end()) {
        // Sort() may have hidden this column while it was empty.
        ColumnOf(row)->SetActive(true);
        shown.push_back(Make(row, key, *ColumnOf(row)));
        continue;
      }
      shown.push_back(std::move(*here));
      icons_.erase(here);
      if (shown.back().icon) shown.back().icon->Refresh();
    }
  }
  // After the swap `shown` holds the leftovers. With icons A and B before and B and C wanted now,
  // B was moved over, C was built and A is destroyed.
  std::swap(icons_, shown);
  for (const Icon& gone : shown)
    if (gone.object) gone.object->Destroy();
  Sort();
}

// Returns an entry even on failure, and ShowIcons() stores it too, so a broken template is not
// built and logged again at each refresh while its key stays wanted.
MainHUDController::Icon MainHUDController::Make(const HudRow& row, const std::string& key,
                                                engine::SceneObject& column) {
  Icon icon{&row, key, {}, {}};
  try {
    icon.object = &Build(row, column);
    icon.icon = icon.object->Get<HudIcon>();
    icon.object->SetActive(true);
    // `onTap` takes precedence over `opens`, which then serves KeysOf() as a condition alone.
    if (auto* button = icon.object->Get<engine::Button>(); button && row.onTap)
      button->onClick.Add(row.onTap);
    else if (button && !row.opens.empty())
      button->onClick.Add([opens = row.opens] { Open(opens); });
    if (icon.icon) icon.icon->Init(key);
  } catch (const std::exception& error) {
    Logger::Exception(error, "Failed to create event button", Logger::LocalAndRemote,
                      {{"eventID", key}, {"template", row.icon}});
    if (icon.object) icon.object->Destroy();
  }
  return icon;
}

const engine::Ref<engine::SceneObject>& MainHUDController::ColumnOf(const HudRow& row) const {
  switch (row.column) {
    case HudRow::Column::Left:
      return questIconHolder_;
    case HudRow::Column::Right:
      return eventButtonsParent_;
    case HudRow::Column::Bottom:
      return navigation_;
  }
  return questIconHolder_;
}

void MainHUDController::Sort() {
  std::vector<std::pair<std::pair<std::int32_t, HudIcon::Rank>, engine::SceneObject*>> order;
  for (const Icon& icon : icons_)
    if (icon.object)
      order.push_back({{icon.row->order, icon.icon ? icon.icon->GetRank() : HudIcon::Rank()}, icon.object.Get()});
  // Icons with equal order and rank keep the sequence of icons_, which follows the rows and their
  // keys, so they do not swap places between refreshes.
  std::ranges::stable_sort(
      order, {}, [](const auto& entry) -> const auto& { return entry.first; });
  for (const auto& column : {questIconHolder_, eventButtonsParent_, navigation_}) {
    if (!column) continue;
    std::vector<engine::SceneObject*> wanted;
    for (const auto& [rank, object] : order)
      if (object->Parent() == column.Get()) wanted.push_back(object);
    // Objects of the template itself come first.
    std::size_t index = column->Children().size() - wanted.size();
    // With 5 children of which 3 are icons, the icons go to indices 2, 3 and 4; those already in
    // place are left alone.
    for (engine::SceneObject* object : wanted) {
      if (object->SiblingIndex() != index) object->SetSiblingIndex(index);
      ++index;
    }
    const std::vector<engine::SceneObject*> icons = column->Children();
    // Children of the template itself count too, so a column without icons stays visible if one of
    // those is active.
    column->SetActive(std::ranges::any_of(icons, &engine::SceneObject::ActiveSelf));
  }
}

void MainHUDController::ShowBoosts() {
  const PerkManager& perks = LocalPlayer().perkManager;
  std::string lines;
  for (const auto& boost : boosts) {
    const QxAccount_PerkMod* mod = perks.GetPerkModByTypeAndSource(boost.type, boost.source);
    if (!mod || PerkManager::perkModIsExpired(*mod) || !PerkManager::perkModHasBegun(*mod)) continue;
    const auto seconds = static_cast<double>(PerkManager::GetPerkModExpirationInSeconds(*mod));
    if (!lines.empty()) lines += '\n';
    lines += Localized(boost.text, {TimeTools::GetPrettyStringForSeconds(seconds)});
  }
  // Both texts are set first, so that FitsInHeader() measures the header banner with its new
  // lines.
  for (const auto& text : {eventBannerText_, headerBannerText_}) NullSafeSetText(text, lines);
  const bool isInHeader = !lines.empty() && FitsInHeader();
  SafeSetActive(headerBanner_, isInHeader);
  SafeSetActive(eventBanner_, !lines.empty() && !isInHeader);
}

bool MainHUDController::FitsInHeader() const {
  const auto* bar = currencies_ ? currencies_->Object().Get<engine::ScrollView>() : nullptr;
  if (!headerBanner_ || !bar || !bar->Content()) return false;
  const engine::Rect header = engine::Layout::CanvasRect(*headerBanner_->Parent());
  // The room runs from the left edge of the currencies to the right edge of the header. With these
  // at 600 and 1000 it is 400: content 250 wide and a banner of 150 just fit, a banner of 151 does
  // not.
  const float room = header.Right() - engine::Layout::CanvasRect(currencies_->Object()).x;
  const engine::Vec2 banner = engine::Layout::PreferredSize(*headerBanner_);
  return engine::Layout::PreferredSize(*bar->Content()).x + banner.x <= room && banner.y <= header.height;
}

}  // namespace corvane
