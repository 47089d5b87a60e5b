#include "features/worldmap/board/WorldMapScreenController.h"
#include "features/quests/QuestDialogController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Tween.h"
#include "features/notifications/NotificationsManager.h"
#include "features/notifications/SystemMessageManager.h"
#include "features/outpost/OutpostScreenController.h"
#include "features/raids/RaidScreenController.h"
#include "features/store/StorePresenter.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/board/StoryRegionController.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/rifts/RiftExploreDialogController.h"
#include "features/worldmap/rifts/events.h"
#include "features/worldmap/story/StoryRegionView.h"
#include "features/worldmap/story/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "protocol/equipment.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

WorldMapBoard* Board() { return WorldMapBoard::Kept().Get<WorldMapBoard>(); }

/// Tutorials wait for this signal.
void SignalStoryView() { EventManager::Fire(TutorialSignal(TutorialSignal::Kind::CodeSignal, "storyregiondialog")); }

}  // namespace

void WorldMapScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  using enum engine::Need;
  bind("storyRegionView", storyRegionView);
  bind("storyPanel", storyPanel_, Optional);
  bind("riftExploreView", riftExploreView, Optional);
  bind("currencies", currencyHudController_, Optional);
  bind.Action(
      "OnHideStoryRegionView", [this] { HideStory(); }, Optional);
}

// --- board ---

void WorldMapScreenController::BeginScreen() {
  Services::Get<CameraService>().LookAtBoard();
  HideStory();
  SafeSetActive(riftExploreView, false);
}

/// Releases pictures of other screens when the player returns to the map. Only occasionally, because they must be
/// loaded again.
engine::Routine WorldMapScreenController::ForgetOldPictures() {
  co_await engine::RealSeconds(1);  // until the last screen has faded out
  const double now = engine::Driver::Current().UnscaledTime();
  auto* sprites = Services::Find<SpriteLoaderManager>();
  if (now < forgetsAt_ || !sprites) co_return;
  forgetsAt_ = now + secondsOfPictures;
  sprites->ForgetUnused();
}

void WorldMapScreenController::ScreenDidAppear() {
  StopRoutines();
  Run(ForgetOldPictures());
  WorldMapBoard::Kept().Load(Bound(this, [this] {
    if (ActiveAndEnabled() && Director().CurrentScreen() == this) ShowBoard();
  }));

  WhileShown<ShowStoryRegionViewMessage>([this](const auto& message) {
    if (ShowStory(message.storyKey)) SignalStoryView();
  });
  WhileShown<HideStoryRegionViewMessage>([this](const auto&) { HideStory(); });
  WhileShown<ShowAndPlayStoryMessage>([this](const auto& message) {
    if (message.nodeKey.empty()) return;
    StoryRegionView* view = ShowStory(message.regionKey);
    if (!view) return;
    view->PlayMission(message.nodeKey);
    SignalStoryView();
  });
  WhileShown<ShowRegionExploreViewMessage>([this](const auto& message) {
    if (!riftExploreView) return;
    SafeSetActive(riftExploreView, true);
    riftExploreView->SetRegion(message.region);
  });
  WhileShown<WorldMapUpdatedMessage>([](const auto&) { EventManager::Fire(RefreshBoardMessage()); });
  if (currencyHudController_) currencyHudController_->LoadScrollPosition();
  Run(WatchContent());
}

/// New content requires a new login, which does no harm on the map.
engine::Routine WorldMapScreenController::WatchContent() {
  const auto isOld = [] {
    return Session::Current().HasLocalPlayer() && LocalPlayer().Get<SystemMessageManager>().HasNewerContent();
  };
  while (!isOld()) co_await engine::RealSeconds(1);
  Session::Current().ShowNeedsAssetBundleUpdate();
}

void WorldMapScreenController::ShowBoard() {
  WorldMapBoard::Kept().Show(true);
  EventManager::Fire(RefreshBoardMessage());
  auto& notifs = LocalPlayer().Get<ClientNotificationsManager>();
  notifs.ClearNotifsWithTypes({typeid(ShowPanelTimesEvent)});
  // An exploration that was just sent must stay in view.
  if (!riftExploreView || !riftExploreView->ActiveAndEnabled())
    notifs.AddNotif(std::make_shared<ShowPanelTimesEvent>());
  OutpostScreenController::Kept().Load();  // loads it before it is needed
}

template <class Event, class Handler>
void WorldMapScreenController::WhileShown(Handler handler) {
  whileShown_.push_back(EventManager::Listen<Event>(std::move(handler)));
}

void WorldMapScreenController::ScreenWillDisappear() {
  if (currencyHudController_) currencyHudController_->SaveScrollPosition();
  StopRoutines();
  WorldMapBoard::Kept().Show(false);
  whileShown_.clear();
}

bool WorldMapScreenController::OnBackButtonClicked() {
  if (riftExploreView && riftExploreView->ActiveAndEnabled()) {
    SafeSetActive(riftExploreView, false);
    return true;
  }
  if (storyRegionView && storyRegionView->ActiveAndEnabled()) {
    HideStory();
    return true;
  }
  return ScreenController::OnBackButtonClicked();
}

// --- panels ---

StoryRegionView* WorldMapScreenController::ShowStory(const std::string& storyKey) {
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(storyKey);
  if (!region || !storyRegionView) return nullptr;
  SafeSetActive(riftExploreView, false);  // it would cover the island that a link leads to
  SafeSetActive(storyPanel_, true);
  SafeSetActive(storyRegionView, true);
  storyRegionView->Init(region);
  storyRegionView->Object().ForEachInChildren<engine::TweenAnimation>(
      [](engine::TweenAnimation& animation) { animation.GetTween().Restart(); });
  return storyRegionView.Get();
}

void WorldMapScreenController::HideStory() {
  SafeSetActive(storyRegionView, false);
  SafeSetActive(storyPanel_, false);
}

// --- links ---

struct WorldMapScreenController::Subscene {
  struct Link {
    WorldMapScreenController& map;
    const std::string& extraData;
    const std::function<void()>& onDone;

    void Done() const {
      if (onDone) onDone();
    }
    void Push(const char* screenKey) const { ScreenDirector::Director().PushScreenWithKey(screenKey, Whole()); }
    /// Returns `onDone`, or a function that does nothing.
    std::function<void()> Whole() const {
      return onDone ? onDone : [] {};
    }
    void Tap(WorldMapBoard::Place WorldMapBoard::*place) const {
      if (WorldMapBoard* board = Board(); board && board->*place) (board->*place)->OnClick();
      Done();
    }
  };
  std::string_view id;
  void (*open)(const Link& link);
};

namespace {

void TellThatRiftsAreClosed() {
  const GameData& data = GameData::Current();
  const Row region = data.storyRegionData.Find(data.gameDefs.GetOr("hero_event_unlockedStoryKey", ""));
  TellPlayer("worldmap_heroevent_locked", Localized("worldmap_temple_defeat_to_unlock",
                                                    {region ? Localized(region.GetOr("title", "")) : std::string()}));
}

}  // namespace

const WorldMapScreenController::Subscene WorldMapScreenController::subscenes[] = {
    {"temples", [](const auto& link) { link.Tap(&WorldMapBoard::elementalTemplesController); }},
    {"dungeons", [](const auto& link) { link.Tap(&WorldMapBoard::equipmentDungeonController); }},
    {"lostdungeon", [](const auto& link) { link.Tap(&WorldMapBoard::lostDungeonController); }},
    {"heroevent", [](const auto& link) { link.Tap(&WorldMapBoard::heroEventRegionsCtrl); }},
    {"herovault", [](const auto& link) { link.Tap(&WorldMapBoard::heroVaultRegionsCtrl); }},
    {"POTA", [](const auto& link) { link.Tap(&WorldMapBoard::potaController); }},
    {"war", [](const auto& link) { link.Tap(&WorldMapBoard::guildWarController); }},
    {"coop", [](const auto& link) { link.Tap(&WorldMapBoard::coopController); }},
    {"corvaneraid", [](const auto& link) { link.Tap(&WorldMapBoard::corvaneRaidRegionController); }},
    {"gemmine",
     [](const auto& link) {
       const WorldMapBoard* board = Board();
       if (!board || !board->mineRegionController) {
         TellPlayer("worldmap_mine_title", "worldmap_mine_inactive");
       } else if (link.extraData == "show") {  // only its place on the map
         EventManager::Fire(HideStoryRegionViewMessage());
         MapUnlockDialog::ShowFor(board->mineRegionController->Object(), Localized("worldmap_mine_title"));
         return link.Done();
       }
       link.Tap(&WorldMapBoard::mineRegionController);
     }},
    {"herorift",
     [](const auto& link) {
       const WorldMapBoard* board = Board();
       const auto rifts = board ? board->ControllersForRegionKey(link.extraData, true) : std::vector<SpawnedRegion*>();
       rifts.empty() ? TellThatRiftsAreClosed() : rifts.front()->onButtonClicked();
       link.Done();
     }},
    {"region",
     [](const auto& link) {
       const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(link.extraData);
       if (region && region->raidTask()) RaidScreenController::ShowRaidsOf({region->raidTask()});
       if (!region || region->raidTask()) return link.Done();
       link.map.Run(link.map.MoveToAndOpenDialog(link.extraData, link.onDone));
     }},
    {"quest",
     [](const auto& link) {
       ScreenDirector::Director().PushDialogWithKey(
           "Quests", [tab = link.extraData, done = link.Whole()](QuestDialogController& log) {
             log.SetInitialTab(tab);
             done();
           });
     }},
    {"store", [](const auto& link) { PresentStore("Gem", link.extraData, link.Whole()); }},
    {"arena", [](const auto& link) { link.Push("Arena"); }},
    {"equipment",
     [](const auto& link) {
       ScreenDirector::Director().PushScreenWithKey(
           "Equipment", [heroID = link.extraData, done = link.Whole()](IEquipmentScreen& screen) {
             const auto hero = QxGukey::IsGukey(heroID) ? LocalPlayer().getHeroByID(QxGukey(heroID), true) : nullptr;
             screen.InitializeEquipmentScreen(hero, QxEquipment_SlotType::none);
             done();
           });
     }},
    {"friends",
     [](const auto& link) {
       ScreenDirector::Director().PushScreenWithKey("Friends");
       link.Done();
     }},
    {"duelinghall",
     [](const auto& link) {
       ScreenDirector::Director().PushScreenWithKey("DuelingHall");
       link.Done();
     }},
};

void WorldMapScreenController::NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                                                  std::function<void()> onDone) {
  for (const Subscene& subscene : subscenes)
    if (subscene.id == subsceneID) return subscene.open({*this, extraData, onDone});
}

engine::Routine WorldMapScreenController::MoveToAndOpenDialog(std::string storyRegionKey,
                                                              std::function<void()> onDone) {
  const WorldMapBoard* board = Board();
  if (!board || !board->GetStoryRegionController(storyRegionKey)) co_return;
  co_await engine::Seconds(MapUnlockDialog::MAP_UNLOCK_MOVE_SPEED);
  EventManager::Fire(ShowStoryRegionViewMessage(std::move(storyRegionKey)));
  if (onDone) onDone();
}

}  // namespace corvane
