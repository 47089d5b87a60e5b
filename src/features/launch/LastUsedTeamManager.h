#pragma once

#include <string>
#include <vector>

#include "features/launch/MissionLaunch.h"

namespace corvane {

/// Remembers on the device whom the player last sent where, and in which order enemies were to be attacked. Texts name
/// the battles: what stands before a "|" in them names a group, which can remember the team too. Main thread only.
class LastUsedTeamManager {
 public:
  /// Empty when there is none. With the fallback it may be the one of a group.
  static std::vector<QxGukey> GetLastUsedTeam(std::string ident, bool allowFallback);
  /// An empty one is forgotten.
  static void SetLastUsedTeam(std::string ident, const std::vector<QxGukey>& heroIDs, bool rollUpTeam);

  static AttackOrders GetLastUsedAttackOrder(const std::string& ident);
  static void SetLastUsedAttackOrder(const std::string& ident, AttackOrders order);

  /// What is in memory, so that it is read from the device again.
  static void Forget();
};

}  // namespace corvane
