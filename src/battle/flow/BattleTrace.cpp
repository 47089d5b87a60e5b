/*
 * Joins the parts of a trace message into one log line and reads the two settings that callers
 * test beforehand.
 */
#include "battle/flow/BattleTrace.h"

#include "foundation/Logger.h"
#include "session/BuildConfig.h"

namespace corvane {

void BattleTrace::Say(std::initializer_list<Part> parts) {
  std::string line;
  for (const Part& part : parts) line += part;
  Logger::Log(line);
}

void BattleTrace::Load() {
  attacks = BuildConfig::GetBoolConfigValue("COMBAT_DEBUG");
  choices = BuildConfig::GetBoolConfigValue("AI_DEBUG");
}

}  // namespace corvane
