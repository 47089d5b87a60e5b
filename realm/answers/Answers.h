#pragma once

namespace corvane::realm {

class GameServer;

// One file a domain.
void AnswerLogin(GameServer& server);
void AnswerAccount(GameServer& server);
void AnswerCommanderSkills(GameServer& server);
void AnswerCurrency(GameServer& server);
void AnswerEquipment(GameServer& server);
void AnswerFriends(GameServer& server);
void AnswerGuilds(GameServer& server);
void AnswerHeroes(GameServer& server);
void AnswerHeroGrowth(GameServer& server);
void AnswerItems(GameServer& server);
void AnswerMine(GameServer& server);
void AnswerMissions(GameServer& server);
void AnswerQuests(GameServer& server);
void AnswerRaids(GameServer& server);
void AnswerRecovery(GameServer& server);
void AnswerRifts(GameServer& server);
void AnswerStore(GameServer& server);
void AnswerTemples(GameServer& server);
void AnswerWorld(GameServer& server);

constexpr void (*allAnswers[])(GameServer&) = {
    AnswerLogin,   AnswerAccount,  AnswerCommanderSkills, AnswerCurrency,   AnswerEquipment,
    AnswerFriends, AnswerGuilds,   AnswerHeroes,          AnswerHeroGrowth, AnswerItems,
    AnswerMine,    AnswerMissions, AnswerQuests,          AnswerRaids,      AnswerRecovery,
    AnswerRifts,   AnswerStore,    AnswerTemples,         AnswerWorld};

}  // namespace corvane::realm
