#pragma once

namespace corvane::realm {

class Player;
class Players;

/// Updates the scores of the inhabitants since the last call. Called when somebody looks at a board.
void LetInhabitantsPlay(Players& players);
/// Sends the rewards for the player's ranks in past weeks to the inbox, once for each week.
void RewardPlaces(Players& players, Player& player);

}  // namespace corvane::realm
