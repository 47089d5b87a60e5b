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

/// For each stage the places of the enemies, in the order in which they are to be attacked. Empty: the AI decides.
using AttackOrders = std::vector<std::vector<std::int32_t>>;

/// What the player has decided on a launch screen.
struct MissionLaunchScreenResult {
  std::int32_t raidAmount = 0;  ///< 0: a battle
  bool confirmed = true;
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;  ///< in the order of their places, with the friend's
  std::vector<QxGukey> allyHeroIDs;      ///< friends' heroes among them
  QxGukey selectedAirshipID;
  AttackOrders stageAttackOrders;
};

/// What a launch screen is opened for:
///
///   Director().PushScreenWithKey("MissionLaunch", [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
struct MissionLaunchSetup {
  MissionType type = MissionType::Battle;
  BusyContext context{};
  std::shared_ptr<const MissionXML> mission;
  std::string title;  ///< localised; empty: the screen's own
  std::string itemDropsKey;
  std::string missionHelpKey;
  std::int32_t nodeLevel = 1;
  std::int32_t enemyRankModifier = 1;  ///< 2 makes bronze enemies
  bool needsAirship = true;
  std::int32_t currencyCost = 0;
  std::vector<QxGukey> initialIDs;
  AttackOrders initialAttackOrders;
  /// Those of the heroes who would earn no experience here.
  std::function<std::vector<std::shared_ptr<BattleEntity>>(const std::vector<std::shared_ptr<BattleEntity>>&)>
      noXPCheck;
  HeroRequirements heroRequirements;
  std::unordered_map<QxGukey, float> characterHealthFractions;
  bool characterHealthBarsEnabled = false;
  bool isRaidable = false;
  std::int32_t targetPowerScore = 0;  ///< that a defence is rated against
  std::function<void(const MissionLaunchScreenResult&)> onResult;
};

/// Any launch screen, for who opens one.
class MissionLaunchScreen {
 public:
  virtual ~MissionLaunchScreen() = default;
  virtual void Initialize(MissionLaunchSetup setup) = 0;
};

}  // namespace corvane
