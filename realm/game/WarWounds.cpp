#include "realm/game/WarWounds.h"

#include <algorithm>

namespace corvane::realm {
namespace {

using Wounds = QxGuildWar2_CharacterDamageData;

constexpr TimeSpan recovery = TimeSpan::FromMinutes(10);  // for defeated heroes

void Set(Wounds& wounds, float health) {
  wounds.healthPerc = std::clamp(health, 0.0f, 1.0f);
  wounds.respawnDate = health > 0 ? DateTime() : Now() + recovery;
}

void Set(GuildWar<SecondWar>& war, const QxGukey& player, const QxGukey& hero, float health) {
  auto& all = war.warCharacterDamageData;
  std::erase_if(all, [&](const auto& its) { return its.characterDamageData.characterID == hero; });
  if (health >= 1) return;
  auto& entry = all.emplace_back();
  entry.playerID = player;
  entry.characterDamageData.characterID = hero;
  Set(entry.characterDamageData, health);
}

void TellWounds(const GuildWar<SecondWar>& war, Player& player) {
  QxGuildWar2_CharacterDamageUpdatedMessage update;
  update.playerID = player.id;
  for (const auto& its : war.warCharacterDamageData)
    if (its.playerID == player.id) update.characterDamageData.push_back(its.characterDamageData);
  player.Push(update);
}

}  // namespace

Wounds WoundsOf(const GuildWar<SecondWar>& war, const QxGukey& hero) {
  for (const auto& its : war.warCharacterDamageData)
    if (its.characterDamageData.characterID == hero) return its.characterDamageData;
  Wounds none;
  none.characterID = hero;
  none.healthPerc = 1;
  return none;
}

float HealthOf(const Wounds& wounds) {
  return wounds.healthPerc <= 0 && wounds.respawnDate < Now() ? 1 : wounds.healthPerc;
}

void TakeWounds(GuildWar<SecondWar>& war, QxGuildWar2_Node& node, Player& player,
                const QxGuildWar2_BattleResultsRequest& battle) {
  for (std::size_t i = 0; i < std::min(battle.playerCharacterIDs.size(), battle.playerCharacterHealthPerc.size()); ++i)
    Set(war, player.id, battle.playerCharacterIDs[i], battle.playerCharacterHealthPerc[i]);
  auto& defenders = node.controllingTeamDamageData;
  for (std::size_t i = 0; i < std::min(defenders.size(), battle.enemyCharacterDamage.size()); ++i) {
    const float health = HealthOf(defenders[i]) - battle.enemyCharacterDamage[i];
    if (node.controllingTeamIDs.empty())
      Set(defenders[i], health);  // guards
    else
      Set(war, node.controllingPlayerID, defenders[i].characterID, health);
  }
  TellWounds(war, player);
}

void Heal(GuildWar<SecondWar>& war, Player& player, const QxGukey& hero) {
  Set(war, player.id, hero, 1);
  TellWounds(war, player);
}

}  // namespace corvane::realm
