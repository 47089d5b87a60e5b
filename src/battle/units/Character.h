#pragma once

#include <map>

#include "battle/units/BattleEntity.h"
#include "protocol/hero.h"

namespace corvane {

class Equipment;
class JsonObject;

/// A hero: the player's, somebody else's, or an enemy made of a stage's definition. Battles are fought by clones.
class Character final : public BattleEntity {
 public:
  // --- made of ---
  /// What a server's record, a recorded battle or a definition says. Null when there is no such hero, which is
  /// reported.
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

  /// Takes over what the server says now.
  void updateFromInventoryItem(const QxItem_HeroItem& item);
  void updateFromServerXpMessage(const QxHero_XpUpdateMessage& message);
  void ResetToDefault();
  JsonObject ToJson() const;
  JsonObject ToJsonWithoutEquipment() const;

  const HeroData& EntityData() const { return *data_; }
  std::int32_t prevLevel = 0;  ///< before the last update
  std::int32_t prevStars = 0;

  const QxGukey& OwnerGukey() const { return ownerGukey_; }
  void SetOwnerGukey(const QxGukey& owner);
  bool NotOwnedByLocalPlayer() const;

  // --- growth ---
  std::int32_t Level() const override;
  std::int32_t LevelForXP(std::int64_t xp) const;
  static std::int64_t xpRequiredForLevelAtStars(std::int32_t level, std::int32_t stars);
  std::int32_t getLevelAfterAddingXp(std::int64_t added, std::int64_t* xpIntoLevel = nullptr) const;
  std::int64_t getXpMaxForCurrentLevel() const;
  static std::int32_t GetMaxLevelForStars(std::int32_t stars);
  bool IsMaxLevel() const;
  static std::int32_t GetMaxStars();
  bool isMaxStar() const;
  static std::int32_t getMaxRank();
  bool isMaxRank() const;
  bool isRankUnlocked() const;
  std::int64_t GetMaxRankXPForRank() const;
  std::int32_t GetMaxAbilityUpgrades(std::int32_t abilityIndex) const;
  std::int32_t GetCurrentAbilityUpgrades() const;
  std::int32_t GetTotalAbilityUpgrades() const;
  std::int32_t GetSacrificeXP(float bonus) const;
  std::int32_t SacrificeXPForFusion(const Character& receiver, float bonus) const;
  std::int32_t getAscensionLevelForStat(StatType stat) const;
  static std::int32_t getMaxAscensionLevelForStat();
  bool CanLocalPlayerAffordAscension() const;
  bool CanLocalPlayerAffordAStatAscension() const;
  bool IsAscendable() const;
  bool CanBeAscended() const { return IsAscendable() && !IsAscended; }
  bool IsReleased() const;
  bool IsSpiritHero() const { return Element == ElementType::Shadow || Element == ElementType::Ethereal; }
  bool IsUsableInCombat() const;

  // --- equipment ---
  bool HasLoadedEquipment() const { return hasLoadedEquipment_; }
  void SetNeedsToLoadEquipment() { hasLoadedEquipment_ = false; }
  const std::vector<std::shared_ptr<Equipment>>& GetEquipment() const { return equipment_; }
  std::shared_ptr<Equipment> getEquipmentInSlot(QxEquipment_SlotType slot) const;
  std::int32_t GetEquipmentCount() const;
  /// Null empties the slot.
  void equipEquipment(std::shared_ptr<Equipment> piece, QxEquipment_SlotType slot, bool shouldReloadAbilities);
  void updateEquipment(std::span<const QxEquipment_EquipmentSlot> equippedSlots);
  /// Fetches the pieces of those that are known by their ids only, then calls back.
  static void LoadEquipmentIfNeeded(std::vector<std::shared_ptr<Character>> characters, std::function<void()> onLoaded);
  bool CanEquipItem(const Equipment& piece) const;
  std::int32_t GetPowerScore() const;
  Ability* getLeaderAbility() const;

  // --- names ---
  /// The key of its name, also of a form that it does not have yet.
  std::string GetName(bool forceAscended = false, bool forceUnascended = false) const;
  std::string LocalizedName() const;
  std::string localizedClassName() const;
  std::string GetLocalizedElementName() const;
  std::string heroTypeStr() const;
  std::string heroSubTypeStr() const;

  // --- enemies: numbers of a stage, a node or a raid's floor ---
  std::map<std::string, float, std::less<>> statModOverrides;
  void applyNPCStatMods(std::int32_t nodeLevel);
  void applyNPCStatMods_FromCSVData(const Row& row);
  bool meetsOrExceedsTemplate(const Character& other) const;

 protected:
  void AddGrowthStats(StatPart::Source source, StatSums& sums) const override;
  float DefaultBase(StatType stat) const override;
  void OnReloadAbilities() override;

 private:
  Character(std::string_view baseName, const QxGukey& uniqueID);
  void RefreshSetBonuses();

  const HeroData* data_;
  std::shared_ptr<const void> dataShare_;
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
