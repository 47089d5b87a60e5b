/*
 * Turns the short texts of table cells into rewards, prices and bonus lines. Entries cuts a text
 * at its commas, then ItemOf or PairOf reads one entry and throws if it is malformed. Reward lists
 * go through Readable, which guards each entry on its own, while prices call PairOf directly so
 * that the exception reaches the caller. Keys are resolved against the current GameData.
 */
#include "gamedata/RewardTexts.h"

#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

// Blank text gives an empty list, so callers do not have to parse an empty entry.
std::vector<std::string_view> Entries(std::string_view text) {
  text = Trim(text);
  return text.empty() ? std::vector<std::string_view>() : SplitAll(text, ',');
}

// The whole entry is passed along only to make the error message useful.
template <class T>
T Amount(std::string_view text, std::string_view entry) {
  if (const auto amount = ParseInteger<T>(text)) return *amount;
  throw FormatError("'" + std::string(entry) + "' does not start with a number.");
}

// The key is the last word. "20 gems" gives 20 gems, and "gems" alone gives 1.
RewardItem ItemOf(std::string_view entry) {
  const auto parts = SplitAll(Trim(entry), ' ');
  return {std::string(parts.back()), parts.size() == 2 ? Amount<std::int32_t>(parts[0], entry) : 1, {}};
}

// Unlike in ItemOf, the amount is required: "gems" alone throws.
QxCurrency_Pair PairOf(std::string_view entry) {
  const auto parts = SplitAll(Trim(entry), ' ');
  if (parts.size() < 2) throw FormatError("'" + std::string(entry) + "' is not an amount of a currency.");
  QxCurrency_Pair pair;
  pair.currencyAmount = Amount<std::int64_t>(parts[0], entry);
  pair.currencyKey = parts[1];
  return pair;
}

// If reading throws, push_back is not reached, so a bad entry leaves no trace in the list and the
// entries after it are still read.
template <class T>
std::vector<T> Readable(std::string_view text, T (*read)(std::string_view entry)) {
  std::vector<T> list;
  for (const std::string_view entry : Entries(text)) Logger::Guard([&] { list.push_back(read(entry)); });
  return list;
}

}  // namespace

std::vector<RewardItem> getRewardItemPairsFromString(std::string_view text) { return Readable(text, ItemOf); }
std::vector<QxCurrency_Pair> getCurrencyRewardsFromString(std::string_view text) { return Readable(text, PairOf); }

// The first bad entry ends the loop with an exception, so a caller can't receive part of a price.
std::vector<QxCurrency_Pair> getCurrencyPairsFromString(std::string_view text) {
  std::vector<QxCurrency_Pair> pairs;
  for (const std::string_view entry : Entries(text)) pairs.push_back(PairOf(entry));
  return pairs;
}

std::vector<QxItem_ItemDefinition> getItemPairsFromString(std::string_view text) {
  std::vector<QxItem_ItemDefinition> definitions;
  // Entries can be lost at two stages, unreadable ones during parsing and unknown keys here, so
  // the result may be shorter than the text.
  for (const RewardItem& item : getRewardItemPairsFromString(text))
    if (auto definition = GetItemDefinitionFromKeyAndQuantity(item.rewardItemKey, item.quantity))
      definitions.push_back(std::move(*definition));
  return definitions;
}

std::optional<QxItem_ItemDefinition> GetItemDefinitionFromKeyAndQuantity(const std::string& key,
                                                                         std::int32_t quantity) {
  const GameData& data = GameData::Current();
  QxItem_ItemDefinition definition;
  definition.quantity = quantity;
  // Exactly one key field is filled. The order matters if a key occurs in several tables: the
  // first match wins, starting with currencies.
  if (data.currencyData.Has(key))
    definition.currencyKey = key;
  else if (data.heroData.Has(key))
    definition.heroKey = key;
  else if (data.equipmentData.Has(key))
    definition.equipmentKey = key;
  else if (data.jewelData.Has(key))
    definition.jewelKey = key;
  else if (data.consumablesData.Has(key))
    definition.consumableKey = key;
  else
    return std::nullopt;
  return definition;
}

std::optional<CurrencyReward> TryGetCurrencyTextAndImageFromKey(std::string_view key, std::int32_t quantity) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(key);
  if (!currency) return std::nullopt;
  // The currency's own title is localised first and then inserted, with the quantity, into a
  // pattern shared by all currencies.
  auto& texts = Services::Get<LocalizationService>();
  return CurrencyReward{
      texts.GetLocalizedString("rewardVis_item_with_quantity",
                               {texts.GetLocalizedString(currency->TitleSingularKey), std::int64_t{quantity}}),
      currency->Icon};
}

RewardItem GetGuildWarPlacementRewardsForTierAndPlace(std::string_view tier, std::int32_t place) {
  const Row row = GameData::Current().guildWarCompletionRewards.At(tier);
  // Place 2 reads the column place2GuildWarRating. A missing column gives a rating of 0.
  return {"guild_rating", row.GetOr("place" + std::to_string(place) + "GuildWarRating", 0), {}};
}

std::vector<std::string> VIPBonusesFromString(std::string_view text) {
  std::vector<std::string> lines;
  for (const std::string_view entry : Entries(text)) {
    const auto parts = SplitAll(Trim(entry), ' ');
    if (parts.size() != 2) {
      Logger::Error("Malformed vip bonus: " + std::string(entry), Logger::LocalAndRemote);
      continue;
    }
    const auto value = ParseFloat(parts[1]);
    // An unreadable number is logged but does not drop the line, which then shows the fallback
    // 2147483648. Only a wrong number of words skips an entry.
    if (!value)
      Logger::Error("Exception parsing bonus value in vip string: " + std::string(entry), Logger::LocalAndRemote);
    lines.push_back(Services::Get<LocalizationService>().GetLocalizedString(parts[0], {value.value_or(2147483648.0f)}));
  }
  return lines;
}

}  // namespace corvane
