#include "features/guilds/GuildCreateDialogController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::int32_t nameLimit = 30, mottoLimit = 50, announcementLimit = 255;  // characters

/// Returns null if guilds cannot be created now.
const QxCurrency_Pair* Price() {
  const auto* offer =
      LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(QxGuild_DataConstants::GUILD_CREATE_OFFER_ID, true);
  return offer && !offer->price.currencyPairs.empty() ? &offer->price.currencyPairs[0] : nullptr;
}

}  // namespace

void GuildCreateDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("guildNameInput", guildNameInput_);
  bind("guildMottoInput", guildMottoInput_);
  bind("guildAnnouncementInput", guildAnnouncementInput_);
  bind("emblemImage", emblemImage_);
  bind("changeEmblemButton", changeEmblemButton_);
  bind("createGuildButton", createGuildButton_);
  bind("createGuildButtonText", createGuildButtonText_, Optional);
  bind("undeadCreateGuildButton", undeadCreateGuildButton_);
  bind("undeadCreateGuildButtonText", undeadCreateGuildButtonText_, Optional);
}

void GuildCreateDialogController::OnCreated() {
  guildNameInput_->SetLimit(nameLimit);
  guildMottoInput_->SetLimit(mottoLimit);
  guildAnnouncementInput_->SetLimit(announcementLimit);
  createGuildButton_->onClick.Add([this] { Create(); });
  undeadCreateGuildButton_->onClick.Add([this] { OnUndeadCreateButtonClicked(); });
  changeEmblemButton_->onClick.Add([this] { ChooseEmblem(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {  // another guild may accept the player meanwhile
    if (LocalPlayer().Get<AccountGuild>().HasGuild()) Director().Close(*this);
  });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowPrice(); });
  Listen<StoreManager::Updated>([this](const auto&) { ShowPrice(); });
}

void GuildCreateDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ShowPrice();
  SetEmblemID("default");
}

void GuildCreateDialogController::ShowPrice() {
  const QxCurrency_Pair* price = Price();
  const bool canAfford =
      !price || LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(QxGuild_DataConstants::GUILD_CREATE_OFFER_ID);
  SafeSetActive(createGuildButton_, canAfford);
  SafeSetActive(undeadCreateGuildButton_, !canAfford);
  createGuildButton_->SetInteractable(price != nullptr);
  const CurrencyData* currency = price ? GameData::Current().currencyData.Find(price->currencyKey) : nullptr;
  if (!currency || currency->IconString.empty()) return;
  for (const auto& label : {createGuildButtonText_, undeadCreateGuildButtonText_})
    NullSafeSetTextFromLoc(label, "guild_create_button_with_price",
                           {Localized(currency->IconString), price->currencyAmount});
}

void GuildCreateDialogController::SetEmblemID(const std::string& emblemID) {
  emblemID_ = emblemID;
  ShowGuildEmblem(emblemImage_, emblemID);
}

void GuildCreateDialogController::ChooseEmblem() {
  Director().PushDialogWithKey("ChooseEmblemDialog", Bound(this, [this](ChooseEmblemDialogController& dialog) {
                                 dialog.setFilter(ChooseEmblemDialogController::DisplayType::GuildEmblems);
                                 dialog.setDefault(emblemID_);
                                 dialog.onDialogConfirmed.Add(Bound(this, [this, &dialog](ScreenDialogController&) {
                                   SetEmblemID(dialog.GetChosenEmblemID());
                                 }));
                               }));
}

void GuildCreateDialogController::Create() {
  if (!GuildActions::CheckName(guildNameInput_->GetText())) return;
  QxGuild_CreateGuildRequest request;
  request.name = guildNameInput_->GetText();
  request.emblemID = emblemID_;
  request.motto = guildMottoInput_->GetText();
  request.announcement = guildAnnouncementInput_->GetText();
  GuildActions::Create(std::move(request));
}

void GuildCreateDialogController::OnUndeadCreateButtonClicked() {
  const QxCurrency_Pair* price = Price();
  if (price && !LocalPlayer().currency.CanAffordCurrencyPair(*price))
    PresentStoreContextualDialogForCurrencyID(price->currencyKey, Bound(this, [this](bool) { ShowPrice(); }));
  else
    Logger::Error("invalid guild create state", Logger::LocalAndRemote);
}

}  // namespace corvane
