/*
 * Handles the text typed for the overlay option and keeps an on/off setting in the preferences.
 * Topic names and integers are accepted but change nothing.
 */
#include "debug/DebugOverlay.h"

#include <algorithm>
#include <iterator>

#include "engine/files/Preferences.h"
#include "foundation/NumberText.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

using engine::Preferences;

bool DebugOverlay::ShowTextToType(std::string_view text) {
  constexpr const char* enabled = "DEBUG_OVERLAY_X_ENABLED";
  constexpr std::string_view topics[] = {
      "test",        "coop",          "coopLoad",      "advBattleDetails", "advBattleDetails2",
      "condicators", "corvaneRaids1", "corvaneRaids2", "corvaneRaids3"};
  if (text != "on" && text != "off") return ParseInteger<std::int32_t>(text) || std::ranges::count(topics, text) > 0;
  const bool isOn = text == "on";
  // Any stored value other than 1 counts as off. Typing the current state again returns true
  // without writing or opening a dialog.
  if ((Preferences::GetInt(enabled) == 1) == isOn) return true;
  Preferences::SetInt(enabled, isOn ? 1 : 0);
  TellPlayer("DebugOverlayX", std::string("DOX_TEXT_ENABLED: ") + (isOn ? "True" : "False"));
  return true;
}

}  // namespace corvane
