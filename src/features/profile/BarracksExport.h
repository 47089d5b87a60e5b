#pragma once

namespace corvane {

/// Opens a mail with all heroes and unused equipment and jewels of the player as JSON, for tools made by players.
void DumpBarracksJSONToEmail();

}  // namespace corvane
