#include "debug/DebugScreenController.h"
#include "engine/Templates.h"
#include "services/KestoPermissions.h"

namespace corvane {

void RegisterDebug() {
  engine::Templates::Components<KestoPermissions>();
  engine::Templates::Register<DebugScreenController>("Debug");
}

}  // namespace corvane
