/*
 * Makes the debug classes known to the engine's templates in one call: the components are listed
 * by class alone, while the three screens are each registered with a name such as "ServerDebug".
 */
#include "debug/DOXText.h"
#include "debug/DebugConsole.h"
#include "debug/DebugScreenController.h"
#include "debug/FPSCounter.h"
#include "debug/ServerDebugScreenController.h"
#include "debug/TestTools.h"
#include "engine/Templates.h"
#include "services/KestoPermissions.h"

namespace corvane {

void RegisterDebug() {
  engine::Templates::Components<CubeSpawner, DebugConsole, DOXText, FPSCounter, IsActiveChangedLogger,
                                KestoPermissions>();
  engine::Templates::Register<DebugScreenController>("Debug");
  engine::Templates::Register<ServerDebugScreenController>("ServerDebug");
  engine::Templates::Register<TestTools>("TestTools");
}

}  // namespace corvane
