#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired after the language or its texts have changed.
class LocaleChanged : public EventManagerEvent {};

}  // namespace corvane
