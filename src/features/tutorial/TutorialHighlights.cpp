#include "features/tutorial/TutorialHighlights.h"

#include "features/tutorial/TutorialManager.h"

namespace corvane {

void TutorialCommand_Highlight::Describe(Fields& f) {
  f("buttontextid", buttonTextID);
  f("tooltiptextid", tooltipTextID);
  f("hidetooltiparrow", hideTooltipArrow);
  f("tooltipplacement", tooltipPlacement);
  f("tooltipoffset", tooltipOffset);
  f("showarrow", showArrow);
  f("arrowplacement", arrowPlacement);
  f("duration", duration);
  f("showspotlight", showSpotlight);
  f("spotlighttype", spotlightType);
  f("spotlightradius", spotlightRadius);
  f("spotlightoffset", spotlightOffset);
}

void TutorialCommand_HighlightUIElement::Describe(Fields& f) {
  TutorialCommand_Highlight::Describe(f);
  f("elementid", elementID);
  f("highlightonly_elementid", highlightOnlyElementID);
  f("forherokey", forHeroKey);
  f("fromrootelement", fromRootElement);
  f("exactmatch", exactMatch);
  f("trackposition", trackPosition);
  f("skipifnoelement", skipIfNoElement);
  f("allowcharactertaps", allowCharacterTaps);
  f("hidecondition", hideCondition);
  f("hidetarget", hideTarget);
  f("billboardforhero", billboardForHero);
  f("forcescroll", forceScroll);
}

TutorialCommandBase::Outcome TutorialCommand_HighlightUIElement::Execute(TutorialInstance&) const {
  return Outcome::Done;
}

bool TutorialCommand_HighlightUIElement::IsOver(TutorialInstance&) const { return false; }

void TutorialCommand_HighlightEntity::Describe(Fields& f) {
  TutorialCommand_Highlight::Describe(f);
  f("entityteam", entityTeam);
  f("entityspawner", entitySpawner);
  f("characterid", characterID);
  f("hidecondition", hideCondition);
  f("arrowlocator", arrowLocator);
}

TutorialCommandBase::Outcome TutorialCommand_HighlightEntity::Execute(TutorialInstance&) const { return Outcome::Done; }

bool TutorialCommand_HighlightEntity::IsOver(TutorialInstance&) const { return false; }

void TutorialCommand_ShowTooltip::Describe(Fields& f) {
  f("duration", duration);
  f("position", position);
  f("tooltiptextid", tooltipTextID);
  f("buttontextid", buttonTextID);
}

TutorialCommandBase::Outcome TutorialCommand_ShowTooltip::Execute(TutorialInstance&) const { return Outcome::Done; }

// --- what is drawn ---

bool TutorialManager::SpotlightIsShowing() const { return false; }

void TutorialManager::ShowInputBlocker(bool) {}

void TutorialManager::ResetOverlay() {}

}  // namespace corvane
