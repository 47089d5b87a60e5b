#pragma once

#include <span>

#include "account/FeatureManager.h"

namespace corvane {

/// What the features keep of the player, in the order in which they hear of logins.
std::span<const FeatureManager::Maker> AccountFeatures();

}  // namespace corvane
