#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when another content version is ready. Data made from earlier bundles is then outdated.
class AssetBundlesReset : public EventManagerEvent {};

}  // namespace corvane
