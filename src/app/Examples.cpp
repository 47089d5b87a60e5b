/*
 * Fills screens and dialogs with sample content, so that each can be shown without the battle,
 * reward or server message that normally leads to it. ShowExample hands a screen to a table of
 * small functions, and those for its class fill it in. The helpers above the table build rewards,
 * battles, statistics, raids and results, partly from fixed keys and partly from the heroes of the
 * local player. The account must therefore be loaded, and it must own at least one hero, because
 * several examples take the first one.
 */
#include "app/Examples.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionXML.h"
#include "battle/show/ReplayData.h"
#include "battle/units/Character.h"
#include "battleview/hud/AdvancedStatsController.h"
#include "battleview/hud/CombatEffectDialog.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/results/NoEquipmentDialog.h"
#include "battleview/results/ResultDialogs.h"
#include "battleview/results/TreasureDialogController.h"
#include "engine/ui/Text.h"
#include "features/events/EventDialog.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/inventory/BuyInventoryCapacityDialogController.h"
#include "features/launch/ItemDropsDialogController.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/launch/MissionLaunch.h"
#include "features/launch/PickAttackOrderDialogController.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "features/profile/AccountLevelUpDialogController.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/raids/RaidAmountDialogController.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/LevelUpDialogs.h"
#include "features/rewards/RewardItemVis.h"
#include "features/teams/TeamSaveConfirmDialogController.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "foundation/Localized.h"
#include "gamedata/Definitions.h"
#include "net/ClientTime.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "protocol/item.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/CurrencyAmountDialogController.h"
#include "ui/HeroDialogs.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

std::shared_ptr<const MissionXML> Mission() { return Definitions::Load<MissionXML>("mission_story_1_8"); }
/// A little of everything, out of what the player owns.
QxReward_RewardDefinition SomeRewards() {
  // The keys and amounts are fixed, so the examples that show rewards all get the same two
  // currencies, one hero and one weapon.
  QxReward_RewardDefinition rewards;
  // Fills the new entry in place. The reference is used only until the lambda returns, since the
  // next emplace_back may move the entries.
  const auto pair = [&](const char* key, std::int64_t amount) {
    QxCurrency_Pair& added = rewards.currencyAwarded.emplace_back();
    added.currencyKey = key;
    added.currencyAmount = amount;
  };
  pair("soft_currency", 2500);
  pair("hard_currency", 20);
  QxItem_HeroItem& hero = rewards.heroRewards.emplace_back();
  hero.type = QxItem_InventoryType::Hero;
  hero.heroKey = "knight_fire";
  hero.stars = 4;
  QxItem_EquipmentItem& piece = rewards.equipmentRewards.emplace_back();
  piece.type = QxItem_InventoryType::Equipment;
  piece.equipmentKey = "power_weapon";
  piece.slotType = QxEquipment_SlotType::weapon;
  piece.setType = QxEquipment_SetType::power;
  piece.stars = 3;
  piece.level = 1;
  return rewards;
}

std::shared_ptr<MissionInfo> SomeBattle() {
  // Takes the first five heroes, or fewer if the player owns fewer: with three heroes the team has
  // three, and with none it is empty. The limit keeps the end iterator inside the list.
  const auto& own = LocalPlayer().getAllHeroes();
  const std::vector<std::shared_ptr<BattleEntity>> team(own.begin(),
                                                        own.begin() + std::min<std::ptrdiff_t>(5, std::ssize(own)));
  return std::make_shared<MissionInfo>(team, "mission_story_1_3", MissionType::Battle);
}

QxMission_MissionDamageSummary SomeStatistics() {
  QxMission_MissionDamageSummary summary;
  for (const auto& hero : LocalPlayer().getAllHeroes()) {
    // The number of entries so far serves as the index of this hero. It starts at 0 and the loop
    // stops after ten heroes.
    const auto place = static_cast<std::int32_t>(summary.heroDamages.size());
    if (place == 10) break;
    HeroDamageExtended done;
    done.heroID = hero->uniqueID;
    // Heroes alternate between teams 0 and 1, so ten heroes make two teams of five.
    done.teamID = place % 2;
    // Gives each hero and detail a different-looking number. For the second hero, place is 1, so a
    // type with number 2 gets 2 * 1234 / 3 = 822, rounded down. The added 1 prevents a division by
    // zero for type 0.
    for (const auto& [type, name] : battleDetailNames)
      done.Add(type, (place + 1) * 1234 / (1 + static_cast<int>(type)));
    // Places 3 and 7 are dead, so the dialog has both states to show once there are at least four
    // heroes. Both places are odd and so belong to team 1.
    done.status = place % 4 == 3 ? BattleStatus::DEAD : BattleStatus::ALIVE;
    summary.heroDamages.push_back(done.PackJSON());
  }
  return summary;
}

/// The player's heroes have won a battle and lost one; the third is under way.
std::shared_ptr<QxRaidTask> SomeRaid() {
  QxWorldMap_RaidTask raid;
  raid.raidState = QxWorldMap_RaidState::Active;
  raid.nodeKey = "story_1_1";
  // The size check caps the participants at five while the loop runs on through the remaining
  // heroes without effect.
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (raid.participantIDs.size() < 5) raid.participantIDs.push_back(hero->uniqueID);
  using enum QxMission_MissionResult;
  for (const QxMission_MissionResult result : {Victory, Defeat, None, None}) {
    QxWorldMap_RaidTaskSegment& segment = raid.segments.emplace_back();
    // The segment has already been added, so the size runs from 1 to 4 and the starts are 10, 6
    // and 2 minutes ago and 2 minutes from now. Each lasts 4 minutes, so the third is running and
    // the fourth is still to come. The results in the loop must match these times.
    segment.beginDate =
        ClientTime::CurrentTime() + TimeSpan::FromMinutes(4 * static_cast<int>(raid.segments.size()) - 14);
    segment.endDate = segment.beginDate + TimeSpan::FromMinutes(4);
    segment.result = result;
    // Only the segment that was won carries rewards; the others keep an empty definition.
    if (result == Victory) segment.rewards = SomeRewards();
  }
  return std::make_shared<QxRaidTask>(raid);
}

QxMission_MissionResultsResponse SomeResults() {
  QxMission_MissionResultsResponse results;
  results.result = QxMission_MissionResult::Victory;
  results.rewards = SomeRewards();
  // Added on top of the shared sample rewards. The experience goes with the list of up to five
  // heroes filled in below.
  results.rewards.heroXPReward = 240;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (results.rewards.heroXpUpdatedHeroIDs.size() < 5) results.rewards.heroXpUpdatedHeroIDs.push_back(hero->uniqueID);
  return results;
}

/// As if they had been fought and recorded.
void KeepSomeReplays() {
  for (const char* name :
       {"The Harbour Gate", "A Duel at Dusk", "Captain Ember fights at Mosswick Terraces 12"}) {
    ReplayData replay({}, SomeBattle(), name, true);
    // Only "A Duel at Dusk" starts with an A, so it is the one defeat among the three. Renaming a
    // replay can change its outcome.
    replay.playerWon = name[0] != 'A';
    // Goes through the real ReplayManager and writes to the disk, so these replays outlast the
    // dialog that shows them.
    Services::Get<ReplayManager>().SaveReplayDataToDisk(replay);
  }
}

/// Each is called with the screens of its class, those of a base class first.
const OnScreenControllerLoaded examples[] = {
    [](BasicDialogController& dialog) {
      if (!dialog.DialogTitleText->GetText().empty()) return;  // it has words of its own
      // Only reached by a dialog whose title is still empty, so a title set beforehand is not
      // overwritten.
      BasicDialogContent{.title = "default_dialog_quit_game_confirm_title",
                         .message = "default_dialog_quit_game_confirm_message",
                         .showsCancelButton = true}
          .FillIn(dialog);
    },
    [](EventDialogScreenDialogController& dialog) { dialog.dialog->InitFromData("hero_event_1", true); },
    [](TeamSaveConfirmDialogController& dialog) { dialog.Init("Dawn", nullptr); },
    [](CurrencyAmountDialogController& dialog) { dialog.Init(100, "soft_currency", 2, "hard_currency", nullptr); },
    [](MapUnlockDialog& dialog) {
      // The dialog's own object serves as the target, so the example does not need a place on the
      // map.
      dialog.SetTarget(dialog.Object());
      dialog.titleText->SetText(Localized("worldmap_unlocked_region", {Localized("story_2_title")}));
    },
    [](HeroRescueDialogController& dialog) { dialog.Init("lost_crew"); },
    [](ItemDropsDialogController& dialog) { dialog.SetRowKey("story_1"); },
    [](MissionLaunchScreen& screen) {
      MissionLaunchSetup setup;
      setup.type = MissionType::StoryBattleOrRaid;
      setup.mission = Mission();
      setup.itemDropsKey = "story_1";
      setup.missionHelpKey = "mission_story_1_8";
      setup.currencyCost = 4;
      setup.isRaidable = true;
      // Passes the IDs of all heroes, without the limit of five that the other samples use.
      for (const auto& hero : LocalPlayer().getAllHeroes()) setup.initialIDs.push_back(hero->uniqueID);
      // An empty function, so whatever the player chooses on the launch screen has no effect here.
      setup.onResult = [](const MissionLaunchScreenResult&) {};
      screen.Initialize(std::move(setup));
    },
    [](PickAttackOrderDialogController& dialog) {
      StageEnemies enemies;
      // Adds one entry per stage in the order of the mission, so an index into the list is also
      // the index of the stage.
      for (const StageXML& stage : Mission()->Stages)
        enemies.enemiesByStage.push_back(StageEnemies::Of(*Mission(), stage, 1));
      dialog.Initialize(std::move(enemies), {{1, 0}});
    },
    [](RaidAmountDialogController& dialog) { dialog.Init(4, "energy", nullptr, -1, true); },
    [](MissionHelpDialogController& dialog) { dialog.Init("mission_story_1_8"); },
    [](AdvancedStatsController& dialog) { dialog.Init(*LocalPlayer().getAllHeroes().front()); },
    [](CombatEffectDialog& dialog) { dialog.show(); },
    [](CombatEffectDetailedInfo& dialog) { dialog.SetEffect(EffectType::Stun); },
    [](CombatStatsController& dialog) { dialog.Init(SomeStatistics()); },
    [](BattleResultDialog& dialog) { dialog.Show(SomeBattle(), SomeResults(), nullptr, false, nullptr); },
    [](DefeatDialog& dialog) { dialog.Show(SomeBattle(), true, nullptr); },
    [](ItemRewardDialog& dialog) { dialog.show(SomeRewards(), ItemRewardDialogStyle::NeverFloaty); },
    [](RewardInfoPopUpDialogController& dialog) { dialog.SetInfo("knight_fire", -1, 1); },
    [](TreasureDialogController& dialog) { dialog.show(SomeResults().rewards, Localized("item_reward_title")); },
    [](NoEquipmentDialog& dialog) { dialog.init(*LocalPlayer().getAllHeroes().front()); },
    [](RaidScreenController& dialog) { dialog.Initialize({SomeRaid()}); },
    [](RaidStartDialogController& dialog) { dialog.Init(SomeRaid(), nullptr); },
    [](ReplayCompleteDialogController& dialog) {
      // A new sample battle, credited to the local player as a victory.
      dialog.show({.info = SomeBattle(), .playerID = LocalPlayer().KesplayerGukey(), .playerWon = true});
    },
    [](ReplayListDialogController& dialog) {
      // The replays must be saved before the screen begins, so that they already exist when it
      // builds its list.
      KeepSomeReplays();
      dialog.BeginScreen();
    },
    [](ReplayViewShareDialog& dialog) { dialog.SetReplayID({}); },
    [](AccountLevelUpDialogController& dialog) {
      QxAccount_AccountLevelUpMessage levelUp;
      levelUp.newLevel = 12;
      levelUp.addedAirships = 1;
      // This message holds a single item, here 20 of a currency, whereas the messages for VIP and
      // guild levels take a full reward definition.
      levelUp.addedItems.currencyKey = "hard_currency";
      levelUp.addedItems.quantity = 20;
      dialog.Init(levelUp);
    },
    [](VIPLevelUpDialogController& dialog) {
      QxAccount_AccountVIPLevelUpMessage levelUp;
      levelUp.newVIPLevel = 3;
      levelUp.addedAirships = 1;
      levelUp.rewards = SomeRewards();
      dialog.Init(levelUp);
    },
    [](GuildLevelUpDialogController& dialog) {
      QxGuild_LevelUpMessage levelUp;
      levelUp.newGuildXp = 1000000;
      levelUp.rewards = SomeRewards();
      dialog.Init(levelUp);
    },
    [](BuyInventoryCapacityDialogController& dialog) { dialog.SetInventoryType(QxItem_InventoryType::Equipment); },
    [](ChooseEmblemDialogController& dialog) {
      dialog.setFilter(ChooseEmblemDialogController::DisplayType::PlayerBaseAvatars);
      dialog.setDefault(LocalPlayer().AccountEmblemID);
    },
    [](IHeroSummary& dialog) { dialog.SetCharacter(LocalPlayer().getAllHeroes().front()); },
    [](TipsAndSplashLoadScreenController& screen) {
      // Set before Init, and nothing in this example sets it to true later. The title and the tip
      // are filled in by hand here.
      screen.SetIsReadyToLoad(false);
      screen.SetTitleText("Corvane");
      screen.Init(LoadingDestination::Mission);
      screen.SetLoadingTipText();
    },
};

}  // namespace

// Runs through the whole table instead of stopping at the first match, because a dialog can match
// the entry of its base class and then its own. The later entry can replace what the earlier one
// filled in, so the order of the table matters.
void ShowExample(ScreenController& screen) {
  for (const OnScreenControllerLoaded& example : examples) example(&screen);
}

}  // namespace corvane
