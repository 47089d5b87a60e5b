#include "features/tutorial/TutorialManager.h"

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "features/quests/events.h"
#include "features/store/events.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialCommands.h"
#include "features/tutorial/TutorialHighlights.h"
#include "features/tutorial/TutorialOverlay.h"
#include "features/worldmap/board/MapNotifications.h"
#include "foundation/Logger.h"
#include "foundation/TypeName.h"
#include "gamedata/Definitions.h"
#include "net/CommsManager.h"
#include "protocol/inventory.h"
#include "protocol/progression.h"
#include "protocol/quest.h"
#include "services/Telemetry.h"
#include "session/BuildConfig.h"
#include "ui/screens/LoadScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

TutorialManager::TutorialManager() {
  subscriptions_.push_back(EventManager::Listen<QuestTutorialEvent>(
      [this](const auto& event) { PlayTutorial(event.script, event.atOnce, event.questKey); }));
  subscriptions_.push_back(EventManager::Listen<TutorialSignal>([this](const auto& signal) { Count(signal); }));
  subscriptions_.push_back(
      EventManager::Listen<OfferCellIsReadyEvent>([this](const auto& ready) { OnOfferCellIsReady(ready.offerID); }));
  using TakenBack = QxInventory_TutorialInventoryChangeRollbackResponse;
  subscriptions_.push_back(CommsManager::Instance().AddServerMessageListener<TakenBack>(
      [](const TakenBack& message) { RemoveFromAccount(message.removedHeroes, message.removedEquipment); }));
}

TutorialManager& TutorialManager::Instance() {
  return static_cast<TutorialManager&>(Services::Get<RunningTutorials>());
}

void TutorialManager::ReportTutorial(const TutorialInstance& run, const std::string& event) {
  Telemetry::Track("tutorialreport",
                   {{"tutorial_name", run.scriptName}, {"tutorial_report_string", run.scriptName + "_" + event}});
}

// --- start and end ---

void TutorialManager::PlayTutorial(const std::string& resourceName, bool startImmediately, const std::string& questId) {
  if (auto script = Definitions::Load<TutorialXML>(resourceName))
    PlayTutorial(std::move(script), resourceName, startImmediately, questId);
}

void TutorialManager::PlayTutorial(std::shared_ptr<const TutorialXML> script, const std::string& name,
                                   bool startImmediately, const std::string& questId) {
  if (BuildConfig::GetBoolConfigValue("FORCE_NO_TUTORIAL")) return;
  const auto run = std::make_shared<TutorialInstance>();
  run->scriptName = name;
  run->questId = questId;
  run->tutorialXML = std::move(script);
  run->tutorialUID = nextTutorialUID_++;
  (startImmediately && !inUpdate_ ? tutorialInstances_ : addedTutorials_).push_back(run);
  ReportTutorial(*run, "BEGINTUTORIAL");
  QxProgression_TutorialStartedMessage started;
  started.tutorialName = run->scriptName;
  CommsManager::Instance().SendServerMessage(std::move(started));
  if (!running_.Running()) running_ = engine::Run(RunScripts(), this);
}

void TutorialManager::EndTutorial(const Run& run) {
  endCurrentBlockingCommand(*run);
  if (std::erase(tutorialInstances_, run) == 0) return;  // already ended by an event of another script's end
  if (tutorialInstances_.empty()) RestoreScreens();
  ReportTutorial(*run, "ENDTUTORIAL");
  QxProgression_TutorialFinishedMessage finished;
  finished.tutorialName = run->scriptName;
  CommsManager::Instance().SendServerMessage(std::move(finished));
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::TutorialComplete, run->scriptName));
  IgnoreCharacterTaps(false);
}

void TutorialManager::EndAllTutorials() {
  for (const Run& run : std::vector(tutorialInstances_)) {
    run->scriptCommandIndex = run->tutorialXML->commands.size();
    if (!inUpdate_) Logger::Guard([&] { EndTutorial(run); });
  }
  ResetOverlay();  // at once, because the caller may show a dialog
}

void TutorialManager::OnLogout() {
  for (const Run& run : tutorialInstances_) {
    run->scriptCommandIndex = run->tutorialXML->commands.size();  // the logout may come from one of these scripts
    endCurrentBlockingCommand(*run);
  }
  tutorialInstances_.clear();
  addedTutorials_.clear();
  endedTutorials_.clear();
  ResetOverlay();
  RestoreScreens();
}

/// Scripts that end early leave their changes behind.
void TutorialManager::RestoreScreens() {
  SetMissionLaunch(false, false);
  MapNotifications::showMapNotifs = true;
}

void TutorialManager::RemoveFromAccount(const std::vector<QxGukey>& heroes, const std::vector<QxGukey>& equipment) {
  for (const QxGukey& hero : heroes) LocalPlayer().removeCharacterByID(hero);
  for (const QxGukey& piece : equipment) LocalPlayer().removeEquipmentByID(piece);
}

std::vector<std::string> TutorialManager::ActiveScriptList() const {
  std::vector<std::string> names;
  for (const Run& run : tutorialInstances_) names.push_back(run->scriptName);
  return names;
}

// --- steps ---

engine::Routine TutorialManager::RunScripts() {
  while (!tutorialInstances_.empty() || !addedTutorials_.empty() || resetTutorialOverlay_) {
    co_await engine::NextFrame();
    // Quests can start scripts while the login is still in progress. Battles continue without a connection.
    if (Session::Current().LoggedIn() || BattleOnScreen()) {
      Tick(static_cast<float>(engine::Driver::Current().DeltaTime()));
      continue;
    }
    // Until the script continues, another tap on the same hero would take the first one back.
    for (const Run& run : tutorialInstances_)
      if (run->held && run->held->isReleased && !run->held->shield) {
        run->held->shield = ScreenDirector::Director().RequestWaitingShield();
        ResetOverlay();
      }
    if (TutorialOverlay* overlay = TutorialOverlay::Find();
        overlay && overlay->SpotlightIsShowing() && ScreenDirector::Director().CurrentDialog())
      overlay->StandAside();  // the dialog may lead back to the login
  }
}

void TutorialManager::Tick(float seconds) {
  inUpdate_ = true;
  if (std::exchange(resetTutorialOverlay_, false)) {
    ResetOverlay();
    overlayOwnerInstance_ = nullptr;
  }
  // A command may cause what another script waits for. That script continues at once, without counting the time again.
  do {
    wasSignalled_ = false;
    if (!StepAll(std::exchange(seconds, 0.0f))) break;
  } while (wasSignalled_);
  inUpdate_ = false;

  for (const Run& run : std::exchange(endedTutorials_, {})) Logger::Guard([&] { EndTutorial(run); });
  for (Run& run : std::exchange(addedTutorials_, {})) tutorialInstances_.push_back(std::move(run));
}

/// False during loading and battles, because a new player's lost battle is repeated and its script continues.
static bool HasLeftScreen(const TutorialInstance& run) {
  if (!run.screen || *run.screen || BattleOnScreen()) return false;
  return !dynamic_cast<LoadScreenController*>(ScreenDirector::Director().CurrentScreen());
}

bool TutorialManager::StepAll(float seconds) {
  bool anyWentOn = false;
  for (std::size_t i = 0; i < tutorialInstances_.size(); ++i) {
    const Run run = tutorialInstances_[i];
    const std::size_t before = run->scriptCommandIndex;
    try {
      UpdateInstance(*run, seconds);
    } catch (const std::exception& error) {
      // The command is tried again in each step, but its error is logged only once.
      if (!std::exchange(run->hasFailed, true))
        Logger::Exception(
            error, "Failed to update tutorial instance", Logger::LocalAndRemote,
            {{"blockingCommandType",
              run->currentBlockingCommand ? ClassName(typeid(*run->currentBlockingCommand)) : std::string("null")},
             {"tutorialUID", std::to_string(run->tutorialUID)},
             {"script", run->scriptName},
             {"questId", run->questId},
             {"commandIndex", std::to_string(run->scriptCommandIndex)}});
    }
    anyWentOn |= run->scriptCommandIndex != before;
    if (HasLeftScreen(*run)) run->scriptCommandIndex = run->tutorialXML->commands.size();
    if (run->scriptCommandIndex >= run->tutorialXML->commands.size() && !std::ranges::count(endedTutorials_, run))
      endedTutorials_.push_back(run);
  }
  return anyWentOn;
}

void TutorialManager::UpdateInstance(TutorialInstance& run, float seconds) {
  const auto& commands = run.tutorialXML->commands;
  const auto goOn = [&] {
    run.hasFailed = false;
    ++run.scriptCommandIndex;
  };
  while (run.scriptCommandIndex < commands.size()) {
    if (run.currentBlockingCommand) {
      if (!IsReleased(run, seconds)) return;
      const bool again = run.held->hasError;
      endCurrentBlockingCommand(run);
      if (!again) goOn();
      continue;
    }
    const TutorialCommandBase& command = *commands[run.scriptCommandIndex];
    if (!run.held) run.held = std::make_shared<TutorialHeld>();
    IgnoreCharacterTaps(false);
    switch (command.Execute(run)) {
      case TutorialCommandBase::Outcome::Again:
        return;
      case TutorialCommandBase::Outcome::Blocks:
        run.currentBlockingCommand = &command;
        if (run.screen || dynamic_cast<const TutorialCommand_HighlightUIElement*>(&command))
          run.screen = ScreenDirector::Director().CurrentScreen();
        return;
      case TutorialCommandBase::Outcome::Done:
        run.held = nullptr;
        goOn();
    }
  }
}

bool TutorialManager::IsReleased(TutorialInstance& run, float seconds) {
  TutorialHeld& held = *run.held;
  if (held.timer > 0) {
    held.timer = std::max(0.0f, held.timer - seconds);
    if (held.timer == 0) return true;
  }
  return held.isReleased || run.currentBlockingCommand->IsOver(run);
}

void TutorialManager::endCurrentBlockingCommand(TutorialInstance& run) {
  run.currentBlockingCommand = nullptr;
  run.held = nullptr;
  // Reset it later, because the next command may draw first.
  if (overlayOwnerInstance_ == &run) resetTutorialOverlay_ = true;
}

void TutorialManager::claimTutorialOverlayForTutorial(TutorialInstance& run) {
  if (overlayOwnerInstance_ != &run)
    for (const Run& other : tutorialInstances_)
      if (other.get() == overlayOwnerInstance_ && other->currentBlockingCommand) other->held->Release();
  overlayOwnerInstance_ = &run;
  resetTutorialOverlay_ = false;
  ResetOverlay();
}

// --- signals that scripts wait for ---

void TutorialManager::Count(const TutorialSignal& signal) {
  // Scripts pause while the game reconnects. The answer to the player's last tap may arrive before they continue.
  const auto isReleased = [](const Run& run) { return run->held && run->held->isReleased; };
  if (!inUpdate_ && std::ranges::any_of(tutorialInstances_, isReleased)) Tick(0);
  bool isAwaited = false;
  for (const Run& run : tutorialInstances_) {
    const auto* wait = dynamic_cast<const TutorialCommand_Wait*>(run->currentBlockingCommand);
    if (!wait || !wait->Counts(signal)) continue;
    std::int32_t& counter = run->held->counters[static_cast<std::size_t>(signal.kind)];
    counter = signal.kind == TutorialSignal::Kind::SelectedCharacters ? signal.number : counter + 1;
    isAwaited = true;
  }
  if (!isAwaited) return;
  wasSignalled_ = true;
  if (!inUpdate_) Tick(0);
}

void TutorialManager::OnOfferCellIsReady(const std::string& offerID) {
  for (const Run& run : tutorialInstances_) {
    const auto* wait = dynamic_cast<const TutorialCommand_Wait*>(run->currentBlockingCommand);
    if (wait && !offerID.empty() && wait->waitForStoreOffer == offerID) run->held->Release();
  }
}

}  // namespace corvane
