#pragma once

namespace corvane {

/// Makes the battle's screens, and what its stages are made of, known to templates.
void RegisterBattleView();

}  // namespace corvane
