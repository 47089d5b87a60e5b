#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

namespace corvane {

class QxAccount_Perk;
class QxAccount_PerkMod;
enum class QxAccount_PerkType : std::uint8_t;

/// Bonuses that the server grants, such as more energy or cheaper upgrades. What is in force of one type adds up.
class PerkManager {
 public:
  PerkManager();
  explicit PerkManager(const std::vector<QxAccount_Perk>& perks);
  PerkManager(PerkManager&&) noexcept;
  PerkManager& operator=(PerkManager&&) noexcept;
  ~PerkManager();

  /// Forgets all others.
  void Reload(const std::vector<QxAccount_Perk>& perks);
  /// Joins what there is of its type.
  void AddPerk(const QxAccount_Perk& perk);

  /// 0 for a type that there is none of.
  float getPerkData(QxAccount_PerkType type) const;
  bool hasPerk(QxAccount_PerkType type) const { return getPerkData(type) > 0; }
  /// Also one that is not in force; null when there is none. Valid until the perks change.
  const QxAccount_PerkMod* GetPerkModByTypeAndSource(QxAccount_PerkType type, std::string_view source) const;

  /// Until the last one that is in force ends; 0 when none is, or none ends.
  std::int64_t GetPerkExpirationInSeconds(QxAccount_PerkType type) const;
  static std::int64_t GetPerkModExpirationInSeconds(const QxAccount_PerkMod& mod);
  static bool perkModHasBegun(const QxAccount_PerkMod& mod);
  static bool perkModIsExpired(const QxAccount_PerkMod& mod);

  /// Into the local log.
  void DEBUG_PrintAllPerks() const;

 private:
  std::map<QxAccount_PerkType, std::vector<QxAccount_PerkMod>> mods_;
};

}  // namespace corvane
