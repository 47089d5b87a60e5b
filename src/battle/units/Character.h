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

/// A hero of any player, or an enemy defined by a stage. Battles use clones.
class Character final : public BattleEntity {
 public:
  // --- creation; unknown heroes are reported and give null ---
  static std::shared_ptr<Character> fromInventoryItem(const QxItem_HeroItem& item);
  static std::shared_ptr<Character> FactoryFromJson(const JsonObject& json);
  /// Takes "knight_fire", or "knight_fire_a" for the ascended form.
  static std::shared_ptr<Character> FromHeroKey(std::string_view heroKey);
  /// Takes "knight_fire 5 30 true 2": stars, level, ascended, rank.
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

  /// Updates the values from the server.
  void updateFromInventoryItem(const QxItem_HeroItem& item);
  void updateFromServerXpMessage(const QxHero_XpUpdateMessage& message);
  void ResetToDefault();
  std::int32_t prevLevel = 0;  ///< before the last update
  std::int32_t prevStars = 0;

  const QxGukey& OwnerGukey() const { return ownerGukey_; }
  void SetOwnerGukey(const QxGukey& owner);
  bool NotOwnedByLocalPlayer() const;

  // --- levels and ranks; `HeroTables` has the general rules ---
  std::int32_t Level() const override;
  /// Returns the level for an amount of experience, limited by its stars.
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
  /// Returns the experience that it gives to another hero in a fusion.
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
  std::int32_t GetCurrentAbilityUpgrades() const;  ///< this and the next ones include all of its own abilities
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
  /// Loads missing equipment of these heroes, then calls back.
  static void LoadEquipmentIfNeeded(std::vector<std::shared_ptr<Character>> characters, std::function<void()> onLoaded);
  bool CanEquipItem(const Equipment& piece) const;
  std::int32_t GetPowerScore() const override;

  // --- names and types ---
  /// Returns the text key of its name. Can also return that of the other form.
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
  /// The type of barracks that stores it.
  QxItem_InventoryType ActiveInventoryType() const {
    return IsSpiritHero() ? QxItem_InventoryType::HeroShadowEthereal : QxItem_InventoryType::HeroRegular;
  }
  bool IsUsableInCombat() const override;

  // --- enemies: values of the stage, node or raid floor ---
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
  mutable std::int64_t levelXP_ = -1;  // the experience for which the level was calculated
  mutable std::int32_t levelStars_ = 0;
  mutable std::int32_t level_ = 1;
};

}  // namespace corvane
