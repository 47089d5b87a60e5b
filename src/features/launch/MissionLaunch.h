#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "account/HeroRequirements.h"
#include "account/TeamType.h"
#include "battle/flow/MissionType.h"
#include "foundation/QxGukey.h"

namespace corvane {

class BattleEntity;
struct MissionXML;
enum class BusyContext : std::int32_t;

/// For each stage, the positions of the enemies in the order of attack. Empty if the AI decides.
using AttackOrders = std::vector<std::vector<std::int32_t>>;

/// The player's choices on a launch screen.
struct MissionLaunchScreenResult {
  std::int32_t raidAmount = 0;  ///< 0: a battle
  bool confirmed = true;
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;  ///< in the order of their slots, including friends' heroes
  std::vector<QxGukey> allyHeroIDs;      ///< only the friends' heroes
  QxGukey selectedAirshipID;
  AttackOrders stageAttackOrders;
};

/// Describes a launch screen:
///
///   Director().PushScreenWithKey("MissionLaunch", [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
struct MissionLaunchSetup {
  MissionType type = MissionType::Battle;
  BusyContext context{};
  std::shared_ptr<const MissionXML> mission;
  std::string title;  ///< localised; empty for the screen's default title
  std::string itemDropsKey;
  std::string missionHelpKey;
  std::int32_t nodeLevel = 1;
  std::int32_t enemyRankModifier = 1;  ///< 2 creates bronze enemies
  bool needsAirship = true;
  std::int32_t currencyCost = 0;
  std::vector<QxGukey> initialIDs;
  AttackOrders initialAttackOrders;
  /// Returns the heroes in this list who would earn no experience.
  std::function<std::vector<std::shared_ptr<BattleEntity>>(const std::vector<std::shared_ptr<BattleEntity>>&)>
      noXPCheck;
  HeroRequirements heroRequirements;
  std::unordered_map<QxGukey, float> characterHealthFractions;
  bool characterHealthBarsEnabled = false;
  bool isRaidable = false;
  std::int32_t targetPowerScore = 0;  ///< strength against which a defence is rated
  std::function<void(const MissionLaunchScreenResult&)> onResult;
};

/// Interface of all launch screens.
class MissionLaunchScreen {
 public:
  virtual ~MissionLaunchScreen() = default;
  virtual void Initialize(MissionLaunchSetup setup) = 0;
};

}  // namespace corvane
