/*
 * Keeps the bonuses of each perk type as one list of mods and adds up those in force when asked.
 * Nothing is removed when a mod expires; the time is checked on every query instead. Perks leave
 * the lists only through Reload.
 */
#include "account/PerkManager.h"

#include <algorithm>
#include <numeric>

#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "protocol/account.h"

namespace corvane {
namespace {

std::int64_t Now() { return TimeTools::GetUnixTimeStampUTC(ClientTime::CurrentTime()); }

bool IsInForce(const QxAccount_PerkMod& mod) {
  return PerkManager::perkModHasBegun(mod) && !PerkManager::perkModIsExpired(mod);
}

}  // namespace

PerkManager::PerkManager() = default;
PerkManager::PerkManager(const std::vector<QxAccount_Perk>& perks) { Reload(perks); }
PerkManager::PerkManager(PerkManager&&) noexcept = default;
PerkManager& PerkManager::operator=(PerkManager&&) noexcept = default;
PerkManager::~PerkManager() = default;

void PerkManager::Reload(const std::vector<QxAccount_Perk>& perks) {
  mods_.clear();
  for (const QxAccount_Perk& perk : perks) AddPerk(perk);
}

// Mods are appended without a check for duplicates, so a perk added twice counts twice.
void PerkManager::AddPerk(const QxAccount_Perk& perk) {
  auto& mods = mods_[perk.perkType];
  mods.insert(mods.end(), perk.mods.begin(), perk.mods.end());
}

// Mods of 0.1 and 0.05 in force and an expired one of 0.2 give 0.15.
float PerkManager::getPerkData(QxAccount_PerkType type) const {
  const auto found = mods_.find(type);
  if (found == mods_.end()) return 0;
  return std::accumulate(found->second.begin(), found->second.end(), 0.0f,
                         [](float sum, const auto& mod) { return IsInForce(mod) ? sum + mod.data : sum; });
}

const QxAccount_PerkMod* PerkManager::GetPerkModByTypeAndSource(QxAccount_PerkType type,
                                                                std::string_view source) const {
  const auto found = mods_.find(type);
  if (found == mods_.end()) return nullptr;
  // Several mods may have the same source; the one added first is returned.
  const auto mod = std::ranges::find(found->second, source, &QxAccount_PerkMod::source);
  return mod == found->second.end() ? nullptr : &*mod;
}

std::int64_t PerkManager::GetPerkExpirationInSeconds(QxAccount_PerkType type) const {
  // Also ensures that the type exists, without which at() would throw.
  if (!hasPerk(type)) return 0;
  std::int64_t latest = 0;
  // Mods without an end contribute 0. Next to one that ends in 60 seconds, the result is still 60.
  for (const QxAccount_PerkMod& mod : mods_.at(type))
    if (IsInForce(mod)) latest = std::max(latest, GetPerkModExpirationInSeconds(mod));
  return latest;
}

std::int64_t PerkManager::GetPerkModExpirationInSeconds(const QxAccount_PerkMod& mod) {
  // Times are in milliseconds and the division rounds down, so 1999 left gives 1 and 999 gives 0,
  // although the mod is still in force.
  return IsInForce(mod) && mod.expires > 0 ? (mod.expires - Now()) / 1000 : 0;
}

// A time of 0 means no limit on that side. Both limits are inclusive: a mod is in force at the
// exact moment it begins and at the one it expires.
bool PerkManager::perkModHasBegun(const QxAccount_PerkMod& mod) { return mod.begins == 0 || Now() >= mod.begins; }
bool PerkManager::perkModIsExpired(const QxAccount_PerkMod& mod) { return mod.expires != 0 && Now() > mod.expires; }

void PerkManager::DEBUG_PrintAllPerks() const {
  Logger::Log("perks");
  for (const auto& [type, mods] : mods_) {
    Logger::Log(convertToString(type));
    for (const QxAccount_PerkMod& mod : mods) Logger::Log(mod.ToString());
  }
}

}  // namespace corvane
