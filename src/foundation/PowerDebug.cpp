/*
 * Logs a failed check locally, with the name and source position of the function that made it.
 */
#include "foundation/PowerDebug.h"

#include "foundation/Logger.h"

namespace corvane {

bool PowerDebug::Fail(std::string_view message, const Where& where) {
  Logger::Error(std::string("Verification failed at: ") + where.function_name() + '\n' + std::string(message),
                Logger::LocalOnly, {}, where);
  return false;
}

}  // namespace corvane
