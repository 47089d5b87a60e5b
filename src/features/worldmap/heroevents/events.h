#pragma once

#include <string>

#include "features/raids/events.h"
#include "foundation/EventManager.h"

namespace corvane {

/// Opens the screen of the hero events or hero vaults. With a node, also opens its launch screen.
void OpenHeroEvents(bool isVault, const std::string& regionKey = {}, const std::string& nodeKey = {});
/// Also opens the raids.
void OpenHeroEventRaids(bool isVault, const ViewRaidsEvent& event = ViewRaidsEvent({}));

}  // namespace corvane
