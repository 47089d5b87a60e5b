#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

class QxStore_OfferItem;
enum class QxStore_OfferRefreshType : std::uint8_t;

// Texts and pictures of offers.

/// Returns the price before a discount, or `StoreManager::INVALID_ORIGINAL_PRICE_AMOUNT`.
std::int64_t GetOriginalPrice(const QxStore_OfferItem& offer);
/// Returns the price before a discount for offers with real money, based on the current price in the phone's store:
/// "$10". Empty without a discount.
std::string GetOriginalPriceForIAP(float localizedPrice, std::string_view isoCurrencyCode,
                                   const QxStore_OfferItem& offer);
/// Returns an empty text if the currency has no symbol.
std::string_view GetCurrencySymbol(std::string_view isoCurrencyCode);
/// Returns the price in a game currency, or a text for free offers.
std::string GetCurrencyPriceStringForOffer(const QxStore_OfferItem& offer);

/// Returns the time until daily, weekly or monthly offers are renewed.
TimeSpan GetTimeUntilNextOfferRefresh(QxStore_OfferRefreshType refreshType);

/// Describes the limit of an offer. With `closely`, limits for some hours are converted to a limit per day.
std::string GetLimitText(const QxStore_OfferItem& offer, bool closely = false);
/// Describes when a sold-out offer is renewed, or returns an empty text if unknown. If that time has passed, requests
/// the catalogue.
std::string GetRefreshTimeText(const QxStore_OfferItem& offer);

std::string GetBundleNameForStoreOffer(const QxStore_OfferItem& offer);
std::string GetImageNameForStoreOfferImageString(std::string_view offerImage);

}  // namespace corvane
