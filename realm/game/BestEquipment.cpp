#include "realm/game/BestEquipment.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>
#include <map>

#include "gamedata/ItemLevels.h"
#include "protocol/EnumNames.h"
#include "protocol/hero.h"
#include "realm/answers/HeroGrowth.h"
#include "realm/answers/Regions.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

using Piece = QxItem_EquipmentItem;

/// Estimates by how many percent equipment makes a hero stronger. The factors below and the column "benefit" of the
/// sets were measured in battles between equal teams, one of which had the bonus.
class Benefit {
 public:
  Benefit(const Player& player, const QxItem_HeroItem& hero) : player_(player), data_(player.Data()) {
    const Row stars = data_.heroStarsData[static_cast<std::size_t>(hero.stars)];
    const float growth = stars.Get<float>("starPowerScoreMultiplier") +
                         static_cast<float>(LevelOf(data_, hero) - 1) * stars.Get<float>("levelPowerScoreMultiplier");
    power_ = stars.Get<float>("powerBase") * growth;
    health_ = stars.Get<float>("hpBase") * growth;
    armour_ = stars.Get<float>("armorBase") * growth + data_.gameDefs.Get<float>("armorDilutionFactor");
    speed_ = stars.Get<float>("speedBase");
  }

  float Of(const QxItem_JewelItem& jewel) const {
    return Of(jewel.primaryStat, FindJewelLevel(jewel.stars, jewel.level, data_));
  }
  /// Includes the piece's jewels.
  float Of(const Piece& piece) const {
    const bool isCrown = piece.slotType == QxEquipment_SlotType::crown;
    float sum = Of(piece.statType, FindEquipmentLevel(piece.stars, piece.level, isCrown, data_));
    for (const QxItem_JewelItem& jewel : player_.jewels)
      if (jewel.equippedEquipmentID == piece.uniqueID) sum += Of(jewel);
    return sum;
  }

 private:
  using Stat = QxEquipment_StatType;
  float Of(Stat stat, const Row& level) const {
    const float amount = level ? level.GetOr(convertToString(stat), 0.0f) : 0;
    switch (stat) {
      case Stat::powerFlat:
        return 100 * amount / power_;
      case Stat::hpFlat:
        return 100 * amount / health_;
      case Stat::armorFlat:
        return 100 * amount / armour_;
      case Stat::speedFlat:
        return 100 * amount / speed_;
      case Stat::critPercent:
        return 0.55f * amount;
      case Stat::ampPercent:
        return 0.2f * amount;
      case Stat::aimPercent:
        return 0.3f * amount;
      default:
        return amount;
    }
  }

  const Player& player_;
  const GameData& data_;
  float power_, health_, armour_, speed_;
};

/// Pieces for some slots.
struct Outfit {
  float benefit = 0;
  std::vector<const Piece*> pieces;

  Outfit& operator+=(const Outfit& other) {
    benefit += other.benefit;
    pieces.insert(pieces.end(), other.pieces.begin(), other.pieces.end());
    return *this;
  }
};

constexpr std::size_t slotCount = 8;  // includes "none"
using BySlot = std::array<Outfit, slotCount>;
std::size_t SlotOf(const Piece& piece) { return static_cast<std::size_t>(piece.slotType); }

void Improve(Outfit& best, const Outfit& other) {
  if (other.benefit > best.benefit) best = other;
}

/// Returns the best piece of each set for each slot.
std::map<QxEquipment_SetType, BySlot> PiecesOfSets(const Player& player, const QxItem_HeroItem& hero,
                                                   const Benefit& benefit) {
  std::vector<Outfit> choices;
  std::array<float, slotCount> least{};  // benefit of new pieces
  std::array<const Piece*, slotCount> worn{};
  for (const Piece& piece : player.equipment) {
    const bool isWorn = piece.equippedHeroID == hero.uniqueID;
    // Artifacts are never proposed, because they should be chosen deliberately.
    const bool isFree = piece.equippedHeroID.IsEmpty() && piece.artifactKey.empty() && hero.rank >= RankOf(piece);
    if (!isWorn && !isFree) continue;
    const float its = benefit.Of(piece);
    // The old piece is destroyed, so new ones must be better. Not even a complete set should consist of junk.
    const float limit = isFree ? its / 2 : IsPrecious(piece) ? std::numeric_limits<float>::infinity() : its;
    least[SlotOf(piece)] = std::max(least[SlotOf(piece)], limit);
    if (isWorn) worn[SlotOf(piece)] = &piece;
    // A small gain is not worth the loss of a worn piece. Rarer pieces have room for more jewels.
    choices.push_back({isWorn ? its * 1.1f : its + 0.01f * static_cast<float>(piece.jewelSlots.size()), {&piece}});
  }
  std::map<QxEquipment_SetType, BySlot> best;
  for (const Outfit& its : choices) {
    const Piece& piece = *its.pieces.front();
    const std::size_t slot = SlotOf(piece);
    const Piece* old = worn[slot];
    // A worn piece of more stars or sockets can become much better, so only a great gain is worth its loss.
    const bool hasLess = old && (piece.stars < old->stars || piece.jewelSlots.size() + 2 <= old->jewelSlots.size());
    const float factor = hasLess ? 1.5f : 1;
    if (!piece.equippedHeroID.IsEmpty() || its.benefit >= factor * least[slot]) Improve(best[piece.setType][slot], its);
  }
  return best;
}

/// Returns the pieces that make the hero strongest together.
std::vector<const Piece*> BestPieces(const GameData& data, const std::map<QxEquipment_SetType, BySlot>& sets) {
  std::array<Outfit, 1 << slotCount> best;  // for each group of slots; each slot is a bit of the index
  for (const auto& [type, pieces] : sets) {
    for (std::size_t slot = 0; slot < slotCount; ++slot) Improve(best[std::size_t{1} << slot], pieces[slot]);
    const Row set = data.equipmentSetData.Find(convertToString(type));
    for (std::size_t slots = 0; set && slots < best.size(); ++slots) {
      if (std::popcount(slots) != set.Get<int>("equipmentCountRequired")) continue;
      Outfit complete{set.Get<float>("benefit"), {}};
      for (std::size_t slot = 0; slot < slotCount; ++slot)
        if (slots >> slot & 1) complete += pieces[slot];
      if (std::ssize(complete.pieces) == std::popcount(slots)) Improve(best[slots], complete);
    }
  }
  // Groups without a complete set consist of two parts.
  for (std::size_t slots = 0; slots < best.size(); ++slots)
    for (std::size_t part = slots; part > 0; part = (part - 1) & slots)
      if (best[part].benefit + best[slots ^ part].benefit > best[slots].benefit)
        (best[slots] = best[part]) += best[slots ^ part];
  return best.back().pieces;
}

/// Returns the best unused jewel of the type that is not in `taken`, or an empty key.
QxGukey BestJewel(const Player& player, const QxItem_HeroItem& hero, const Benefit& benefit, QxEquipment_JewelType type,
                  const std::vector<QxGukey>& taken) {
  const auto worth = [&](const QxItem_JewelItem& jewel) {
    return std::tuple(benefit.Of(jewel), jewel.level, jewel.stars);  // the level improves abilities
  };
  const QxItem_JewelItem* best = nullptr;
  for (const QxItem_JewelItem& jewel : player.jewels) {
    if (jewel.jewelType != type || !jewel.equippedEquipmentID.IsEmpty() || jewel.stars >= 7) continue;
    if (jewel.abilityKey == "stone_keepsake" && !hero.hasArtifact) continue;  // would do nothing
    if (std::ranges::count(taken, jewel.uniqueID) == 0 && (!best || worth(jewel) > worth(*best))) best = &jewel;
  }
  return best ? best->uniqueID : QxGukey();
}

}  // namespace

std::vector<QxEquipment_AutoEquipInfo> BestEquipment(const Player& player, const QxItem_HeroItem& hero) {
  const Benefit benefit(player, hero);
  std::vector<QxEquipment_AutoEquipInfo> proposals;
  std::vector<QxGukey> taken;
  for (const Piece* piece : BestPieces(player.Data(), PiecesOfSets(player, hero, benefit))) {
    QxEquipment_AutoEquipInfo proposal;
    proposal.slot = piece->slotType;
    proposal.equipmentID = piece->uniqueID;
    bool isNew = piece->equippedHeroID.IsEmpty();
    for (const QxEquipment_JewelSlot& socket : piece->jewelSlots) {
      const QxGukey jewel =
          socket.jewelID.IsEmpty() ? BestJewel(player, hero, benefit, socket.jewelType, taken) : QxGukey();
      proposal.jewelIDs.push_back(jewel);
      if (jewel.IsEmpty()) continue;
      taken.push_back(jewel);
      isNew = true;
    }
    if (isNew) proposals.push_back(std::move(proposal));
  }
  return proposals;
}

}  // namespace corvane::realm
