#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

class QxStore_OfferItem;
enum class QxStore_OfferRefreshType : std::uint8_t;

// How an offer is shown.

/// Before the sale, in the currency of its price; `StoreManager::INVALID_ORIGINAL_PRICE_AMOUNT` when there is none.
std::int64_t GetOriginalPrice(const QxStore_OfferItem& offer);
/// The same of an offer for real money, by the price that the phone's store asks now: "$10". Empty without a sale.
std::string GetOriginalPriceForIAP(float localizedPrice, std::string_view isoCurrencyCode,
                                   const QxStore_OfferItem& offer);
/// Empty for a currency without one.
std::string_view GetCurrencySymbol(std::string_view isoCurrencyCode);
/// In a currency of the game; what has no price is free.
std::string GetCurrencyPriceStringForOffer(const QxStore_OfferItem& offer);

/// Until the next period of offers that come every day, week or month.
TimeSpan GetTimeUntilNextOfferRefresh(QxStore_OfferRefreshType refreshType);

/// How often a limited offer can be had. Closely, what comes several times a day is counted by the day.
std::string GetLimitText(const QxStore_OfferItem& offer, bool closely = false);
/// When one that is sold out comes again; empty when that is not known. Once it should have, the catalogue is asked
/// for.
std::string GetRefreshTimeText(const QxStore_OfferItem& offer);

std::string GetBundleNameForStoreOffer(const QxStore_OfferItem& offer);
std::string GetImageNameForStoreOfferImageString(std::string_view offerImage);

}  // namespace corvane
