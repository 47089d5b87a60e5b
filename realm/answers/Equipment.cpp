#include "protocol/equipment.h"

#include "foundation/Numbers.h"
#include "gamedata/ItemLevels.h"
#include "protocol/EnumNames.h"
#include "protocol/hero.h"
#include "protocol/item.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Batches.h"
#include "realm/answers/Regions.h"
#include "realm/game/BestEquipment.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"

namespace corvane::realm {
namespace {

using Perk = QxAccount_PerkType;

bool IsCrown(const QxItem_EquipmentItem& piece) { return piece.slotType == QxEquipment_SlotType::crown; }
bool IsAbility(const QxItem_JewelItem& jewel) { return jewel.jewelType == QxEquipment_JewelType::Ability; }

const char* CurrencyOf(const QxItem_EquipmentItem& piece) {
  return IsCrown(piece) ? "crown_currency" : piece.artifactKey.empty() ? "soft_currency" : "artifact_xp";
}
const char* CurrencyOf(const QxItem_JewelItem& jewel) { return IsAbility(jewel) ? "crown_currency" : "soft_currency"; }

/// Writes a piece of equipment, or an empty key, to the hero's slot. The client is not informed.
void Put(Player& player, QxItem_HeroItem& hero, QxEquipment_SlotType type, const QxGukey& piece) {
  auto slot = std::ranges::find(hero.equippedSlots, type, &QxEquipment_EquipmentSlot::slotType);
  if (slot == hero.equippedSlots.end()) slot = hero.equippedSlots.emplace(slot);
  slot->slotType = type;
  slot->itemID = piece;
  hero.hasArtifact = std::ranges::any_of(hero.equippedSlots, [&](const QxEquipment_EquipmentSlot& worn) {
    return !worn.itemID.IsEmpty() && !player.Equipment(worn.itemID).artifactKey.empty();
  });
}

void TakeOff(Player& player, QxItem_EquipmentItem& piece) {
  if (piece.equippedHeroID.IsEmpty()) return;
  player.Pay("soft_currency",
             getUnequipCostForEquipment(piece.stars, piece.level, IsCrown(piece),
                                        static_cast<float>(player.Perk(Perk::UnequipCostReduce)), player.Data()));
  QxItem_HeroItem& hero = player.Hero(piece.equippedHeroID);
  piece.equippedHeroID = {};
  Put(player, hero, piece.slotType, {});
  player.Changed(piece);
  player.Changed(hero);
}

void PutOn(Player& player, const QxGukey& heroID, const QxGukey& pieceID, bool mayDestroy) {
  QxItem_HeroItem& hero = player.Hero(heroID);
  const QxItem_EquipmentItem& wanted = player.Equipment(pieceID);
  if (wanted.equippedHeroID == heroID) return;
  const Row artifact = player.Data().equipmentArtifactData.Find(wanted.equipmentKey);
  if (artifact && artifact.GetOr("required_archetype", "") != player.Data().heroData[hero.heroKey].archetype)
    throw Refusal("label_error");
  if (hero.rank < RankOf(wanted)) throw Refusal("label_error");

  const auto slot = std::ranges::find(hero.equippedSlots, wanted.slotType, &QxEquipment_EquipmentSlot::slotType);
  const QxGukey worn = slot == hero.equippedSlots.end() ? QxGukey() : slot->itemID;
  if (!worn.IsEmpty() && (!mayDestroy || IsPrecious(player.Equipment(worn)))) throw Refusal("label_error");
  TakeOff(player, player.Equipment(pieceID));  // if another hero wears it
  if (!worn.IsEmpty()) {
    Put(player, hero, wanted.slotType, {});
    player.Remove({worn});
  }
  QxItem_EquipmentItem& piece = player.Equipment(pieceID);
  piece.equippedHeroID = heroID;
  Put(player, hero, piece.slotType, pieceID);
  player.Changed(piece);
  player.Changed(hero);
  Score(player, QxQuest_ObjectiveType::EquipmentSetEquippedOnHero, convertToString(piece.setType));
}

void TakeOut(Player& player, QxItem_JewelItem& jewel) {
  if (jewel.equippedEquipmentID.IsEmpty()) return;
  player.Pay("soft_currency",
             getUnequipCostForJewel(jewel.stars, jewel.level, static_cast<float>(player.Perk(Perk::UnequipCostReduce)),
                                    player.Data()));
  QxItem_EquipmentItem& piece = player.Equipment(jewel.equippedEquipmentID);
  for (QxEquipment_JewelSlot& socket : piece.jewelSlots)
    if (socket.jewelID == jewel.uniqueID) socket.jewelID = {};
  jewel.equippedEquipmentID = {};
  player.Changed(jewel);
  player.Changed(piece);
}

void SetIn(Player& player, const QxGukey& pieceID, const QxGukey& jewelID, std::int32_t number) {
  QxItem_EquipmentItem& piece = player.Equipment(pieceID);
  if (number < 0 || static_cast<std::size_t>(number) >= piece.jewelSlots.size()) throw Refusal("label_error");
  QxEquipment_JewelSlot& socket = piece.jewelSlots[static_cast<std::size_t>(number)];
  if (socket.jewelID == jewelID) return;
  if (player.Jewel(jewelID).jewelType != socket.jewelType) throw Refusal("label_error");
  if (!socket.jewelID.IsEmpty() && IsAbility(player.Jewel(socket.jewelID))) throw Refusal("label_error");
  TakeOut(player, player.Jewel(jewelID));
  if (!socket.jewelID.IsEmpty()) player.Remove({socket.jewelID});
  socket.jewelID = jewelID;
  QxItem_JewelItem& jewel = player.Jewel(jewelID);
  jewel.equippedEquipmentID = pieceID;
  player.Changed(jewel);
  player.Changed(piece);
}

std::int64_t UpgradePrice(const Player& player, const QxItem_EquipmentItem& piece, std::int32_t level) {
  return getUpgradeCostForEquipment(piece.stars, piece.level, level, !piece.artifactKey.empty(), IsCrown(piece),
                                    static_cast<float>(player.Perk(Perk::EquipmentUpgradeCostDecrease)), player.Data());
}
std::int64_t UpgradePrice(const Player& player, const QxItem_JewelItem& jewel, std::int32_t level) {
  return getUpgradeCostForJewel(jewel.stars, jewel.level, level, jewel.jewelType,
                                static_cast<float>(player.Perk(Perk::JewelUpgradeCostDecrease)), player.Data());
}

float PowerScoreOf(const Player& player, const QxItem_JewelItem& jewel) {
  const Row level = FindJewelLevel(jewel.stars, jewel.level, player.Data());
  return level ? level.GetOr("powerScore", 0.0f) : 0;
}

/// Upgrades to the level, or to the highest that the stars allow.
void Upgrade(Player& player, QxItem_EquipmentItem& piece, std::int32_t level) {
  const std::int32_t highest = getMaxLevelForEquipmentOfStars(piece.stars, piece.slotType, player.Data());
  level = std::min(level, highest);
  if (level <= piece.level) throw Refusal("equipment_inventory_max_lvl");
  const bool isArtifact = !piece.artifactKey.empty();
  player.Pay(CurrencyOf(piece), UpgradePrice(player, piece, level));
  const std::int32_t steps = level - std::exchange(piece.level, level);
  player.Changed(piece);
  using Objective = QxQuest_ObjectiveType;
  Score(player, isArtifact ? Objective::ArtifactEquipmentUpgrade : Objective::EquipmentUpgrade, piece.equipmentKey,
        steps);
  if (level == highest)
    Score(player, isArtifact ? Objective::ArtifactEquipmentMax : Objective::EquipmentMax, piece.equipmentKey);
}

void Upgrade(Player& player, QxItem_JewelItem& jewel, std::int32_t level) {
  const std::int32_t highest = getMaxLevelForJewelOfStars(jewel.stars, jewel.jewelType, player.Data());
  level = std::min(level, highest);
  if (level <= jewel.level) throw Refusal("equipment_inventory_max_lvl");
  player.Pay(CurrencyOf(jewel), UpgradePrice(player, jewel, level));
  const std::int32_t steps = level - std::exchange(jewel.level, level);
  player.Changed(jewel);
  Score(player, QxQuest_ObjectiveType::JewelUpgrade, convertToString(jewel.jewelType), steps);
  if (level == highest) Score(player, QxQuest_ObjectiveType::JewelMax, convertToString(jewel.jewelType));
}

std::int32_t SalePrice(const GameData& data, const QxItem_EquipmentItem& piece) {
  const std::string currency = CurrencyOf(piece);
  const Row level = FindEquipmentLevel(piece.stars, piece.level, IsCrown(piece), data);
  const Row rarity = data.equipmentRarityData.At(convertToString(piece.rarity));
  return TruncateToInt32(level.Get<float>(currency == "soft_currency" ? "sellPrice" : currency + "_sellPrice") *
                         rarity.GetOr("sellPriceMod", 1.0f));
}
std::int32_t SalePrice(const GameData& data, const QxItem_JewelItem& jewel) {
  return FindJewelLevel(jewel.stars, jewel.level, data)
      .Get<std::int32_t>(IsAbility(jewel) ? "crown_currency_sellPrice" : "sellPrice");
}

}  // namespace

bool IsPrecious(const QxItem_EquipmentItem& piece) { return !piece.artifactKey.empty() || !piece.abilityKey.empty(); }
std::int32_t RankOf(const QxItem_EquipmentItem& piece) { return piece.stars < 7 ? 1 : piece.stars - 5; }

float PowerScoreOf(const Player& player, const QxItem_EquipmentItem& piece) {
  const Row level = FindEquipmentLevel(piece.stars, piece.level, IsCrown(piece), player.Data());
  float score = level ? level.GetOr("powerScore", 0.0f) : 0;
  for (const QxItem_JewelItem& jewel : player.jewels)
    if (jewel.equippedEquipmentID == piece.uniqueID) score += PowerScoreOf(player, jewel);
  return score;
}

void Sell(Player& player, std::vector<QxGukey> items) {
  std::map<std::string, std::int64_t> proceeds;
  for (const QxItem_EquipmentItem& piece : player.equipment) {
    if (std::ranges::count(items, piece.uniqueID) == 0) continue;
    if (!piece.equippedHeroID.IsEmpty()) throw Refusal("label_error");
    proceeds[CurrencyOf(piece)] += SalePrice(player.Data(), piece);
    for (const QxEquipment_JewelSlot& socket : piece.jewelSlots)
      if (!socket.jewelID.IsEmpty()) items.push_back(socket.jewelID);
  }
  for (const QxItem_JewelItem& jewel : player.jewels) {
    if (std::ranges::count(items, jewel.uniqueID) == 0) continue;
    if (std::ranges::count(items, jewel.equippedEquipmentID) == 0 && !jewel.equippedEquipmentID.IsEmpty())
      throw Refusal("label_error");
    proceeds[CurrencyOf(jewel)] += SalePrice(player.Data(), jewel);
  }
  if (proceeds.empty()) throw Refusal("label_error");
  player.Remove(items);
  for (const auto& [currency, amount] : proceeds) player.Earn(currency, amount);
}

void AnswerEquipment(GameServer& server) {
  server.On<QxHero_EquipEquipmentRequest>([](const QxHero_EquipEquipmentRequest& ask, Player& player) {
    PutOn(player, ask.heroId, ask.equipmentId, ask.destroyConfirmed);
    QxHero_EquipEquipmentResponse answer;
    answer.heroId = ask.heroId;
    answer.equipmentId = ask.equipmentId;
    answer.slot = ask.slot;
    return answer;
  });
  server.On<QxHero_EquipEquipmentMultiRequest>([](const QxHero_EquipEquipmentMultiRequest& ask, Player& player) {
    for (const QxHero_EquipEquipmentRecord& piece : ask.equipRecords)
      PutOn(player, ask.heroId, piece.equipmentId, piece.destroyConfirmed);
    for (const QxHero_EquipJewelRecord& jewel : ask.jewelRecords)
      SetIn(player, jewel.equipmentID, jewel.jewelID, jewel.slot);
    QxHero_EquipEquipmentMultiResponse answer;
    answer.heroId = ask.heroId;
    answer.equipRecords = ask.equipRecords;
    return answer;
  });
  server.On<QxHero_UnequipEquipmentRequest>([](const QxHero_UnequipEquipmentRequest& ask, Player& player) {
    TakeOff(player, player.Equipment(ask.equipmentId));
    QxHero_UnequipEquipmentResponse answer;
    answer.heroId = ask.heroId;
    answer.equipmentId = ask.equipmentId;
    return answer;
  });
  server.On<QxHero_UnequipEquipmentMultiRequest>([](const QxHero_UnequipEquipmentMultiRequest& ask, Player& player) {
    for (const QxGukey& piece : ask.equipmentIds) TakeOff(player, player.Equipment(piece));
    QxHero_UnequipEquipmentMultiResponse answer;
    answer.heroId = ask.heroId;
    answer.equipmentIds = ask.equipmentIds;
    return answer;
  });
  server.On<QxEquipment_EquipJewelRequest>([](const QxEquipment_EquipJewelRequest& ask, Player& player) {
    SetIn(player, ask.equipmentID, ask.jewelID, ask.slot);
    QxEquipment_EquipJewelResponse answer;
    answer.equipmentID = ask.equipmentID;
    answer.jewelID = ask.jewelID;
    answer.slot = ask.slot;
    return answer;
  });
  server.On<QxEquipment_UnequipJewelRequest>([](const QxEquipment_UnequipJewelRequest& ask, Player& player) {
    TakeOut(player, player.Jewel(ask.jewelID));
    QxEquipment_UnequipJewelResponse answer;
    answer.equipmentID = ask.equipmentID;
    answer.jewelID = ask.jewelID;
    return answer;
  });

  server.On<QxEquipment_UpgradeEquipmentRequest>([](const QxEquipment_UpgradeEquipmentRequest& ask, Player& player) {
    QxItem_EquipmentItem& piece = player.Equipment(ask.equipmentID);
    Upgrade(player, piece, piece.level + 1);
    QxEquipment_UpgradeEquipmentResponse answer;
    answer.equipmentID = ask.equipmentID;
    return answer;
  });
  server.On<QxEquipment_UpgradeJewelRequest>([](const QxEquipment_UpgradeJewelRequest& ask, Player& player) {
    QxItem_JewelItem& jewel = player.Jewel(ask.jewelID);
    Upgrade(player, jewel, jewel.level + 1);
    QxEquipment_UpgradeJewelResponse answer;
    answer.jewelID = ask.jewelID;
    return answer;
  });
  server.On<QxEquipment_UpgradeMultiEquipmentAndJewelsRequest>(
      [](const QxEquipment_UpgradeMultiEquipmentAndJewelsRequest& ask, Player& player) {
        for (const auto& wish : ask.equipmentUpgrades) Upgrade(player, player.Equipment(wish.equipmentID), wish.level);
        for (const auto& wish : ask.jewelUpgrades) Upgrade(player, player.Jewel(wish.equipmentID), wish.level);
        return QxEquipment_UpgradeMultiEquipmentAndJewelsResponse();
      });
  server.On<QxItem_SellItemsRequest>([](const QxItem_SellItemsRequest& ask, Player& player) {
    Sell(player, ask.itemIDs);
    return QxItem_SellItemsResponse();
  });

  // --- proposals of the server ---
  server.On<QxEquipment_AutoEquipSetupRequest>([](const QxEquipment_AutoEquipSetupRequest& ask, Player& player) {
    QxEquipment_AutoEquipSetupResponse answer;
    answer.proposedEquipment = BestEquipment(player, player.Hero(ask.heroID));
    return answer;
  });
  server.On<QxEquipment_AutoUpgradeSetupRequest>([](const QxEquipment_AutoUpgradeSetupRequest& ask, Player& player) {
    QxEquipment_AutoUpgradeSetupResponse answer;
    std::map<std::string, std::int64_t> left;  // proposals must be affordable together
    const auto pays = [&](const std::string& currency, std::int64_t price) {
      const auto budget = left.try_emplace(currency, player.Balance(currency)).first;
      if (budget->second < price) return false;
      budget->second -= price;
      return true;
    };
    for (const QxItem_EquipmentItem& piece : player.equipment) {
      if (piece.equippedHeroID != ask.heroID) continue;
      QxEquipment_AutoUpgradeInfo info;
      info.equipmentID = piece.uniqueID;
      info.slot = piece.slotType;
      info.level = piece.level;
      if (piece.level < getMaxLevelForEquipmentOfStars(piece.stars, piece.slotType, player.Data()) &&
          pays(CurrencyOf(piece), UpgradePrice(player, piece, piece.level + 1)))
        ++info.level;
      const std::size_t before = answer.proposedJewelUpgrades.size();
      for (const QxEquipment_JewelSlot& socket : piece.jewelSlots) {
        if (socket.jewelID.IsEmpty()) continue;
        const QxItem_JewelItem& jewel = player.Jewel(socket.jewelID);
        if (jewel.level >= getMaxLevelForJewelOfStars(jewel.stars, jewel.jewelType, player.Data()) ||
            !pays(CurrencyOf(jewel), UpgradePrice(player, jewel, jewel.level + 1)))
          continue;
        QxEquipment_AutoUpgradeInfo& upgrade = answer.proposedJewelUpgrades.emplace_back();
        upgrade.equipmentID = jewel.uniqueID;
        upgrade.level = jewel.level + 1;
      }
      // Jewels are shown next to their piece, which is therefore listed even if it doesn't change.
      if (info.level > piece.level || answer.proposedJewelUpgrades.size() > before)
        answer.proposedEquipmentUpgrades.push_back(info);
    }
    return answer;
  });
}

}  // namespace corvane::realm
