#pragma once

namespace corvane::realm {

class Player;
class Players;

/// Nobody needs to be watched: the inhabitants catch up on the boards when somebody looks.
void LetInhabitantsPlay(Players& players);
/// What the player's places on the boards have brought by the end of a week comes by the inbox, once.
void RewardPlaces(Players& players, Player& player);

}  // namespace corvane::realm
