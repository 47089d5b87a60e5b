#include "features/worldmap/story/StoryScreen.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/story/StoryRegionView.h"

namespace corvane {

void StoryScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("storyRegionView", storyRegionView_);
}

void StoryScreen::BeginScreen() {
  const auto& regions = LocalPlayer().Get<WorldMap>().ActiveStoryRegions();
  if (!regions.empty()) storyRegionView_->Init(regions.back());
}

void RegisterWorldMap() {
  engine::Templates::Register<StoryScreen>("Story");
  engine::Templates::Register<RaidStartDialogController>("RaidStart");
  engine::Templates::Register<RaidScreenController>("Raid");
  HudRows::Add({.order = -1, .icon = "HudStory", .opens = "Story"});
}

}  // namespace corvane
