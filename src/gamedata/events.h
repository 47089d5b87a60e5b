#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// Fired after the language has changed.
class LocaleChanged : public EventManagerEvent {};

}  // namespace corvane
