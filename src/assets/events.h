#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired before another content version is used. Data made from bundles is then outdated.
class AssetBundlesReset : public EventManagerEvent {};

}  // namespace corvane
