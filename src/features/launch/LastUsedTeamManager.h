#pragma once

#include <string>
#include <vector>

#include "features/launch/MissionLaunch.h"

namespace corvane {

/// Remembers on the device the team and the attack order that the player last used for a battle. Battles have text ids.
/// An id such as "group|battle" belongs to "group", which can have a team as well. Main thread only.
class LastUsedTeamManager {
 public:
  /// Returns an empty team if none is stored. With `allowFallback`, the team of a group can be returned instead.
  static std::vector<QxGukey> GetLastUsedTeam(std::string ident, bool allowFallback);
  /// An empty team deletes the entry. `rollUpTeam` also stores the team for all groups.
  static void SetLastUsedTeam(std::string ident, const std::vector<QxGukey>& heroIDs, bool rollUpTeam);

  static AttackOrders GetLastUsedAttackOrder(const std::string& ident);
  static void SetLastUsedAttackOrder(const std::string& ident, AttackOrders order);

  /// Clears the memory, so that the data is read from the device again.
  static void Forget();
};

}  // namespace corvane
