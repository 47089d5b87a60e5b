#include "features/guilds/GuildManageDialogController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/events.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/EnumNames.h"
#include "session/Dialogs.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::string_view renameOffer = QxGuild_DataConstants::GUILD_CHANGE_NAME_OFFER_ID;

PlayerGuild* OwnGuild() { return LocalPlayer().Get<AccountGuild>().guildData(); }
bool IsOwner() { return LocalPlayer().Get<AccountGuild>().guildGrade() == convertToString(QxGuild_Grade::owner); }

/// Shows the guild's changes on all screens, including rankings.
void OnChanged(const PlayerGuild& guild) {
  GlobalDataCache::addGuildSummary(guild);
  EventManager::Fire(PlayerGuildInformationChanged());
}

/// Returns null if guilds cannot be renamed now.
const QxCurrency_Pair* RenamePrice() {
  const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(renameOffer, true);
  return offer && !offer->price.currencyPairs.empty() ? &offer->price.currencyPairs[0] : nullptr;
}

std::string IconOf(const QxCurrency_Pair& price) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  return currency && !currency->IconString.empty() ? Localized(currency->IconString) : "";
}

/// Returns the text of the button that renames the guild.
std::string GetConfirmText() {
  const QxCurrency_Pair* price = RenamePrice();
  if (!price) Logger::Warning("Rename offer is null", Logger::LocalAndRemote);
  const std::string icon = price ? IconOf(*price) : "";
  if (icon.empty()) return "";
  return Localized(price->currencyAmount < 1 ? "guild_update_confirm_button" : "guild_update_confirm_button_with_cost",
                   {icon, price->currencyAmount});
}

void Tell(const std::string& title, const std::string& message,
          const std::string& button = "default_dialog_confirm_button_title") {
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = title, .message = message, .confirmButtonTitle = button});
}

void DisplayFailureDialogForFailReasonString(std::string_view reason) {
  const std::string general = "guild_update_failure";
  std::string message = "error_pleasetryagain";
  if (reason == QxGuild_ErrorConstants::NAME_UNAVAILABLE) message = general + "_name_unavailable_message";
  if (reason == QxGuild_ErrorConstants::MOTTO_UNAVAILABLE) message = general + "_motto_unavailable_message";
  if (reason == QxGuild_ErrorConstants::ANNOUNCEMENT_UNAVAILABLE)
    message = general + "_announcement_unavailable_message";
  Tell(general + "_message", message, "guild_create_failure_confirm_button");
}

}  // namespace

void GuildManageDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  BasicDialogController::Bind(bind);
  bind("UndeadConfirmButton", UndeadConfirmButton_);
  bind("guildNameInput", guildNameInput_);
  bind("guildNameText", guildNameText_, Optional);
  bind("guildMottoInput", guildMottoInput_);
  bind("guildAnnouncementInput", guildAnnouncementInput_);
  bind("guildNameInfoText", guildNameInfoText_, Optional);
  bind("emblemImage", emblemImage_);
  bind("changeEmblemButton", changeEmblemButton_);
  bind("AutoJoinToggle", AutoJoinToggle_);
  UndeadConfirmButtonText_ = GetTextLabel(UndeadConfirmButton_);
  const auto saveName = [this] {
    if (GuildActions::CheckName(guildNameInput_->GetText()))
      SaveText(guildNameInput_, &QxGuild_SetNameRequest::name, &QxGuild::name, "guild_set_name");
  };
  const auto saveMotto = [this] {
    SaveText(guildMottoInput_, &QxGuild_SetMottoRequest::motto, &QxGuild::motto, "guild_set_motto");
  };
  const auto saveAnnouncement = [this] {
    SaveText(guildAnnouncementInput_, &QxGuild_SetAnnouncementRequest::announcement, &QxGuild::announcement,
             "guild_set_announcement");
  };
  bind.Action("OnFinishedEditingGuildName", saveName, Optional);
  bind.Action("OnFinishedEditingGuildMotto", saveMotto, Optional);
  bind.Action("OnFinishedEditingGuildAnnouncement", saveAnnouncement, Optional);
}

void GuildManageDialogController::OnCreated() {
  BasicDialogController::OnCreated();
  CancelOnDialogDividerClick = false;
  guildNameInput_->SetLimit(30);
  guildMottoInput_->SetLimit(50);
  guildAnnouncementInput_->SetLimit(255);
  for (const auto& input : {guildNameInput_, guildMottoInput_, guildAnnouncementInput_})
    input->filter = [](const std::string&, std::size_t, char32_t letter) { return letter < 128 ? letter : 0; };
  guildNameInput_->onChanged.Add([this] { RefreshConfirmButtons(); });
  UndeadConfirmButton_->onClick.Add([this] { OnUndeadConfirmButtonClicked(); });
  changeEmblemButton_->onClick.Add([this] { ChooseEmblem(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { OnGuildInfoChanged(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { RefreshConfirmButtons(); });
}

void GuildManageDialogController::BeginScreen() {
  BasicDialogController::BeginScreen();
  SafeSetActive(guildNameText_, false);
  SafeSetActive(changeEmblemButton_, IsOwner());
  const QxCurrency_Pair* price = RenamePrice();
  SafeSetActive(guildNameInfoText_, price != nullptr);
  if (price)
    NullSafeSetTextFromLoc(
        guildNameInfoText_, "guild_update_name_info",
        {IconOf(*price), price->currencyAmount,
         AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(price->currencyKey, price->currencyAmount)});
  OnGuildInfoChanged();
  RefreshConfirmButtons();
}

void GuildManageDialogController::OnGuildInfoChanged() {
  const PlayerGuild* guild = OwnGuild();
  if (!guild) return;
  // The event is also fired for every contribution, so fields that the player has edited are kept.
  const auto refill = [&](const engine::Ref<engine::InputField>& input, std::string QxGuild::*text) {
    if (input->GetText() == shown_.*text) input->SetText(guild->*text);
  };
  refill(guildNameInput_, &QxGuild::name);
  refill(guildMottoInput_, &QxGuild::motto);
  refill(guildAnnouncementInput_, &QxGuild::announcement);
  if (shown_.guildID != guild->guildID || AutoJoinToggle_->IsOn() == shown_.open) AutoJoinToggle_->SetOn(guild->open);
  ShowGuildEmblem(emblemImage_, guild->emblemID);
  shown_ = *guild;
  RefreshConfirmButtons();
}

void GuildManageDialogController::RefreshConfirmButtons() {
  const PlayerGuild* guild = OwnGuild();
  const bool renames = guild && guildNameInput_->GetText() != guild->name;
  const QxCurrency_Pair* price = renames ? RenamePrice() : nullptr;
  const bool canAfford = !price || LocalPlayer().currency.CanAffordCurrencyPair(*price);
  SafeSetActive(ConfirmButton, canAfford);
  SafeSetActive(UndeadConfirmButton_, !canAfford);
  const std::string text = renames ? GetConfirmText() : Localized("guild_update_confirm_button");
  NullSafeSetText(ConfirmButtonText, text);
  NullSafeSetText(UndeadConfirmButtonText_, text);
}

void GuildManageDialogController::OnUndeadConfirmButtonClicked() {
  const QxCurrency_Pair* price = RenamePrice();
  if (!price) return;
  if (LocalPlayer().currency.CanAffordCurrencyPair(*price))
    Logger::Error("can afford offer in undead button handler", Logger::LocalAndRemote);
  else
    PresentStoreContextualDialogForCurrencyID(price->currencyKey);
}

void GuildManageDialogController::DialogDidConfirm() {
  const PlayerGuild* guild = OwnGuild();
  if (!guild || !GuildActions::CheckName(guildNameInput_->GetText())) return;
  if (guildNameInput_->GetText() == guild->name) return Save();
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "guild_update_confirm_title",
                                                   .message = "guild_update_confirm_message",
                                                   .onConfirmed = Bound(this, [this] { Save(); }),
                                                   .showsCancelButton = true,
                                                   .confirmButtonTitle = GetConfirmText()});
}

void GuildManageDialogController::Save() {
  // The request contains all settings. Load them first to keep those that another officer has just changed.
  ShieldHold waiting = Director().RequestWaitingShield();
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation(Bound(this, [this, waiting](bool success) mutable {
    waiting.reset();
    success ? RequestUpdate() : Dialogs::Current().PresentBasicConnectionErrorDialog("");
  }));
}

void GuildManageDialogController::RequestUpdate() {
  const PlayerGuild* guild = OwnGuild();
  if (!guild) return;
  QxGuild_UpdateGuildRequest request;
  if (IsOwner() && guildNameInput_->GetText() != guild->name) request.name = guildNameInput_->GetText();
  request.motto = guildMottoInput_->GetText();
  request.announcement = guildAnnouncementInput_->GetText();
  request.open = AutoJoinToggle_->IsOn();
  request.emblemID = guild->emblemID;
  request.guildXP = guild->xp;
  const auto take = [this, request](ResponseResult, QxGuild_UpdateGuildResponse* response) {
    if (!response) return Dialogs::Current().PresentBasicConnectionErrorDialog("");
    PlayerGuild* changed = OwnGuild();
    if (!changed) return;
    if (!response->success) {
      guildAnnouncementInput_->SetText(changed->announcement);
      return DisplayFailureDialogForFailReasonString(response->failReasonStr);
    }
    if (!request.name.empty()) changed->name = request.name;
    changed->motto = request.motto;
    changed->announcement = request.announcement;
    changed->open = request.open;
    OnChanged(*changed);
    EventManager::Fire(GuildNews(GuildNews::Kind::AnnouncementSaved, changed->announcement));
    CloseDialog();
    Tell("guild_update_success_title", "guild_update_success_message");
  };
  CommsManager::Instance().Request(QxGuild_UpdateGuildRequest(request), {}, Bound(this, take));
}

void GuildManageDialogController::ChooseEmblem() {
  Director().PushDialogWithKey("ChooseEmblemDialog", Bound(this, [this](ChooseEmblemDialogController& dialog) {
                                 dialog.setFilter(ChooseEmblemDialogController::DisplayType::GuildEmblems);
                                 if (const PlayerGuild* guild = OwnGuild()) dialog.setDefault(guild->emblemID);
                                 dialog.onDialogConfirmed.Add(Bound(this, [this, &dialog](ScreenDialogController&) {
                                   SaveEmblem(dialog.GetChosenEmblemID());
                                 }));
                               }));
}

void GuildManageDialogController::SaveEmblem(const std::string& emblemID) {
  QxGuild_SetEmblemRequest request;
  request.emblemID = emblemID;
  CommsManager::Instance().Request(std::move(request), {},
                                   [emblemID](ResponseResult result, QxGuild_SetEmblemResponse* response) {
                                     PlayerGuild* guild = OwnGuild();
                                     // The emblem may have been saved although the answer was lost.
                                     if (!response) LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
                                     if (!response || !response->success) return TellFailure(result, response);
                                     if (!guild) return;
                                     guild->emblemID = emblemID;
                                     OnChanged(*guild);
                                   });
}

template <class Request>
void GuildManageDialogController::SaveText(const engine::Ref<engine::InputField>& input, std::string Request::*sent,
                                           std::string QxGuild::*kept, const std::string& texts) {
  const PlayerGuild* guild = OwnGuild();
  if (!guild || input->GetText() == guild->*kept) return;
  Request request;
  const std::string text = request.*sent = input->GetText();
  const auto take = [input, text, kept, texts](ResponseResult, typename Request::Response* response) {
    PlayerGuild* changed = OwnGuild();
    if (!changed) return;
    const bool success = response && response->success;
    if (success) {
      changed->*kept = text;
      OnChanged(*changed);
      if (kept == &QxGuild::announcement) EventManager::Fire(GuildNews(GuildNews::Kind::AnnouncementSaved, text));
    } else {
      input->SetText(changed->*kept);
    }
    const std::string outcome = texts + (success ? "_success" : response ? "_failure" : "_failure_timeout");
    Tell(outcome + "_title", outcome + "_message");
  };
  CommsManager::Instance().Request(std::move(request), {}, Bound(this, take));
}

}  // namespace corvane
