#include "debug/DebugConsole.h"
#include "debug/DebugScreenController.h"
#include "debug/FPSCounter.h"
#include "debug/ServerDebugScreenController.h"
#include "engine/Templates.h"
#include "services/KestoPermissions.h"

namespace corvane {

void RegisterDebug() {
  engine::Templates::Components<DebugConsole, FPSCounter, KestoPermissions>();
  engine::Templates::Register<DebugScreenController>("Debug");
  engine::Templates::Register<ServerDebugScreenController>("ServerDebug");
}

}  // namespace corvane
