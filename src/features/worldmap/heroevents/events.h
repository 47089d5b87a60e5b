#pragma once

#include <string>

#include "features/raids/events.h"
#include "foundation/EventManager.h"

namespace corvane {

/// Opens the screen of the hero events, or of the hero vaults. With a node it goes on to the launch of that.
void OpenHeroEvents(bool isVault, const std::string& regionKey = {}, const std::string& nodeKey = {});
/// The same, and their raids at once.
void OpenHeroEventRaids(bool isVault, const ViewRaidsEvent& event = ViewRaidsEvent({}));

}  // namespace corvane
