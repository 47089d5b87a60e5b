#include "features/profile/ProfileScreenDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "assets/AssetBundleManager.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/flow/MissionManager.h"
#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/festivals/EventActions.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/profile/AccountLevelUpDialogController.h"
#include "features/profile/BarracksExport.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/profile/DevNotesDialogController.h"
#include "features/profile/UserAccountsManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/DevNotesManager.h"
#include "gamedata/Lookups.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "session/GameLaunchData.h"
#include "ui/SoundManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Device;
using engine::Need;
using engine::Preferences;

namespace {

bool hasWarnedAboutUserID = false;  // warn only once per run

const GameLaunchData& Launch() { return Session::Current().LaunchData(); }
LocalizationService& Texts() { return Services::Get<LocalizationService>(); }

std::string LocaleBeside(const std::string& locale, std::size_t steps) {
  const auto& all = Texts().GetAvailableLocales();
  const auto found = std::ranges::find(all, locale, &LocaleInfo::locale);
  if (found == all.end()) return locale;
  return all[(static_cast<std::size_t>(found - all.begin()) + steps) % all.size()].locale;
}

/// Stores a setting on this device.
void Store(const char* key, bool on) { Preferences::SetInt(key, on ? 1 : 0); }

void ChangeLocale(const std::string& locale) {
  Texts().RequestSetLocale(locale);
  const std::string& current = Texts().GetCurrentLocale();
  Preferences::SetString("user_locale", current);
  Logger::Log("set locale: desired '" + locale + "'  valid '" + current + "'");
  Session::Current().ForceLogout("change_locale");
}

/// Updates the local data after the server has confirmed the new emblem.
void TakeEmblem(const std::string& emblemID) {
  LocalPlayer().AccountEmblemID = emblemID;
  GlobalDataCache::UpdateSummaryOf(LocalPlayer());
  EventManager::Fire(PlayerEmblemChanged());
}

/// Shows the emblem that the server knows.
void ReloadEmblem() {
  const auto take = [](bool success, const std::vector<const QxAccount_PlayerSummary*>& players) {
    if (success && !players.empty() && players.front()) TakeEmblem(std::string(players.front()->accountEmblemID));
  };
  GlobalDataCache::getPlayerData({LocalPlayer().KesplayerGukey().ToString()}, take, TapShieldType::None, true);
}

void AskForEmblem(const std::string& emblemID) {
  QxAccount_SetAccountImageRequest request;
  request.emblemID = emblemID;
  CommsManager::Instance().Request(std::move(request), {},
                                   [](ResponseResult result, QxAccount_SetAccountImageResponse* response) {
                                     if (result == ResponseResult::FAILURE) ReloadEmblem();  // it may have worked
                                     if (!response || !response->success) return TellFailure(result, response);
                                     if (Session::Current().HasLocalPlayer()) TakeEmblem(response->emblemID);
                                   });
}

}  // namespace

// --- bindings ---

void ProfileScreenDialogController::Bind(engine::Binding& bind) {
  using enum Need;
  ScreenDialogController::Bind(bind);
  bind("nameLabel", nameLabel_);
  bind("levelText", levelText_);
  bind("vipLevelText", vipLevelText_);
  bind("vipLevelButton", vipLevelButton_, Optional);
  bind("xpText", xpText_, Optional);
  bind("xpSlider", xpSlider_);
  bind("userIDText", userIDText_, Optional);
  bind("emblemImage", emblemImage_, Optional);
  bind("editAvatarButton", editAvatarButton_, Optional);
  bind("nameEditButton", nameEditButton_);
  bind("nameEditButtonText", nameEditButtonText_, Optional);
  bind("undeadNameEditButton", undeadNameEditButton_, Optional);
  bind("undeadNameEditButtonText", undeadNameEditButtonText_, Optional);
  bind("registerEmailButton", registerEmailButton_, Optional);
  bind("registerEmailButtonText", registerEmailButtonText_, Optional);
  bind("emailLabel", emailLabel_, Optional);
  bind("recoverAccountButton", recoverAccountButton_, Optional);

  bind("actionCamToggle", actionCamToggle_);
  bind("evolveDeselectToggle", evolveDeselectToggle_);
  bind("downloadingToggle", downloadingToggle_);
  bind("musicSlider", musicSlider_);
  bind("sfxSlider", sfxSlider_);
  bind("languageText", languageText_);
  bind("languageWarningText", languageWarningText_, Optional);
  bind("buildNumberText", buildNumberText_);

  bind("devNotesBadge", devNotesBadge_, Optional);
  bind("helpBadge", helpBadge_, Optional);
  bind("viewReplaysButton", viewReplaysButton_, Optional);
  BindPages(bind);
  BindActions(bind);
}

void ProfileScreenDialogController::BindPages(engine::Binding& bind) {
  constexpr std::pair<const char*, std::string GameLaunchData::*> pages[] = {
      {"supportButton", &GameLaunchData::SupportURL}, {"forumButton", &GameLaunchData::ForumURL},
      {"redditButton", &GameLaunchData::RedditURL},   {"facebookButton", &GameLaunchData::FacebookURL},
      {"twitterButton", &GameLaunchData::TwitterURL}, {"youtubeButton", &GameLaunchData::YoutubeURL},
      {"twitchButton", &GameLaunchData::TwitchURL},   {"rateGameButton", &GameLaunchData::androidAppId},
  };
  for (const auto& [name, address] : pages) bind(name, pages_.emplace_back(Page{{}, address}).button, Need::Optional);
}

void ProfileScreenDialogController::BindActions(engine::Binding& bind) {
  using enum Need;
  bind.Action(
      "OnToggleUserID", [this] { OnToggleUserID(); }, Optional);
  bind.Action("OnNextLanguage", [this] { OnLanguageChanged(true); });
  bind.Action(
      "OnPreviousLanguage", [this] { OnLanguageChanged(false); }, Optional);
  bind.Action(
      "OnDevNotesClicked", [this] { OnDevNotesClicked(); }, Optional);
  bind.Action("OnExportBarracksSelected", DumpBarracksJSONToEmail, Optional);
  bind.Action(
      "OnDebugSelected", [] { Director().PushScreenWithKey("Debug"); }, Optional);
  bind.Action(
      "OnSwitchAccountSelected", [] { Session::Current().ForceLogout("switch account"); }, Optional);
  bind.Action(
      "OnClearDataSelected",
      [] {
        AssetBundleManager::userRequestedToClearCache = true;
        Session::Current().ForceLogout("clear data");
      },
      Optional);
}

void ProfileScreenDialogController::OnCreated() {
  if (vipLevelButton_) vipLevelButton_->onClick.Add([] { Director().PushDialogWithKey("VIPDialog"); });
  Listen<ClientAccountData::Updated>([this](const auto&) { Refresh(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { RefreshRenameButtons(); });
  Listen<StoreManager::Updated>([this](const auto&) { RefreshRenameButtons(); });
  Listen<PlayerEmblemChanged>([this](const auto&) { Refresh(); });

  const auto onClick = [](const engine::Ref<engine::Button>& button, auto action) {
    if (button) button->onClick.Add(action);
  };
  onClick(editAvatarButton_, [this] { OnEditAvatarSelected(); });
  onClick(nameEditButton_, OnEditPlayerNameSelected);
  onClick(undeadNameEditButton_, OnUndeadPlayernameEditButtonClicked);
  onClick(registerEmailButton_, OnRegisterEmailSelected);
  onClick(recoverAccountButton_, UserAccountsManager::ShowRecoverAccount);
  onClick(viewReplaysButton_, [] { Director().PushDialogWithKey("ReplayList"); });
  for (const Page& page : pages_)
    onClick(page.button, [address = page.address] { Device::OpenURL(Launch().*address); });

  actionCamToggle_->onChanged.Add([](bool on) { Store("actioncam_enabled", MissionManager::actionCamEnabled = on); });
  evolveDeselectToggle_->onChanged.Add([](bool on) {
    if (Session::Current().HasLocalPlayer()) LocalPlayer().AutoDeselectAfterEvolution = on;
    Store("autodeselectafterevolution", on);
  });
  downloadingToggle_->onChanged.Add(AssetBundleManager::SetShouldRequestFullDownload);
  musicSlider_->onChanged.Add([](float volume) {
    if (SoundManager::instance) SoundManager::instance->changeMusicVolume(volume, true);
  });
  sfxSlider_->onChanged.Add([](float volume) {
    if (SoundManager::instance) SoundManager::instance->changeSFXVolume(volume, true);
  });
}

void ProfileScreenDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  if (!Session::Current().HasLocalPlayer()) return;
  Refresh();
  ShowSettings();
  ShowUserID();
  ShowEmailState();
  for (const Page& page : pages_) SafeSetActive(page.button, !(Launch().*page.address).empty());
  SafeSetActive(viewReplaysButton_, engine::Templates::Has("ReplayList"));
}

// --- player ---

void ProfileScreenDialogController::Refresh() {
  if (!Session::Current().HasLocalPlayer()) return;
  const ClientAccountData& player = LocalPlayer();
  NullSafeSetText(nameLabel_, AsTyped(player.AccountName()));
  NullSafeSetTextFromLoc(levelText_, "account_level_prefix", {player.AccountLevel()});
  NullSafeSetTextFromLoc(vipLevelText_, "vip_level_prefix", {player.AccountVIPLevel()});
  NullSafeSetTextFromLoc(buildNumberText_, "settings_buildnumber", {Device::Current().buildNumber});
  SafeSetSpriteAsync(emblemImage_, "atlas-avatars", emblemIDToPath(player.AccountEmblemID, false),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  const auto* notes = Services::Find<DevNotesManager>();
  for (const auto& badge : {devNotesBadge_, helpBadge_})
    SafeSetActive(badge, notes && !notes->HasViewedCurrentVersion());
  RefreshXP();
  RefreshRenameButtons();
}

void ProfileScreenDialogController::RefreshXP() {
  const std::int32_t remaining = LocalPlayer().RemainingXPToNextLevel();
  xpSlider_->SetValue(remaining < 1 ? 1 : LocalPlayer().PercentTowardsNextAccountLevel());
  if (remaining < 1)
    NullSafeSetTextFromLoc(xpText_, "reward_character_xp_max");
  else
    NullSafeSetTextFromLoc(xpText_, "level_up_xp_until", {remaining});
}

void ProfileScreenDialogController::RefreshRenameButtons() {
  if (!Session::Current().HasLocalPlayer()) return;
  const bool canAfford = LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(UserAccountsManager::GetRenameOfferID());
  SafeSetActive(nameEditButton_, canAfford || !undeadNameEditButton_);
  SafeSetActive(undeadNameEditButton_, !canAfford);
  std::string text = UserAccountsManager::GetPlayerNameEditText("account_user_id_rename_button",
                                                                "account_user_id_rename_button_with_price");
  if (text.empty()) text = Texts().GetLocalizedString("profileEdit_button");
  NullSafeSetText(nameEditButtonText_, text);
  NullSafeSetText(undeadNameEditButtonText_, text);
}

void ProfileScreenDialogController::OnEditPlayerNameSelected() { UserAccountsManager::ShowEditPlayerName(); }
void ProfileScreenDialogController::OnRegisterEmailSelected() { UserAccountsManager::ShowRegisterEmail(); }

void ProfileScreenDialogController::OnUndeadPlayernameEditButtonClicked() {
  const std::string offerID = UserAccountsManager::GetRenameOfferID();
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID);
  if (offer && !offer->price.currencyPairs.empty() &&
      !LocalPlayer().currency.CanAffordCurrencyPair(offer->price.currencyPairs[0]))
    PresentStoreContextualDialogForCurrencyID(offer->price.currencyPairs[0].currencyKey);
  else
    Logger::Error("invalid account rename state", Logger::LocalAndRemote);
}

void ProfileScreenDialogController::OnEditAvatarSelected() {
  Director().PushDialogWithKey("ChooseEmblemDialog", [](ChooseEmblemDialogController& dialog) {
    dialog.setFilter(ChooseEmblemDialogController::DisplayType::PlayerBaseAvatars);
    dialog.setDefault(LocalPlayer().AccountEmblemID);
    dialog.onDialogConfirmed.Add([&dialog] { AskForEmblem(dialog.GetChosenEmblemID()); });
  });
}

void ProfileScreenDialogController::OnToggleUserID() {
  if (!std::exchange(hasWarnedAboutUserID, true))
    return BasicDialogPresenter::PresentDefaultBasicDialog({.title = "account_user_id_warning_title",
                                                            .message = "account_user_id_warning_desc",
                                                            .confirmButtonTitle = "account_user_id_warning_confirm"});
  isShowingUserID_ = !isShowingUserID_;
  ShowUserID();
}

void ProfileScreenDialogController::ShowUserID() {
  NullSafeSetTextFromLoc(userIDText_, "account_user_id_prefix",
                         {isShowingUserID_ ? LocalPlayer().KesplayerGukey().ToString() : "******"});
}

void ProfileScreenDialogController::ShowEmailState() {
  const GameLaunchData& launch = Launch();
  SafeSetActive(registerEmailButton_, launch.AccountRegistryEnabled);
  SafeSetActive(recoverAccountButton_, launch.AccountRegistryEnabled);
  SafeSetActive(emailLabel_, launch.AccountRegistryEnabled);
  const bool isRegistered = !launch.RegisteredEmail.empty();
  NullSafeSetTextFromLoc(registerEmailButtonText_,
                         isRegistered ? "profileChangeEmail_button" : "profileRegisterEmail_button");
  if (isRegistered)
    NullSafeSetText(emailLabel_, AsTyped(UserAccountsManager::MaskEmail(launch.RegisteredEmail)));
  else
    NullSafeSetTextFromLoc(emailLabel_, "profileRegisterEmail_label");
}

// --- settings ---

void ProfileScreenDialogController::ShowSettings() {
  if (SoundManager::instance) {
    musicSlider_->SetValue(SoundManager::instance->getMusicVolume(), false);
    sfxSlider_->SetValue(SoundManager::instance->getSFXVolume(), false);
  }
  actionCamToggle_->SetOn(MissionManager::actionCamEnabled, false);
  evolveDeselectToggle_->SetOn(LocalPlayer().AutoDeselectAfterEvolution, false);
  downloadingToggle_->SetOn(AssetBundleManager::ShouldRequestFullDownload(), false);
  changedLocale_ = Texts().GetCurrentLocale();
  if (const LocaleInfo* info = Texts().GetCurrentLocaleInfo()) NullSafeSetText(languageText_, info->displayName);
  SafeSetActive(languageWarningText_, false);
}

std::string ProfileScreenDialogController::GetNextLocaleForCurrentLocale(const std::string& currentLocale) {
  return LocaleBeside(currentLocale, 1);
}
std::string ProfileScreenDialogController::GetPreviousLocaleForCurrentLocale(const std::string& currentLocale) {
  return LocaleBeside(currentLocale, Texts().GetAvailableLocales().size() - 1);
}

void ProfileScreenDialogController::OnLanguageChanged(bool forward) {
  changedLocale_ =
      forward ? GetNextLocaleForCurrentLocale(changedLocale_) : GetPreviousLocaleForCurrentLocale(changedLocale_);
  if (const LocaleInfo* info = Texts().GetLocaleInfo(changedLocale_)) NullSafeSetText(languageText_, info->displayName);
  SafeSetActive(languageWarningText_, changedLocale_ != Texts().GetCurrentLocale());
}

void ProfileScreenDialogController::DialogDidCancel() {
  const std::string locale = changedLocale_;
  ScreenDialogController::DialogDidCancel();
  if (locale.empty() || locale == Texts().GetCurrentLocale()) return;
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "change_locale_confirmation_dialog_title",
                                                   .message = "change_locale_confirmation_dialog_message",
                                                   .onConfirmed = [locale] { ChangeLocale(locale); },
                                                   .showsCancelButton = true});
}

void ProfileScreenDialogController::OnDevNotesClicked() { Director().PushDialogWithKey("DevNotes"); }

}  // namespace corvane
