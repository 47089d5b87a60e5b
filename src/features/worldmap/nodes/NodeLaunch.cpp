#include "features/worldmap/nodes/NodeLaunch.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "protocol/item.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

bool NodeLaunch::CheckRequirements(const BaseRiftRegion& region, bool mayBringMortals, bool mayBringSpirits) {
  if (region.raidTask()) {
    TellPlayer("worldmap_error", "worldmap_battle_raid_ongoing");
    return false;
  }
  if (!CheckAndBuyInventoryCapacity({.mortalHeroes = mayBringMortals, .spiritHeroes = mayBringSpirits})) return false;
  if (LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty()) {
    CorvaneDialogPresenter::ShowOutOfAirships();
    return false;
  }
  return true;
}

bool NodeLaunch::CheckAndBuyInventoryCapacity(Room wanted) {
  const auto* tutorials = Services::Find<RunningTutorials>();
  if (tutorials && tutorials->IgnoresInventoryCheck()) return true;
  const InventoryData& inventory = LocalPlayer().GetInventoryData();
  using enum QxItem_InventoryType;
  // Only the first full storage is reported.
  const std::pair<QxItem_InventoryType, std::int32_t> kinds[] = {{HeroShadowEthereal, wanted.spiritHeroes},
                                                                 {Equipment, wanted.equipment},
                                                                 {Jewel, wanted.jewels},
                                                                 {HeroRegular, wanted.mortalHeroes}};
  for (const auto& [type, count] : kinds) {
    if (count < 1 || inventory.HasSufficientInventoryCapacity(type, count)) continue;
    BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(type, count, nullptr);
    return false;
  }
  return true;
}

void NodeLaunch::LoadMission(const std::string& missionFileName, OnMission onMission) {
  Definitions::LoadMissionXMLs({missionFileName}, [onMission = std::move(onMission)](const std::string& file, auto) {
    onMission(Definitions::Load<MissionXML>(file));
  });
}

void NodeLaunch::Open(const BaseRiftRegion& region, const std::string& nodeKey, const std::string& missionFileName,
                      const std::string& attackOrderID, MissionLaunchSetup setup,
                      std::function<void(const MissionLaunchScreenResult&)> onConfirmed) {
  const NodeTypeData type = NodeTypeData::Of(nodeKey);
  setup.context = BusyContext::RiftExploreMission;
  setup.title = Localized(type.TitleKey);
  setup.itemDropsKey = type.ItemDropsType;
  setup.initialIDs = region.lastUsedTeam();
  setup.initialAttackOrders = LastUsedTeamManager::GetLastUsedAttackOrder(attackOrderID);
  setup.onResult = [=, onConfirmed = std::move(onConfirmed)](const MissionLaunchScreenResult& launch) {
    if (launch.confirmed) {
      LastUsedTeamManager::SetLastUsedAttackOrder(attackOrderID, launch.stageAttackOrders);
      onConfirmed(launch);
    } else if (!launch.confirmFailReasonStr.empty()) {
      Logger::Error("Cannot launch a node's battle", Logger::LocalAndRemote,
                    {{"confirmFailReasonStr", launch.confirmFailReasonStr}});
      TellPlayer("worldmap_error", launch.confirmFailReasonStr);
    }
  };
  LoadMission(missionFileName, [setup = std::move(setup)](const auto& mission) mutable {
    if (!mission) return TellPlayer("worldmap_error", "missionload_failed");
    setup.mission = mission;
    ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                                 [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
  });
}

}  // namespace corvane
