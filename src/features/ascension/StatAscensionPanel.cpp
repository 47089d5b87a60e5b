#include "features/ascension/StatAscensionPanel.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/ascension/AscensionCompleteController.h"
#include "features/ascension/AscensionPanel.h"
#include "features/heroes/BarracksManager.h"
#include "features/heroes/HeroViewer.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/hero.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum engine::Need;

constexpr StatType statTypes[] = {StatType::Power, StatType::HP,  StatType::Armor,
                                  StatType::Amp,   StatType::Aim, StatType::Dodge};

bool HasGuild() { return LocalPlayer().Get<AccountGuild>().HasGuild(); }

}  // namespace

std::int32_t AvailableStatAscensions() {
  return static_cast<std::int32_t>(LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::MaxAscensionLevel));
}

// --- cells ---

void ScrollViewCellStatAscension::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("statNameText", statNameText_);
  bind("statDetailText", statDetailText_);
  bind("statBonusText", statBonusText_);
  bind("awakenInfoText", awakenInfoText_, Optional);
  bind("awakenNotifText", awakenNotifText_, Optional);
  bind("ascendButton", ascendButton_);
  bind("undeadAscendButton", undeadAscendButton_);
  bind("_selectedObject", selectedObject_);
  bind("_unselectedObject", unselectedObject_, Optional);
  bind("Badge", badge_, Optional);
  bind("materialSlots", materialSlots_);
}

void ScrollViewCellStatAscension::OnCreated() {
  ScrollViewContentCell::OnCreated();
  ascendButton_->onClick.Add([this] { OnAscendButtonClicked(); });
  undeadAscendButton_->onClick.Add([this] { OnUndeadAscendButtonClicked(); });
  // A sale can end with the day.
  Keep(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>(
      [this](const auto&) { Refresh(); }));
  Listen<PlayerGuildInformationChanged>([this](const auto&) { Refresh(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { Refresh(); });
  Listen<CharacterRosterChangeMessage>([this](const CharacterRosterChangeMessage& change) {
    if (change.hero && change.hero == currentCharacter_) Refresh();
  });
}

void ScrollViewCellStatAscension::SetData(std::shared_ptr<Character> hero, StatType stat,
                                          StatAscensionResponseCallback callback) {
  currentCharacter_ = std::move(hero);
  statType_ = stat;
  callback_ = std::move(callback);
  Refresh();
}

void ScrollViewCellStatAscension::NotifyContentCellSelected(bool selected) {
  isSelected_ = selected && !isSelected_;
  SafeSetActive(selectedObject_, isSelected_);
  SafeSetActive(unselectedObject_, !isSelected_);
}

std::vector<QxCurrency_Pair> ScrollViewCellStatAscension::NextPrice() const {
  const std::string& table = currentCharacter_->EntityData().ascensionCostTable;
  const std::int32_t next = currentCharacter_->getAscensionLevelForStat(statType_) + 1;
  if (GameData::Current().statAscensionCosts.Find(table).Size() <= static_cast<std::size_t>(next)) return {};
  return GetAscensionCost(table, next);
}

ScrollViewCellStatAscension::AscensionState ScrollViewCellStatAscension::StateFor(
    const std::vector<QxCurrency_Pair>& price) const {
  using enum AscensionState;
  if (!HasGuild()) return INVALID_NO_GUILD;
  if (price.empty() || currentCharacter_->getAscensionLevelForStat(statType_) >= AvailableStatAscensions())
    return INVALID_INSUFFICIENT_PERK_LEVEL;
  const bool canPay = std::ranges::all_of(
      price, [](const QxCurrency_Pair& pair) { return LocalPlayer().currency.CanAffordCurrencyPair(pair); });
  return canPay ? VALID : INVALID_INSUFFICIENT_MATERIALS;
}

void ScrollViewCellStatAscension::Refresh() {
  if (!currentCharacter_) return;
  const std::int32_t level = currentCharacter_->getAscensionLevelForStat(statType_);
  const std::int32_t available = AvailableStatAscensions(), most = Character::getMaxAscensionLevelForStat();
  const std::string name = Localized("statname_" + std::string(convertToString(statType_, statTypeMembers)));
  const float step = getStatAscensionMult(statType_);
  NullSafeSetTextFromLoc(statNameText_, "ascension_stat_name", {name, level, available, most});
  NullSafeSetTextFromLoc(statDetailText_, "ascension_stat_detail", {name, level, available, most});
  NullSafeSetTextFromLoc(statBonusText_, "ascension_stat_bonus", {level, static_cast<float>(level) * step});

  const auto price = NextPrice();
  ascensionState_ = StateFor(price);
  const bool canRise = ascensionState_ == AscensionState::VALID;
  const bool isHighest = price.empty() || level >= available;
  SafeSetActive(badge_, canRise);
  SafeSetActive(ascendButton_, canRise);
  SafeSetActive(undeadAscendButton_, !canRise);
  SafeSetActive(awakenNotifText_, !canRise && ascensionState_ != AscensionState::INVALID_INSUFFICIENT_MATERIALS);
  SafeSetActive(awakenInfoText_, !isHighest);
  NullSafeSetTextFromLoc(awakenInfoText_, "ascension_stat_info", {name, static_cast<float>(level + 1) * step});
  if (engine::Text* caption = GetTextLabel(undeadAscendButton_))
    NullSafeSetTextFromLocOverride(caption, isHighest ? "ascension_stat_max_level" : "ascension_stat_button");
  ShowMaterials(materialSlots_, isHighest ? std::vector<QxCurrency_Pair>() : price);
}

void ScrollViewCellStatAscension::OnAscendButtonClicked() {
  if (!currentCharacter_) return;
  QxHero_AscendStatRequest request;
  request.heroId = currentCharacter_->uniqueID;
  request.stat = convertToString(statType_, statTypeNames);
  ascendButton_->SetInteractable(false);
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this](ResponseResult result, QxHero_AscendStatResponse* response) {
                                     ascendButton_->SetInteractable(true);
                                     if (result == ResponseResult::FAILURE)
                                       return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
                                     if (!response) return;
                                     if (response->success)
                                       Refresh();
                                     else
                                       TellPlayer("ascension_error_message", response->failReasonStr);
                                     if (callback_) callback_(response->success);
                                   }));
}

void ScrollViewCellStatAscension::OnUndeadAscendButtonClicked() const {
  using enum AscensionState;
  if (!currentCharacter_ ||
      currentCharacter_->getAscensionLevelForStat(statType_) >= Character::getMaxAscensionLevelForStat())
    return;
  const std::string why = ascensionState_ == INVALID_INSUFFICIENT_MATERIALS ? "ascension_stat_insufficient_materials"
                          : ascensionState_ == INVALID_NO_GUILD             ? "ascension_stat_no_guild"
                                                                            : "ascension_stat_insufficient_perks";
  TellPlayer(why + "_title", why + "_message");
}

// --- panel ---

void StatAscensionPanel::Bind(engine::Binding& bind) {
  bind("heroNameText", heroNameText_, Optional);
  bind("awakenNotifText", awakenNotifText_, Optional);
  bind("contributeButton", contributeButton_, Optional);
  bind("joinGuildButton", joinGuildButton_, Optional);
  bind("upgradeButton", upgradeButton_, Optional);
  bind("heroViewer", heroViewer_, Optional);
  bind.List("scrollView", scrollView_).Cells<ScrollViewCellStatAscension>(this);
}

void StatAscensionPanel::OnCreated() {
  if (contributeButton_)
    contributeButton_->onClick.Add([] { ScreenDirector::Director().ReplaceCurrentScreenWithKey("GuildMain"); });
  if (joinGuildButton_)
    joinGuildButton_->onClick.Add([] { ScreenDirector::Director().PushDialogWithKey("GuildSearch"); });
  if (upgradeButton_) upgradeButton_->onClick.Add([this] { ShowAscendedHero(currentCharacter_); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { RefreshDisplay(); });
  RefreshDisplay();
}

void StatAscensionPanel::setCharacter(std::shared_ptr<Character> hero) {
  PanelBase::setCharacter(std::move(hero));
  scrollView_->RecreateAllCells();
  if (heroViewer_) heroViewer_->SetHero(currentCharacter_);
  RefreshDisplay();
}

void StatAscensionPanel::SetStatAscensionResponseCallback(
    ScrollViewCellStatAscension::StatAscensionResponseCallback callback) {
  statAscensionResponseCallback_ = std::move(callback);
  scrollView_->RecreateAllCells();
}

void StatAscensionPanel::RefreshDisplay() {
  const bool hasGuild = HasGuild();
  NullSafeSetTextFromLoc(awakenNotifText_,
                         hasGuild ? "stat_ascension_has_guild_notif" : "stat_ascension_no_guild_notif");
  SafeSetActive(contributeButton_, hasGuild && engine::Templates::Has("GuildMain"));
  SafeSetActive(joinGuildButton_, !hasGuild && engine::Templates::Has("GuildSearch"));
  SafeSetActive(heroNameText_, currentCharacter_ != nullptr);
  if (currentCharacter_) NullSafeSetText(heroNameText_, currentCharacter_->LocalizedName());
}

int StatAscensionPanel::NumberOfCellsInTable() { return currentCharacter_ ? std::ssize(statTypes) : 0; }

void StatAscensionPanel::ConfigureCellForIndex(ScrollViewCellStatAscension& cell, int index) {
  cell.SetData(currentCharacter_, statTypes[index], statAscensionResponseCallback_);
  cell.NotifyContentCellSelected(false);
}

void StatAscensionPanel::CellSelected(ScrollViewCellStatAscension& chosen, int index) {
  for (auto* cell : scrollView_->GetCells<ScrollViewCellStatAscension>())
    cell->NotifyContentCellSelected(cell == &chosen);
  scrollView_->ScrollToIndexIE(index, 8);  // the opened cell may extend below the edge
}

// --- tab ---

void AscensionBasePanel::Bind(engine::Binding& bind) {
  bind("ascensionPanel", ascensionPanel_);
  bind("statAscensionPanel", statAscensionPanel_);
}

void AscensionBasePanel::setCharacter(std::shared_ptr<Character> hero) {
  PanelBase::setCharacter(hero);
  if (!hero) return;
  const bool showsStats = hero->IsAscended && !IsMaterialHero(*hero);
  SafeSetActive(ascensionPanel_, !showsStats);
  SafeSetActive(statAscensionPanel_, showsStats);
  if (showsStats)
    statAscensionPanel_->setCharacter(std::move(hero));
  else
    ascensionPanel_->setCharacter(std::move(hero));
}

bool AscensionBasePanel::CanDisplayHero(const Character&) const {
  return Services::Get<BarracksManager>().ViewingLocalPlayer();
}

void AscensionBasePanel::ParentScreenDidHideDialog() { ascensionPanel_->ParentScreenDidHideDialog(); }

bool AscendPrefabPanelBase::CanDisplayHero(const Character&) const {
  return Services::Get<BarracksManager>().ViewingLocalPlayer();
}

}  // namespace corvane
