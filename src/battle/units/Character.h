#pragma once

#include <functional>
#include <map>

#include "battle/units/BattleEntity.h"
#include "protocol/item.h"

namespace corvane {

class Equipment;
class JsonObject;
class QxHero_XpUpdateMessage;
class QxItem_HeroItem;
class Row;

/// A hero: the player's, somebody else's, or an enemy made of a stage's definition. Battles are fought by clones.
class Character final : public BattleEntity {
 public:
  // --- made of what a server's record, a recorded battle or a definition says. Null when there is no such hero, which
  // is reported ---
  static std::shared_ptr<Character> fromInventoryItem(const QxItem_HeroItem& item);
  static std::shared_ptr<Character> FactoryFromJson(const JsonObject& json);
  /// "knight_fire", or "knight_fire_a" for the ascended one.
  static std::shared_ptr<Character> FromHeroKey(std::string_view heroKey);
  /// "knight_fire 5 30 true 2": stars, level, ascended and rank.
  static std::shared_ptr<Character> factoryFromHeroString(std::string_view heroString);
  struct Growth {
    std::int32_t stars = 1;
    std::int32_t level = 1;
    std::int32_t rank = 1;
    bool ascended = false;
  };
  static std::shared_ptr<Character> factoryBaseCharacterWithLevel(std::string_view baseXMLName, const Growth& growth,
                                                                  const QxGukey& uniqueID = {});
  std::shared_ptr<BattleEntity> Clone() const override;
  JsonObject ToJson() const;
  JsonObject ToJsonWithoutEquipment() const;

  /// Takes over what the server says now.
  void updateFromInventoryItem(const QxItem_HeroItem& item);
  void updateFromServerXpMessage(const QxHero_XpUpdateMessage& message);
  void ResetToDefault();
  std::int32_t prevLevel = 0;  ///< before the last update
  std::int32_t prevStars = 0;

  const QxGukey& OwnerGukey() const { return ownerGukey_; }
  void SetOwnerGukey(const QxGukey& owner);
  bool NotOwnedByLocalPlayer() const;

  // --- levels and ranks; what depends on no hero stands in `HeroTables` ---
  std::int32_t Level() const override;
  /// What an amount of experience would give, up to the most for its stars.
  std::int32_t GetLevelForXp(std::int64_t xp) const;
  std::int32_t getLevelAfterAddingXp(std::int64_t added, std::int64_t* xpIntoLevel = nullptr) const;
  std::int64_t getXpMaxForCurrentLevel() const;
  std::int32_t GetMaxLevelForStars() const;
  bool isLevelMaxLevel(std::int32_t level) const { return level >= GetMaxLevelForStars(); }
  bool IsMaxLevel() const { return isLevelMaxLevel(Level()); }
  bool isMaxStar() const;
  bool isMaxRank() const;
  bool isRankUnlocked() const { return Rank > 1 || (IsMaxLevel() && isMaxStar()); }
  std::int64_t GetMaxRankXPForRank() const;
  bool IsMaxRankXP() const { return RankXP >= GetMaxRankXPForRank(); }

  // --- fusion and ascension ---
  /// What it gives to who takes it in.
  std::int32_t GetSacrificeXP(float bonus) const;
  std::int32_t SacrificeXPForFusion(const Character& receiver, float bonus) const;
  static std::string GetFuseOfferID(const Character& target, const Character& material);
  static std::string GetTrainOfferID(const Character& target, const Character& material);
  static std::string GetRankupOfferID(std::int32_t rankFrom);
  std::int32_t getAscensionLevelForStat(StatType stat) const;
  static std::int32_t getMaxAscensionLevelForStat();
  bool CanLocalPlayerAffordAscension() const;
  bool CanLocalPlayerAffordAStatAscension() const;

  // --- skills ---
  std::int32_t GetMaxAbilityUpgrades(std::int32_t abilityIndex) const;
  std::int32_t GetCurrentAbilityUpgrades() const;  ///< of all that are its own, as what follows
  std::int32_t GetTotalAbilityUpgrades() const;
  std::int32_t SkillupsLeft() const;
  bool isMaxSkilled(std::int32_t abilityIndex) const;
  bool isMaxSkilled() const;
  bool hasBeenSkilledAtleastOnce() const;
  Ability* getLeaderAbility() const;
  bool HasNaturalLeaderSkill() const;
  Ability* GetArtifactAbility() const;
  std::vector<Ability*> getEquipmentAbilities() const;
  std::vector<Ability*> getJewelAbilities() const;

  // --- equipment ---
  bool HasLoadedEquipment() const { return hasLoadedEquipment_; }
  void SetNeedsToLoadEquipment() { hasLoadedEquipment_ = false; }
  const std::vector<std::shared_ptr<Equipment>>& GetEquipment() const;
  std::shared_ptr<Equipment> getEquipmentInSlot(QxEquipment_SlotType slot) const;
  std::int32_t GetEquipmentCount() const;
  /// Null empties the slot.
  void equipEquipment(std::shared_ptr<Equipment> piece, QxEquipment_SlotType slot, bool shouldReloadAbilities);
  void updateEquipment(std::span<const QxEquipment_EquipmentSlot> equippedSlots);
  /// Fetches the pieces of those that are known by their ids only, then calls back.
  static void LoadEquipmentIfNeeded(std::vector<std::shared_ptr<Character>> characters, std::function<void()> onLoaded);
  bool CanEquipItem(const Equipment& piece) const;
  std::int32_t GetPowerScore() const override;

  // --- names and kinds ---
  /// The key of its name, also of a form that it does not have yet.
  std::string GetName(bool forceAscended = false, bool forceUnascended = false) const;
  std::string LocalizedName() const;
  std::string localizedClassName() const;
  std::string GetLocalizedElementName() const { return GetLocalizedElementName(Element); }
  static std::string GetLocalizedElementName(ElementType element);
  std::string heroTypeStr() const;
  std::string heroSubTypeStr() const;
  bool IsReleased() const;
  bool IsSpiritHero() const { return Element == ElementType::Shadow || Element == ElementType::Ethereal; }
  bool IsMortalHero() const { return Element <= ElementType::Dark; }
  /// The barracks in which it takes room.
  QxItem_InventoryType ActiveInventoryType() const {
    return IsSpiritHero() ? QxItem_InventoryType::HeroShadowEthereal : QxItem_InventoryType::HeroRegular;
  }
  bool IsUsableInCombat() const override;

  // --- enemies: numbers of a stage, a node or a raid's floor ---
  std::map<std::string, float, std::less<>> statModOverrides;
  void applyNPCStatMods(std::int32_t nodeLevel);
  void applyNPCStatMods_FromCSVData(const Row& row);
  bool meetsOrExceedsTemplate(const Character& other) const;

 protected:
  void AddGrowthStats(StatPart::Source source, StatSums& sums) const override;
  float DefaultBase(StatType stat) const override;
  void OnReloadAbilities(std::int32_t nextIndex) override;
  void OnMissionBegin() override;

 private:
  Character(std::string_view baseXMLName, const QxGukey& uniqueID) : BattleEntity(baseXMLName, uniqueID) {}
  void RefreshSetBonuses();
  void ReportUnlessEquipmentIsLoaded(const char* what) const;
  enum class StatModType;
  void applyNPCStatMod_Singular(StatType stat, float mod, StatModType type);

  QxGukey ownerGukey_;
  std::map<StatType, std::int32_t> statAscensionCount_;
  std::vector<std::shared_ptr<Equipment>> equipment_;
  std::vector<QxEquipment_EquipmentSlot> unloadedEquipment_;
  bool hasLoadedEquipment_ = true;
  bool hasArtifactInSummary_ = false;
  mutable std::int64_t levelXP_ = -1;  // for which the level was worked out
  mutable std::int32_t levelStars_ = 0;
  mutable std::int32_t level_ = 1;
};

}  // namespace corvane
