#include "features/store/OfferTexts.h"

#include "account/ClientAccountData.h"
#include "features/store/StoreManager.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"

namespace corvane {
namespace {

constexpr std::pair<std::string_view, std::string_view> symbols[] = {
    {"USD", "$"}, {"CAD", "$"}, {"AUD", "$"}, {"NZD", "$"}, {"GBP", "£"},
    {"EUR", "€"}, {"JPY", "¥"}, {"CNY", "¥"}, {"ITL", "₤"}, {"ILS", "ILS"}};

constexpr std::pair<DayOfWeek, std::string_view> dayNames[] = {
    {DayOfWeek::Sunday, "Sunday"},       {DayOfWeek::Monday, "Monday"},     {DayOfWeek::Tuesday, "Tuesday"},
    {DayOfWeek::Wednesday, "Wednesday"}, {DayOfWeek::Thursday, "Thursday"}, {DayOfWeek::Friday, "Friday"},
    {DayOfWeek::Saturday, "Saturday"}};

DayOfWeek ResetDay() {
  const std::string name = GameData::Current().gameDefs.GetOr("weekly_reset_day_of_week", "");
  if (const auto day = FindEnum(name, dayNames)) return *day;
  Logger::Error("invalid weekly reset day of week", Logger::LocalAndRemote, {{"weeklyResetDayOfWeek", name}});
  return DayOfWeek::Sunday;
}

DateTime MonthAfter(DateTime date) {
  return date.Month() == 12 ? DateTime::FromDate(date.Year() + 1, 1, 1)
                            : DateTime::FromDate(date.Year(), date.Month() + 1, 1);
}

/// Returns the same day of the next month, or its last day.
DateTime NextMonth(DateTime date) {
  const DateTime next = MonthAfter(date);
  const DateTime last = MonthAfter(next) - TimeSpan::FromDays(1);
  return next + TimeSpan::FromDays(std::min(date.Day(), last.Day()) - 1) + date.TimeOfDay();
}

DateTime NextRefresh(QxStore_OfferRefreshType type, DateTime now) {
  const JsonObject& defs = GameData::Current().gameDefs;
  const auto hour = defs.Get<std::int32_t>("daily_reset_hour");
  if (type == QxStore_OfferRefreshType::weekly) return TimeTools::GetNextDateForDayOfWeek(now, ResetDay(), hour);
  if (type == QxStore_OfferRefreshType::daily) {
    const DateTime today = now.Date() + TimeSpan::FromHours(hour);
    return now < today ? today : today + TimeSpan::FromDays(1);
  }
  const std::int32_t day = defs.GetOr("monthly_reset_day_of_month", 1);
  const DateTime thisMonth = DateTime::FromDate(now.Year(), now.Month(), 1, hour) + TimeSpan::FromDays(day - 1);
  return now < thisMonth ? thisMonth : NextMonth(thisMonth);
}

}  // namespace

std::int64_t GetOriginalPrice(const QxStore_OfferItem& offer) {
  const auto& price = offer.price.currencyPairs;
  const auto& original = offer.originalPrice.currencyPairs;
  const bool isComparable = !price.empty() && std::ranges::equal(price, original, {}, &QxCurrency_Pair::currencyKey,
                                                                 &QxCurrency_Pair::currencyKey);
  return isComparable ? original[0].currencyAmount : StoreManager::INVALID_ORIGINAL_PRICE_AMOUNT;
}

std::string GetOriginalPriceForIAP(float localizedPrice, std::string_view isoCurrencyCode,
                                   const QxStore_OfferItem& offer) {
  if (offer.saleAmount <= 0 || offer.saleAmount >= 1) return {};
  const std::string name = "Offer '" + offer.displayID + "' ";
  if (isoCurrencyCode.empty()) Logger::Error(name + "is missing meta data for isoCurrencyCode", Logger::LocalAndRemote);
  if (localizedPrice == 0) Logger::Error(name + "meta data for has a localized price of 0", Logger::LocalAndRemote);
  const std::int64_t price = TruncateToInt64(RoundHalfEven(localizedPrice / (1 - offer.saleAmount)));
  return std::string(GetCurrencySymbol(isoCurrencyCode)) + std::to_string(price);
}

std::string_view GetCurrencySymbol(std::string_view isoCurrencyCode) {
  const auto found = std::ranges::find(symbols, isoCurrencyCode, [](const auto& row) { return row.first; });
  return found == std::end(symbols) ? std::string_view() : found->second;
}

std::string GetCurrencyPriceStringForOffer(const QxStore_OfferItem& offer) {
  auto& texts = Services::Get<LocalizationService>();
  const auto& price = offer.price.currencyPairs;
  if (price.empty()) return texts.GetLocalizedString("store_purchases_label_free");
  const CurrencyData* currency = GameData::Current().currencyData.Find(price[0].currencyKey);
  if (!currency || currency->IconString.empty()) return "?";
  if (price[0].currencyAmount < 1) return texts.GetLocalizedString("store_purchases_label_free");
  return texts.GetLocalizedString("store_purchases_price",
                                  {texts.GetLocalizedString(currency->IconString), price[0].currencyAmount});
}

TimeSpan GetTimeUntilNextOfferRefresh(QxStore_OfferRefreshType refreshType) {
  using Type = QxStore_OfferRefreshType;
  if (refreshType == Type::daily || refreshType == Type::weekly || refreshType == Type::monthly) {
    const DateTime now = ClientTime::CurrentTime();
    return NextRefresh(refreshType, now) - now;
  }
  if (refreshType == Type::none)
    Logger::Error("invalid refresh type", Logger::LocalAndRemote, {{"refreshType", "none"}});
  return {};
}

std::string GetLimitText(const QxStore_OfferItem& offer, bool closely) {
  constexpr float day = 86400;
  const std::int32_t most = offer.maxNumPurchases;
  const float period = offer.refreshDurationSeconds;
  switch (offer.refreshType) {
    case QxStore_OfferRefreshType::daily:
      return Localized("store_purchases_refresh_daily", {most});
    case QxStore_OfferRefreshType::weekly:
      return Localized("store_purchases_refresh_weekly", {most});
    case QxStore_OfferRefreshType::monthly:
      return Localized("store_purchases_refresh_monthly", {most});
    default:
      break;
  }
  // Offers without a period are never renewed.
  if (period <= 0 || LocalPlayer().Get<StoreManager>().IsExclusiveOffer(offer.offerID))
    return most == 1 ? Localized("store_purchases_exclusive") : Localized("store_purchases_exclusive_plural", {most});
  if (period == day) return Localized("store_purchases_per_day", {most});
  if (period > day) return Localized("store_purchases_per_day_plural", {most, period / day});
  if (closely) return Localized("store_purchases_per_day", {static_cast<float>(most) * day / period});
  return Localized("store_purchases_per_hour", {most, TruncateToInt32(period / 3600)});
}

std::string GetRefreshTimeText(const QxStore_OfferItem& offer) {
  if (offer.refreshType == QxStore_OfferRefreshType::contextual) return {};
  auto& store = LocalPlayer().Get<StoreManager>();
  store.RequestOffersAfterPeriodOf(offer.offerID);
  const TimeSpan left = offer.refreshType == QxStore_OfferRefreshType::none
                            ? store.GetTimeRemainingForLimitedOffer(offer.offerID)
                            : GetTimeUntilNextOfferRefresh(offer.refreshType);
  if (left <= TimeSpan()) return {};
  return Localized("store_refresh_time_remaining", {TimeTools::GetPrettyStringForTime(left)});
}

std::string GetBundleNameForStoreOffer(const QxStore_OfferItem& offer) {
  if (!offer.displayImageBundle.empty()) return offer.displayImageBundle;
  return offer.displayImage.starts_with("items") ? "atlas-items" : "atlas-store";
}

std::string GetImageNameForStoreOfferImageString(std::string_view offerImage) {
  return std::string(offerImage.substr(offerImage.rfind('/') + 1));  // the whole text if there is no slash
}

}  // namespace corvane
