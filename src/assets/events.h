#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Another content version is about to be used: what was made of the bundles so far no longer holds.
class AssetBundlesReset : public EventManagerEvent {};

}  // namespace corvane
