#include "journeys/Hands.h"

#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "features/festivals/EventActions.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/store/StoreOfferCell.h"
#include "features/tutorial/Pupil.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialManager.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/performance.h"
#include "realm/game/Offers.h"
#include "session/Session.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

using engine::SceneObject;

/// Taps or holds the object. Scrolls to it if necessary.
bool TouchOn(SceneObject& object, bool isHeld) {
  const auto touch = isHeld ? engine::Touch::Hold : engine::Touch::ClickOn;
  if (touch(object)) return true;
  auto* list = object.GetInParents<engine::ScrollView>();
  if (!list) return false;
  const engine::Vec2 way = object.CanvasRect().Center() - list->Object().CanvasRect().Center();
  list->ScrollTo(list->Scrolled() + engine::Vec2{way.x, -way.y});
  engine::Driver::Current().RunFor(0.1);
  return touch(object);
}

/// Touches the first visible object with that name or path that can be reached.
bool TouchShown(const SceneObject& in, std::string_view path, bool isHeld) {
  const std::string_view name = path.substr(0, path.find('/'));
  for (SceneObject* child : in.Children()) {
    if (!child->ActiveSelf()) continue;
    if (child->Name() == name &&
        (name == path ? TouchOn(*child, isHeld) : TouchShown(*child, path.substr(name.size() + 1), isHeld)))
      return true;
    if (TouchShown(*child, path, isHeld)) return true;
  }
  return false;
}

/// Selects the next hero with that key. Returns true even if all of them are selected already, since the last team is
/// offered again.
bool ChooseHero(const SceneObject& screen, std::string_view key) {
  bool isChosen = false;
  screen.ForEachInChildren<CharacterChooserScrollViewController>([&](CharacterChooserScrollViewController& list) {
    if (!list.Object().ActiveInTree() || isChosen) return;
    std::shared_ptr<Character> next;
    for (const auto& hero : list.GetDisplayedCharacters()) {
      if (hero->BaseXMLName != key) continue;
      isChosen = true;
      if (!next && std::ranges::count(list.SelectedCharacterIDs(), hero->uniqueID) == 0) next = hero;
    }
    if (next) list.SelectCharacter(next, true);
  });
  return isChosen;
}

bool ClickOnOffer(const SceneObject& screen, std::string_view id) {
  SceneObject* found = nullptr;
  screen.ForEachInChildren<StoreOfferCell>([&](StoreOfferCell& cell) {
    if (cell.Object().ActiveInTree() && cell.Offer().offerID == id) found = &cell.Object();
  });
  return found && engine::Touch::ClickOn(*found);
}

void Open(const std::string& screenKey) {
  ScreenDirector& director = ScreenDirector::Director();
  director.LoadScreen(screenKey, [&](ScreenController& screen) {
    if (auto* dialog = dynamic_cast<ScreenDialogController*>(&screen))
      director.PushDialog(*dialog);
    else
      director.PushScreen(screen);
  });
}

void Teach(const std::string& lesson) {
  BuildConfig::Set("FORCE_NO_TUTORIAL", false);
  TutorialManager::Instance().PlayTutorial(lesson);
  BuildConfig::Set("FORCE_NO_TUTORIAL", true);
}

bool TypeInto(SceneObject& screen, std::string_view field, std::string_view text) {
  const SceneObject* found = screen.Find(field);
  if (found) found->Get<engine::InputField>()->SetText(std::string(text));
  return found != nullptr;
}

bool WinBattle() {
  const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
  const bool hasBegun = battle && battle->currentlyActiveEntity;
  if (hasBegun) battle->instantWinBattle(true);
  return hasBegun;
}

/// True during the first battles of new players, which begin again after a defeat.
bool MustWin() {
  const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
  return battle && battle->IsRunning() && !BattleHost::Current().IntroTutorialsCompleted();
}

/// Steps that are often needed.
constexpr std::pair<std::string_view, std::string_view> phrases[] = {
    {"five", "@knight_light @kitewing_nature @mossback_nature @reedbow_nature @pistoleer_light"},
    {"fight", "8s win 3s continuePromptText"},
};

}  // namespace

void TakeGifts(realm::Player& player) {
  for (const realm::Offer& offer : realm::OffersOf(player.Data()))
    if (offer.category == "gifts") realm::RedeemsOf(player, offer) = offer.maxRedeems;
}

std::string Hands::Do(std::string_view place, std::string_view steps) {
  const std::string name(place.substr(place.find_first_not_of("*+#")));
  if (place.find('|') != std::string_view::npos)
    PerformAction(name);
  else if (place[0] == '*')
    Examples::Open(name);
  else if (place[0] == '+')
    Teach(name);
  else if (place[0] == '#')
    WorldMapBoard::Kept().Get()->Find(name)->Get<RiftUnlockController>()->OnClick();
  else if (!ScreenDirector::Director().IsScreenActive(name))
    Open(name);
  game.driver.RunFor(1);
  return Do(steps);
}

bool Hands::IsTap(std::string_view step) {
  constexpr std::string_view others[] = {"win", "away", "back", "five", "fight"};
  return std::isdigit(static_cast<unsigned char>(step[0])) == 0 && step[0] != '@' &&
         step.find('=') == std::string_view::npos && std::ranges::count(others, step) == 0;
}

std::string Hands::Do(std::string_view steps) {
  for (const std::string_view step : Split(steps, ' ')) {
    const auto phrase = std::ranges::find(phrases, step, [](const auto& its) { return its.first; });
    if (phrase != std::end(phrases)) {
      if (std::string missing = Do(phrase->second); !missing.empty()) return missing;
      continue;
    }
    bool isDone = false;
    // Wait for more than 10 seconds, after which requests without an answer are repeated.
    for (int i = 0; i < 120 && !(isDone = Try(step)); ++i) {
      game.driver.RunFor(0.1);
      engine::OutsideWork::AwaitOne(0.01);
    }
    if (!isDone) return std::string(step);
    game.driver.RunFor(0.5);
  }
  return {};
}

bool Hands::Try(std::string_view step) {
  SceneObject& front = game.Front();
  if (step.starts_with('@')) return ChooseHero(front, step.substr(1));
  if (step.starts_with('$')) return ClickOnOffer(front, step.substr(1));
  if (step == "win") return WinBattle();
  if (step == "away") return realm.HangUp(), true;
  if (step == "back") return engine::Touch::Press(engine::Key::Back), true;
  if (step.starts_with('?')) return Try(step.substr(1)), true;
  if (const std::size_t typed = step.find('='); typed != std::string_view::npos)
    return TypeInto(front, step.substr(0, typed), step.substr(typed + 1));
  if (const auto seconds = ParseInteger<int>(step.substr(0, step.size() - 1)); seconds && step.ends_with('s'))
    return game.driver.RunFor(*seconds), true;
  const bool isHeld = step.starts_with('!');
  const std::string_view part = step.substr(isHeld);
  if (TouchShown(front, part, isHeld)) return true;
  // The part may be on a board behind the screen, or in front of everything.
  return std::ranges::any_of(game.driver.GetScene().Roots(), [&](const SceneObject* root) {
    return root->ActiveSelf() && TouchShown(*root, part, isHeld);
  });
}

void Hands::Settle() {
  CommsManager& server = CommsManager::Instance();
  for (int i = 0; i < 80 && server.TotalInProgressRequests() > 0; ++i) game.driver.RunFor(0.5);
  bool isAnswered = false;
  server.Request(QxPerformance_PingRequest(), {}, [&](ResponseResult, auto*) { isAnswered = true; });
  game.Until([&] { return isAnswered; });
  game.driver.RunFor(1);
}

bool Hands::GetsBackToTheMap() {
  auto& director = CorvaneScreenDirector::Director();
  const ScreenDialogController* question = nullptr;  // opened or kept open by the back key
  int calm = 0;
  for (int i = 0; i < 1000 && calm < 5; ++i) {
    game.driver.RunFor(0.2);
    engine::OutsideWork::AwaitOne(0.01);
    if (!director.CurrentScreen()) return false;
    const std::string& screen = director.CurrentScreen()->ScreenKey();
    const auto* dialog = director.CurrentDialog();
    const auto* system = director.CurrentSystemDialog();
    const auto& lessons = TutorialManager::Instance();
    // A lesson for newcomers can ask others for something impossible.
    const bool isTaught = lessons.ScriptIsActive() && (i % 50 != 49 || BattleOnScreen());
    const bool isQuiet = screen == "WorldMap" && !dialog && !system && !lessons.SpotlightIsShowing() &&
                         Session::Current().LoggedIn() && !director.IsWaitingShieldActive();
    calm = isQuiet ? calm + 1 : 0;
    if (isQuiet) continue;
    if (system) {  // the program must not end
      engine::Touch::ClickOn(*system->Object().Find("CancelButton")) ||
          engine::Touch::ClickOn(*system->Object().Find("ConfirmButton"));
    } else if (dialog && dialog != question && game.Tap("CancelButton")) {
      // A lesson would choose the other button.
    } else if (const auto step = isTaught ? NextStepOfTutorial() : nullptr) {
      step();
    } else if (isTaught && !dialog) {
      // The lesson goes on soon.
    } else if (!dialog && MustWin()) {
      WinBattle();
    } else if (screen == "LoginScreen" && !dialog) {
      game.Tap("PlayButton");
    } else if (dialog && dialog == question) {
      game.Tap("ConfirmButton");
      question = nullptr;
    } else {
      engine::Touch::Press(engine::Key::Back);
      game.driver.RunFor(0.3);
      question = !dialog || director.CurrentDialog() == dialog ? director.CurrentDialog() : nullptr;
    }
  }
  return calm == 5;
}

std::string Hands::Words() {
  std::string words = game.Front().Name() + ": ";
  game.Front().ForEachInChildren<engine::Text>([&](engine::Text& text) {
    if (text.Object().ActiveInTree() && !text.GetText().empty() && words.size() < 300) words += text.GetText() + " | ";
  });
  return words;
}

std::string Hands::CanBeTapped() {
  std::string names;
  for (const SceneObject* root : game.driver.GetScene().Roots())
    root->ForEachInChildren<engine::Control>([&](engine::Control& control) {
      if (control.Object().ActiveInTree() && control.HearsPointers() && control.Object().IsInside(*root))
        names += control.Object().Parent()->Name() + '/' + control.Object().Name() + ' ';
    });
  return names;
}

}  // namespace corvane
