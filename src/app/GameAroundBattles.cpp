#include "app/GameAroundBattles.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/quests/QuestManager.h"

namespace corvane {

float GameAroundBattles::CommanderSkill(const Character& hero, StatType stat) {
  const auto* wallet = Services::Get<CommanderSkillsWalletManager>().GetWalletForOwner(hero.OwnerGukey());
  return wallet ? wallet->GetCombinedCommanderSkillsStat(stat, hero) : 0;
}

void GameAroundBattles::LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) {
  Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(
      player, [onLoaded = std::move(onLoaded)](const auto*) { onLoaded(); });
}

bool GameAroundBattles::IntroTutorialsCompleted() {
  return LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted();
}

}  // namespace corvane
