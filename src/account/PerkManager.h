#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

namespace corvane {

class QxAccount_Perk;
class QxAccount_PerkMod;
enum class QxAccount_PerkType : std::uint8_t;

/// Bonuses from the server, such as more energy or cheaper upgrades. Active perks of the same type are added up.
class PerkManager {
 public:
  PerkManager();
  explicit PerkManager(const std::vector<QxAccount_Perk>& perks);
  PerkManager(PerkManager&&) noexcept;
  PerkManager& operator=(PerkManager&&) noexcept;
  ~PerkManager();

  /// Replaces all perks.
  void Reload(const std::vector<QxAccount_Perk>& perks);
  /// Adds to the existing perks of its type.
  void AddPerk(const QxAccount_Perk& perk);

  /// Returns 0 if there is no perk of this type.
  float getPerkData(QxAccount_PerkType type) const;
  bool hasPerk(QxAccount_PerkType type) const { return getPerkData(type) > 0; }
  /// Also returns inactive ones. Null if there is none. Valid until the perks change.
  const QxAccount_PerkMod* GetPerkModByTypeAndSource(QxAccount_PerkType type, std::string_view source) const;

  /// Returns the time until the last active perk ends, or 0 if none has an end.
  std::int64_t GetPerkExpirationInSeconds(QxAccount_PerkType type) const;
  static std::int64_t GetPerkModExpirationInSeconds(const QxAccount_PerkMod& mod);
  static bool perkModHasBegun(const QxAccount_PerkMod& mod);
  static bool perkModIsExpired(const QxAccount_PerkMod& mod);

  /// Writes to the local log.
  void DEBUG_PrintAllPerks() const;

 private:
  std::map<QxAccount_PerkType, std::vector<QxAccount_PerkMod>> mods_;
};

}  // namespace corvane
