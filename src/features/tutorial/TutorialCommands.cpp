#include "features/tutorial/TutorialCommands.h"

#include "features/tutorial/TutorialGameCommands.h"
#include "features/tutorial/TutorialHighlights.h"
#include "features/tutorial/TutorialManager.h"
#include "foundation/Logger.h"

namespace corvane {

const Kinds<TutorialCommandBase> tutorialCommandKinds = {
    Kind<TutorialCommand_HighlightUIElement>{"highlightuielement"},
    Kind<TutorialCommand_HighlightEntity>{"highlightentity"},
    Kind<TutorialCommand_ShowTooltip>{"showtooltip"},
    Kind<TutorialCommand_Wait>{"wait"},
    Kind<TutorialCommand_Jump>{"jump"},
    Kind<TutorialCommand_Label>{"label"},
    Kind<TutorialCommand_PlayTutorial>{"playtutorial"},
    Kind<TutorialCommand_ControlMissionExit>{"controlmissionexit"},
    Kind<TutorialCommand_DebugEndScript>{"debugendscript"},
    Kind<TutorialCommand_DebugLog>{"debuglog"},
    Kind<TutorialCommand_PlayDialogSequence>{"playdialogsequence"},
    Kind<TutorialCommand_StartTimedRewardGroup>{"starttimedrewardgroup"},
    Kind<TutorialCommand_ReportTelemetry>{"reporttelemetry"},
    Kind<TutorialCommand_HideUIElement>{"hideuielement"},
    Kind<TutorialCommand_ShowUIElement>{"showuielement"},
    Kind<TutorialCommand_PlayAnimation>{"playanimation"},
    Kind<TutorialCommand_PlayCameraSequence>{"playcamerasequence"},
    Kind<TutorialCommand_ShowFakeRewards>{"showfakerewards"},
    Kind<TutorialCommand_ShowQuestInfo>{"showquestinfo"},
    Kind<TutorialCommand_RequestInventoryChange>{"requestinventorychange"},
    Kind<TutorialCommand_PauseCombat>{"pausecombat"},
    Kind<TutorialCommand_UnpauseCombat>{"unpausecombat"},
    Kind<TutorialCommand_TutorialQuestCheckpoint>{"tutorialquestcheckpoint"},
    Kind<TutorialCommand_ModifyMission>{"modifymission"},
    Kind<TutorialCommand_ModifyMissionLaunch>{"modifymissionlaunch"},
    Kind<TutorialCommand_ModifySummon>{"modifysummon"},
    Kind<TutorialCommand_ModifyCharacterChooser>{"modifycharacterchooser"},
    Kind<TutorialCommand_ModifyWorldMap>{"modifyworldmap"},
    Kind<TutorialCommand_ModifyCamera>{"modifycamera"},
    Kind<TutorialCommand_ModifyCharacter>{"modifycharacter"},
    Kind<TutorialCommand_LaunchNodeMission>{"launchnodemission"},
    Kind<TutorialCommand_ExitMission>{"exitmission"},
    Kind<TutorialCommand_CompleteClientQuest>{"completeclientquest"},
    Kind<TutorialCommand_HideCharacter>{"hidecharacter"},
    Kind<TutorialCommand_SetMissionVisualizerFlag>{"setmissionvisualizerflag"},
    Kind<TutorialCommand_SpawnRifts>{"spawnrifts"},
};

using Outcome = TutorialCommandBase::Outcome;

void TutorialCommand_Label::Describe(Fields& f) { f("label", label); }

void TutorialCommand_PlayTutorial::Describe(Fields& f) { f("tutorialid", tutorialID); }
Outcome TutorialCommand_PlayTutorial::Execute(TutorialInstance&) const {
  if (!tutorialID.empty()) TutorialManager::Instance().PlayTutorial(tutorialID, false);
  return Outcome::Done;
}

Outcome TutorialCommand_ControlMissionExit::Execute(TutorialInstance& run) const {
  run.isControllingMissionExit = true;
  return Outcome::Done;
}

Outcome TutorialCommand_DebugEndScript::Execute(TutorialInstance& run) const {
  run.scriptCommandIndex = run.tutorialXML->commands.size();
  return Outcome::Done;
}

void TutorialCommand_DebugLog::Describe(Fields& f) { f("msg", msg); }
Outcome TutorialCommand_DebugLog::Execute(TutorialInstance&) const {
  Logger::Error("Tutorial debug message: " + msg);
  return Outcome::Done;
}

}  // namespace corvane
