#include "account/ClientAccountData.h"
#include "engine/ui/Canvas.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/quests/QuestConvoDialogController.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "features/store/StorePresenter.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialElements.h"
#include "features/tutorial/TutorialGameCommands.h"
#include "features/tutorial/TutorialItemRewardDialog.h"
#include "features/tutorial/TutorialManager.h"
#include "features/worldmap/board/MapNotifications.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/story/StoryRegionView.h"
#include "features/worldmap/story/events.h"
#include "foundation/NumberText.h"
#include "ui/CameraService.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;

namespace {

/// Returns the current screen if scripts can control it, otherwise null.
IGuidedScreen* GuidedScreen() { return dynamic_cast<IGuidedScreen*>(ScreenDirector::Director().CurrentScreen()); }

void FocusOnHero(const std::string& heroID) {
  IGuidedScreen* screen = heroID.empty() ? nullptr : GuidedScreen();
  if (screen) screen->FocusOnCharacter(heroID);
}

/// Opens a dialog. The script waits until it is closed, for whatever reason.
template <class Dialog>
void PushDialogFor(TutorialInstance& run, const char* key, TapShieldType shield, std::function<void(Dialog&)> fill) {
  ScreenDirector::Director().PushDialogWithKey(key,
                                               Bound(run.held.get(),
                                                     [held = run.held.get(), fill = std::move(fill)](Dialog& dialog) {
                                                       held->dialog = &dialog;
                                                       fill(dialog);
                                                     }),
                                               shield);
}

bool HasClosed(const TutorialInstance& run) { return run.held->dialog && !*run.held->dialog; }

}  // namespace

// --- elements of screens ---

void TutorialCommand_HideUIElement::Describe(Fields& f) { f("id", id); }
Outcome TutorialCommand_HideUIElement::SetActive(bool active) const {
  for (const std::string& name : id)
    if (auto* element = findUIElementInSceneByName(name, {.allowWildcard = true, .allowInactive = true}))
      element->SetActive(active);
  return Outcome::Done;
}

void TutorialCommand_ModifyMissionLaunch::Describe(Fields& f) {
  f("clearprepopulatedheroes", clearPrePopulatedHeroes);
  f("hideCombatArrows", hideCombatArrows);
  f("focusheroid", focusHeroID);
}
Outcome TutorialCommand_ModifyMissionLaunch::Execute(TutorialInstance&) const {
  TutorialManager::Instance().SetMissionLaunch(clearPrePopulatedHeroes, hideCombatArrows);
  FocusOnHero(focusHeroID);
  return Outcome::Done;
}

void TutorialCommand_ModifySummon::Describe(Fields& f) { f("heroid", heroID); }
Outcome TutorialCommand_ModifySummon::Execute(TutorialInstance&) const {
  if (IGuidedScreen* screen = GuidedScreen()) screen->SummonNext(heroID);
  return Outcome::Done;
}

void TutorialCommand_ModifyCharacterChooser::Describe(Fields& f) { f("focusheroid", focusHeroID); }
Outcome TutorialCommand_ModifyCharacterChooser::Execute(TutorialInstance&) const {
  FocusOnHero(focusHeroID);
  return Outcome::Done;
}

// --- the map ---

void TutorialCommand_ModifyWorldMap::Describe(Fields& f) {
  f("hidestoryregiondialog", hideStoryRegionDialog);
  f("hidetemplesdialog", hideTemplesDialog);
  f("disablemapunlocknotifs", disableMapUnlockNotifs);
  f("setshopkey", setShopKey);
  f("setshopcategory", setShopCategory);
  f("setshopofferwatch", setShopOfferWatch);
  f("setstoryregionscrollindex", setStoryRegionScrollIndex);
}
Outcome TutorialCommand_ModifyWorldMap::Execute(TutorialInstance&) const {
  if (hideStoryRegionDialog) EventManager::Fire(HideStoryRegionViewMessage());
  if (!disableMapUnlockNotifs.empty())
    MapNotifications::showMapNotifs = !ParseBool(disableMapUnlockNotifs).value_or(false);
  if (!setShopKey.empty()) StoreTutorial::TutorialSetForcedShopKey(setShopKey);
  if (!setShopCategory.empty()) StoreTutorial::TutorialSetForcedShopCategory(setShopCategory);
  if (!setShopOfferWatch.empty()) StoreTutorial::TutorialSetWaitForOfferID(setShopOfferWatch);
  const auto index = ParseInteger<std::int32_t>(setStoryRegionScrollIndex);
  if (!index) return Outcome::Done;
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  if (auto* story = screen ? screen->Object().GetInChildren<StoryRegionView>() : nullptr) story->ScrollToNode(*index);
  return Outcome::Done;
}

void TutorialCommand_ModifyCamera::Describe(Fields& f) {
  f("focusobject", focusObject);
  f("focusoffscreenobject", focusOffScreenObject);
}
Outcome TutorialCommand_ModifyCamera::Execute(TutorialInstance&) const {
  const auto* element = findUIElementInSceneByName(focusObject.empty() ? focusOffScreenObject : focusObject);
  const engine::Canvas* canvas = element ? engine::Canvas::Of(*element) : nullptr;
  if (!canvas) return Outcome::Done;
  const engine::Vec2 away = element->CanvasRect().Center() - canvas->Size() * 0.5f, near = canvas->Size() * 0.1f;
  if (!focusObject.empty() || std::abs(away.x) > near.x || std::abs(away.y) > near.y)
    EventManager::Fire(CameraMoveToMessage(WorldPlane::PositionOf(*element), 0.2f));
  return Outcome::Done;
}

// --- dialogs ---

void TutorialCommand_PlayDialogSequence::Describe(Fields& f) { f("sequenceid", sequenceID); }
Outcome TutorialCommand_PlayDialogSequence::Execute(TutorialInstance& run) const {
  IgnoreCharacterTaps(true);
  PushDialogFor<QuestConvoDialogController>(run, "NPCDialog", TapShieldType::Invisible,
                                            [id = sequenceID](auto& dialog) { dialog.InitWithConvoID(id); });
  return Outcome::Blocks;
}
bool TutorialCommand_PlayDialogSequence::IsOver(TutorialInstance& run) const { return HasClosed(run); }

void TutorialCommand_ShowFakeRewards::Describe(Fields& f) {
  constexpr const char* names[][3] = {{"itemicon1", "itemname1", "itemtitle1"},
                                      {"itemicon2", "itemname2", "itemtitle2"},
                                      {"itemicon3", "itemname3", "itemtitle3"}};
  for (std::size_t i = 0; i < items.size(); ++i) {
    f(names[i][0], items[i].icon);
    f(names[i][1], items[i].name);
    f(names[i][2], items[i].title);
  }
  f("waitforbutton", waitForButton);
}
Outcome TutorialCommand_ShowFakeRewards::Execute(TutorialInstance& run) const {
  constexpr const char* key = "TutorialItemRewardDialog";
  const auto fill = [items = items](TutorialItemRewardDialog& dialog) {
    TutorialItemRewardDialog::Texts icons, names, titles;
    for (const Item& item : items) {
      if (item.icon.empty()) continue;
      icons.push_back(item.icon);
      names.push_back(item.name);
      titles.push_back(item.title.empty() ? "tutorial_fakereward_newitem" : item.title);
    }
    dialog.show(icons, names, titles);
  };
  if (waitForButton)
    PushDialogFor<TutorialItemRewardDialog>(run, key, TapShieldType::Show, fill);
  else
    ScreenDirector::Director().PushDialogWithKey(key, fill);
  return waitForButton ? Outcome::Blocks : Outcome::Done;
}
bool TutorialCommand_ShowFakeRewards::IsOver(TutorialInstance& run) const { return HasClosed(run); }

void TutorialCommand_ShowQuestInfo::Describe(Fields& f) {
  f("questid", questID);
  f("herorescue", heroRescue);
}
Outcome TutorialCommand_ShowQuestInfo::Execute(TutorialInstance&) const {
  if (questID.empty()) return Outcome::Done;
  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(questID);
  // Dialogs that appear at the same time, such as a new level, come first.
  if (!quest || ScreenDirector::Director().CurrentDialog()) return Outcome::Again;
  if (heroRescue.empty())
    StoryQuestSummaryDialog::PushQuestDialog(quest);
  else
    HeroRescueDialogController::PushHeroRescueDialog(heroRescue);
  return Outcome::Done;
}

}  // namespace corvane
