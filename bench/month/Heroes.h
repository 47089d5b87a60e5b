/*
 * Ranks the player's heroes, forms teams of up to five from them, and spends what the account owns
 * to make them stronger. Fighters gives the ranking, Best fills the roles from it, and the steps
 * of Grow build on both: summoning first, then equipment, then training and evolution. The state
 * lives in the account and changes through its requests, so the lists are computed anew on every
 * call. Only the values of heroes in battle are cached.
 */
#pragma once

#include <optional>
#include <tuple>

#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "month/Account.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "realm/game/NewItems.h"

namespace corvane::month {

/// Chooses and improves the player's heroes. Pointers to heroes are valid until the next request.
class Heroes {
 public:
  explicit Heroes(Account& account) : account_(account), player_(account.player), data_(account.data) {}

  using Team = std::vector<QxItem_HeroItem*>;
  using Places = std::map<HeroType, int>;

  // Copies the ids, which stay usable when a request has made the pointers in the team invalid.
  static std::vector<QxGukey> Keys(const Team& team) {
    std::vector<QxGukey> keys;
    for (const QxItem_HeroItem* hero : team) keys.push_back(hero->uniqueID);
    return keys;
  }

  /// Returns all fighting heroes, best first. Heroes with the favoured element count twice.
  Team Fighters(std::optional<ElementType> favoured = {}) const {
    Team all;
    for (QxItem_HeroItem& hero : player_.heroes)
      if (KindOf(hero).heroType != HeroType::material) all.push_back(&hero);
    // The sort is stable, so equal heroes keep the player's order. A favoured hero worth 600
    // counts as 1200 and comes before another worth 1000. Without a favoured element the
    // comparison is false for everyone and the factor stays 1.
    std::ranges::stable_sort(all, std::greater(), [&](const QxItem_HeroItem* hero) {
      return Worth(*hero) * (KindOf(*hero).element == favoured ? 2 : 1);
    });
    return all;
  }
  /// Returns the best heroes for the places of each role. Others fill the remaining places.
  Team Best(Places places = {{HeroType::attack, 3}, {HeroType::defense, 1}, {HeroType::support, 1}},
            std::optional<ElementType> favoured = {}) const {
    Team team = Fighters(favoured);
    // Each hero that finds a free place of its role uses it up and moves to the front; places is a
    // copy, so counting down harms nobody. With the default places, the ranking A1 A2 A3 A4 D1 S1
    // becomes A1 A2 A3 D1 S1 A4, and A4 is cut off below. A role that is absent from the map
    // starts at 0 and gets no place.
    std::ranges::stable_partition(team, [&](const auto* hero) { return places[KindOf(*hero).heroType]-- > 0; });
    // With fewer than five fighters the team is smaller, as growing it would add null pointers.
    team.resize(std::min<std::size_t>(team.size(), 5));
    return team;
  }
  Team BestWithPupil() const {
    Team team = Best();
    QxItem_HeroItem* pupil = Pupil();
    // The pupil is itself a fighter, so the team has at least one member whenever there is a
    // pupil, and back() is valid.
    if (pupil && std::ranges::count(team, pupil) == 0) team.back() = pupil;
    return team;
  }
  int Strength() const {
    int sum = 0;
    for (const QxItem_HeroItem* hero : Best())
      sum += GlobalDataCache::characterFromPlatformItem(player_.Shown(*hero), false)->GetPowerScore();
    return sum;
  }

  /// Spends the available resources sensibly.
  void Grow() {
    // Summoning comes first so that new heroes can already join the team that is dressed and
    // trained. Dress leaves half of the soft currency for Train.
    Summon();
    Dress();
    Train();
    for (const QxItem_HeroItem* hero : Fighters())
      if (hero->stars >= 5) account_.Reach("first hero of " + std::to_string(hero->stars) + " stars");
  }

 private:
  const HeroData& KindOf(const QxItem_HeroItem& hero) const { return data_.heroData[hero.heroKey]; }
  // The highest level is ten times the stars, so a hero of 4 stars is grown with the experience
  // for level 40.
  bool IsGrown(const QxItem_HeroItem& hero) const {
    return hero.xp >= realm::HeroXp(data_, hero.stars, hero.stars * 10);
  }
  /// Value in battle without equipment.
  float Worth(const QxItem_HeroItem& hero) const {
    // The key holds the fields on which the value is taken to depend; another field that matters
    // in battle must join it. A new entry starts at 0, which means not yet computed. The reference
    // stays valid because a map does not move its entries.
    float& worth = worths_[{hero.heroKey, hero.stars, hero.xp, hero.isAscended}];
    if (worth > 0) return worth;
    const auto unit = Character::fromInventoryItem(hero);
    return worth = unit->getStatValue(StatType::HP) * unit->getStatValue(StatType::Power);
  }

  /// Returns the least useful heroes as materials for an evolution, or none if there are too few.
  Team MaterialsFor(const QxItem_HeroItem& hero) const {
    // Members of the best team are never used up as materials.
    const Team team = Best();
    Team spare;
    for (QxItem_HeroItem& other : player_.heroes) {
      const HeroData& kind = KindOf(other);
      const bool fits = other.stars == hero.stars && !kind.isXpHero && !kind.isSkillHero && !kind.isRankHero;
      if (fits && &other != &hero && std::ranges::count(team, &other) == 0) spare.push_back(&other);
    }
    // False sorts before true, so heroes made for evolution go first, then those with few natural
    // stars, then those with little experience.
    std::ranges::stable_sort(spare, {}, [&](const QxItem_HeroItem* other) {
      return std::tuple(!KindOf(*other).isEvoHero, KindOf(*other).natStars, other->xp);
    });
    // An evolution takes as many materials as the hero has stars, all or nothing: for 4 stars,
    // three spare heroes give an empty list and seven give the first four.
    spare.resize(std::ssize(spare) < hero.stars ? 0 : static_cast<std::size_t>(hero.stars));
    return spare;
  }
  /// Returns the hero that needs the least experience until its highest level, preferably from the team, otherwise one
  /// that can evolve afterwards. Null if there is none.
  QxItem_HeroItem* Pupil() const {
    const auto left = [&](const QxItem_HeroItem* hero) {
      return realm::HeroXp(data_, hero->stars, hero->stars * 10) - hero->xp;
    };
    for (Team pupils : {Best(), Fighters()}) {
      // A full team may train at any number of stars. Others must be below 6 stars and have their
      // materials ready, because their training only pays off with an evolution. This also holds
      // for a team of fewer than five.
      const bool isTeam = pupils.size() == 5;
      std::erase_if(pupils, [&](const QxItem_HeroItem* hero) {
        return IsGrown(*hero) || (!isTeam && (hero->stars == 6 || MaterialsFor(*hero).empty()));
      });
      if (!pupils.empty()) return *std::ranges::min_element(pupils, {}, left);
    }
    return nullptr;
  }

  void Summon() {
    // Each offer is bought repeatedly until Buy returns false, and only then comes the next.
    for (const char* offer :
         {"mystical_scroll_ice", "summon_basic_scroll", "summon_mystical_scroll", "summon_legendary_scroll",
          "summon_light_dark_scroll", "summon_shard_friends_currency", "summon_shard_kitewing_nature",
          "summon_shard_hero_vault_tier_1", "summon_shard_hero_vault_tier_2", "summon_shard_hero_vault_tier_3"})
      while (account_.Buy(offer)) {
      }
  }

  /// Buys wisps with Marks, and Marks with Starglass. Saves Marks if a hero can evolve.
  void Train() {
    while (true) {
      // An evolution uses up heroes and changes the ranking, so everything is judged again after
      // each one.
      if (Evolve()) continue;
      // While a grown hero has its materials and lacks only the evolution, nobody is trained, so
      // that the Marks can add up.
      const QxItem_HeroItem* pupil = IsSaving() ? nullptr : Pupil();
      if (pupil && Teach(pupil->uniqueID)) continue;
      // Reached when Marks ran out or are being saved. Ends if there is neither a pupil nor an
      // evolution to pay for, or if no more Marks can be bought; otherwise the loop tries again
      // with the new Marks.
      if ((!pupil && !IsSaving()) || !account_.Buy("marks_medium", "marks")) return;
    }
  }
  bool IsSaving() const {
    return std::ranges::any_of(Fighters(), [&](const QxItem_HeroItem* hero) {
      return hero->stars < 6 && IsGrown(*hero) && !MaterialsFor(*hero).empty();
    });
  }
  /// Trains the hero until no materials are left. Returns false if there are not enough Marks.
  bool Teach(const QxGukey& pupil) {
    // Ends with true once the pupil has reached the highest level for its stars.
    while (!IsGrown(player_.Hero(pupil))) {
      const auto teacher = std::ranges::find_if(player_.heroes, [&](const QxItem_HeroItem& hero) {
        return KindOf(hero).isXpHero || KindOf(hero).isSkillHero;
      });
      if (teacher == player_.heroes.end()) {
        // A purchase only leads back to the search, which then finds the new teacher in the
        // player's heroes.
        if (!account_.Buy("wisp_large")) return false;
        continue;
      }
      QxHero_FusionRequest train;
      train.targetHeroId = pupil;
      train.heroIds = {teacher->uniqueID};
      if (!account_.Ask(train, "marks for training")) return false;
    }
    return true;
  }
  bool Evolve() {
    for (const QxItem_HeroItem* hero : Fighters()) {
      if (hero->stars >= 6 || !IsGrown(*hero)) continue;
      QxHero_EvolveRequest evolve;
      evolve.targetHeroId = hero->uniqueID;
      // Too few materials give an empty list, and then no request is sent.
      evolve.heroIds = Keys(MaterialsFor(*hero));
      if (evolve.heroIds.empty() || !account_.Ask(evolve, "marks for an evolution")) continue;
      account_.Reach("first evolved hero");
      ++account_.steps;
      return true;
    }
    return false;
  }

  void Dress() {
    // Ids are kept here because the requests below end the validity of hero pointers.
    const std::vector<QxGukey> team = Keys(Best());
    for (const QxItem_EquipmentItem& piece : player_.equipment) {
      // Only pieces worn by heroes outside the team are taken off.
      if (piece.equippedHeroID.IsEmpty() || std::ranges::count(team, piece.equippedHeroID) > 0) continue;
      QxHero_UnequipEquipmentMultiRequest takeOff;
      takeOff.heroId = piece.equippedHeroID;
      takeOff.equipmentIds = {piece.uniqueID};
      account_.Ask(takeOff, "marks to take equipment off");
    }
    // Computed once for the whole team: from 10,000 the heroes share 5,000, and those at the front
    // of the team spend first.
    const std::int64_t kept = player_.Balance("soft_currency") / 2;  // for training and evolutions
    for (const QxGukey& hero : team) {
      QxEquipment_AutoEquipSetupRequest choose;
      choose.heroID = hero;
      QxHero_EquipEquipmentMultiRequest putOn;
      putOn.heroId = hero;
      const auto chosen = account_.Ask(choose);
      for (const auto& piece : chosen->proposedEquipment) {
        QxHero_EquipEquipmentRecord& record = putOn.equipRecords.emplace_back();
        record.equipmentId = piece.equipmentID;
        record.slot = piece.slot;
        record.destroyConfirmed = true;
      }
      account_.Ask(putOn);
      Improve(hero, kept);
    }
  }
  void Improve(const QxGukey& hero, std::int64_t kept) {
    QxEquipment_AutoUpgradeSetupRequest choose;
    choose.heroID = hero;
    // Checked before each upgrade, so the last one may still take the balance below kept. An
    // evolution that becomes possible also stops the spending.
    while (!IsSaving() && player_.Balance("soft_currency") > kept) {
      QxEquipment_UpgradeMultiEquipmentAndJewelsRequest upgrade;
      upgrade.equipmentUpgrades = account_.Ask(choose)->proposedEquipmentUpgrades;
      if (upgrade.equipmentUpgrades.empty() || !account_.Ask(upgrade, "marks for equipment")) break;
    }
    // Ascending is tried even if no upgrade was possible, since it is paid with essences.
    QxHero_AscendStatRequest ascend;
    ascend.heroId = hero;
    if (!account_.Ask(ascend, "essences to ascend")) return;
    account_.Reach("first ascended hero");
    ++account_.steps;
  }

  Account& account_;
  // Player and data come from the account, which must outlive this object.
  realm::Player& player_;
  const GameData& data_;
  mutable std::map<std::tuple<std::string, int, std::int64_t, bool>, float> worths_;
};

}  // namespace corvane::month
