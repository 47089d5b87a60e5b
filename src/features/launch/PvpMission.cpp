#include "features/launch/PvpMission.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "foundation/Errors.h"
#include "gamedata/Definitions.h"
#include "protocol/hero.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

StageXML::EnemyEntry EntryOf(const Character& hero, const std::string& ownerID) {
  StageXML::EnemyEntry entry;
  entry.Character = hero.Archetype;
  entry.Factor = hero.Element;
  entry.Stars = hero.Stars;
  entry.Level = hero.Level();
  entry.Rank = hero.Rank;
  entry.Ascended = hero.IsAscended;
  entry.ArtifactEquippedOnBackingCharacter = hero.IsArtifactEquipped;
  entry.HeroGukey = hero.uniqueID.ToString();
  entry.OwnerGukey = ownerID;
  return entry;
}

}  // namespace

PvpMission::PvpMission(std::string opponent, std::string file, const std::vector<QxItem_PlatformHeroItem>& heroes)
    : opponentID(std::move(opponent)), missionFile(std::move(file)) {
  const auto shared = Definitions::Load<MissionXML>(missionFile);
  if (!shared || shared->Stages.empty()) throw FormatError("The mission '" + missionFile + "' has no stage");
  const auto its = std::make_shared<MissionXML>(*shared);
  its->Stages.front().Enemies.clear();
  for (const QxItem_PlatformHeroItem& record : heroes) {
    const auto hero = GlobalDataCache::characterFromPlatformItem(record, false);
    if (!hero) continue;
    hero->SetCurrentHP(hero->getStatValue(StatType::HP));
    its->Stages.front().Enemies.push_back(EntryOf(*hero, opponentID));
    enemies.push_back(hero);
  }
  mission = its;
}

std::shared_ptr<MissionInfo> PvpMission::MakeBattle(const std::vector<QxGukey>& heroIDs, MissionType type) const {
  std::vector<std::shared_ptr<BattleEntity>> heroes;
  for (const QxGukey& id : heroIDs)
    if (auto hero = LocalPlayer().getHeroByID(id, true)) heroes.push_back(std::move(hero));
  const bool isSomebody = QxGukey::IsGukey(opponentID);
  const QxGukey owner = isSomebody ? QxGukey(opponentID) : QxGukey::NewRandom();
  const auto info = std::make_shared<MissionInfo>(heroes, missionFile, type, owner);
  const auto team = std::make_shared<Team>(QxGukey(), "");
  for (const auto& enemy : enemies) {
    const auto unit = std::static_pointer_cast<Character>(enemy->Clone());
    if (isSomebody) unit->SetOwnerGukey(owner);
    unit->uniqueID = QxGukey::NewRandom();  // the player may fight a copy of their own team
    unit->IsLeader = enemy == enemies.front();
    team->addBattleEntity(unit, true);
  }
  info->stages.front().opposingTeam = team;
  info->missionXML = mission;
  return info;
}

void ShowPvpBattle(std::shared_ptr<MissionInfo> battle, std::string description, AttackOrders lastStageAttackOrder,
                   engine::Ref<ScreenController> launchScreen) {
  MissionLoadingScreen::Show(LoadingDestination::Mission, [=] {
    if (launchScreen) ScreenDirector::Director().Close(*launchScreen);
    MissionManager::ShownOptions options;
    options.missionDescription = description;
    options.lastStageAttackOrder = lastStageAttackOrder;
    if (!Services::Get<MissionManager>().BeginVisualizedCombat(battle, std::move(options)))
      MissionLoadingScreen::Cancel();
  });
}

}  // namespace corvane
