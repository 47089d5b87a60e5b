#include "features/worldmap/RegisterWorldMap.h"

#include "engine/Templates.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/raids/MultiRaidBillboard.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/board/AirshipCounter.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/MapNotifications.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/StoryRegionController.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/board/WorldMapInputHandler.h"
#include "features/worldmap/board/WorldMapScreenController.h"
#include "features/worldmap/board/WorldPlane.h"

namespace corvane {

void RegisterWorldMap() {
  using engine::Templates;
  Templates::Component<AirshipCounter>("AirshipCounter");
  Templates::Component<FestivalWidget>("FestivalWidget");
  Templates::Component<Floating>("Floating");
  Templates::Component<MultiRaidBillboard>("MultiRaidBillboard");
  Templates::Component<NotificationsHandler>("NotificationsHandler");
  Templates::Component<ParallaxLayer>("ParallaxLayer");
  Templates::Component<RiftUnlockController>("RiftUnlockController");
  Templates::Component<RiftZone>("RiftZone");
  Templates::Component<SimpleRegionBillboard>("SimpleRegionBillboard");
  Templates::Component<StoryRegionController>("StoryRegionController");
  Templates::Component<WorldMapBoard>("WorldMapBoard");
  Templates::Component<WorldMapInputHandler>("WorldMapInputHandler");
  Templates::Component<WorldPlane>("WorldPlane");
  Templates::Register<RiftRegionBillboard>("RiftRegionBillboard");
  Templates::Register<WorldMapScreenController>("WorldMap");
  Templates::Register<MapUnlockDialog>("MapUnlockDialog");
  Templates::Register<RaidScreenController>("Raid");
  Templates::Register<RaidStartDialogController>("RaidStart");
  MapNotifications::Register();
}

}  // namespace corvane
