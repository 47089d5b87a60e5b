#pragma once

#include "foundation/EventManager.h"

namespace corvane {

/// The player reads another language now.
class LocaleChanged : public EventManagerEvent {};

}  // namespace corvane
