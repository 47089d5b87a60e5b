#pragma once

namespace corvane {

/// All heroes, loose pieces and loose jewels of the player as JSON in a mail, for tools that players make themselves.
void DumpBarracksJSONToEmail();

}  // namespace corvane
