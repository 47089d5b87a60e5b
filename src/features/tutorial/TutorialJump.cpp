#include "account/ClientAccountData.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "features/quests/QuestManager.h"
#include "features/store/StoreManager.h"
#include "features/tutorial/TutorialCommands.h"
#include "features/tutorial/TutorialElements.h"
#include "features/tutorial/TutorialInstance.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/equipment.h"

namespace corvane {

void TutorialCommand_Jump::Describe(Fields& f) {
  f("label", label);
  f("forhero", forHero);
  f("ifslotequipped", ifSlotEquipped);
  f("ifslotupgraded", ifSlotUpgraded);
  f("ifbuildingbuilt", ifBuildingBuilt);
  f("ifhashero", ifHasHero);
  f("ifexploringregion", ifExploringRegion);
  f("ifusedfreerename", ifUsedFreeRename);
  f("ifquestactive", ifQuestActive);
  f("ifquestinactive", ifQuestInactive);
  f("ifherocount", ifHeroCount);
  f("ifherocountgreaterthan", ifHeroCountGreaterThan);
  f("ifepiccorecount", ifEpicCoreCount);
  f("ifstorynodeunlocked", ifStoryNodeUnlocked);
  f("ifelement", ifElement);
}

TutorialCommandBase::Outcome TutorialCommand_Jump::Execute(TutorialInstance& run) const {
  if (!Holds()) return Outcome::Done;
  const auto& commands = run.tutorialXML->commands;
  for (std::size_t i = run.scriptCommandIndex + 1; i < commands.size(); ++i)
    if (const auto* target = dynamic_cast<const TutorialCommand_Label*>(commands[i].get()))
      if (target->label == label) {
        run.scriptCommandIndex = i;
        break;
      }
  return Outcome::Done;
}

namespace {

/// Also returns true after the exploration, until the region disappears.
bool IsExploring(std::string_view regionKey) {
  return std::ranges::any_of(LocalPlayer().Get<WorldMap>().ActiveRegions(), [&](const auto& region) {
    const auto* explored = dynamic_cast<const ExploreRegion*>(region.get());
    return explored && explored->regionKey == regionKey && !explored->CanBeExplored();
  });
}

bool IsQuestIn(std::string_view key, std::initializer_list<QuestInstanceState> states) {
  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(key);
  return quest && std::ranges::count(states, quest->state) > 0;
}

}  // namespace

bool TutorialCommand_Jump::Holds() const {
  using State = QuestInstanceState;
  const ClientAccountData& player = LocalPlayer();
  if (!ifBuildingBuilt.empty()) {
    const auto building = player.GetBuildingByBuildingKey(ifBuildingBuilt);
    return !building || building->GetLevel() >= 1;
  }
  if (!ifHasHero.empty()) return std::ranges::count(player.getAllHeroes(), ifHasHero, &Character::BaseXMLName) > 0;
  if (!ifExploringRegion.empty()) return IsExploring(ifExploringRegion);
  if (ifUsedFreeRename) return !player.Get<StoreManager>().CanRedeemLimitedOffer("account_change_name_limited");
  if (!ifQuestActive.empty())
    return IsQuestIn(ifQuestActive, {State::NewlyActive, State::Active, State::Completed, State::ClientSideCompleted});
  if (!ifQuestInactive.empty())
    return IsQuestIn(ifQuestInactive, {State::Invalid, State::NotStarted, State::Rewarded, State::Expired});
  if (!ifStoryNodeUnlocked.empty()) return IsStoryNodeUnlocked();
  if (!ifElement.empty()) return findUIElementInSceneByName(ifElement) != nullptr;
  if (!ifSlotEquipped.empty() || !ifSlotUpgraded.empty())
    if (const auto holds = HoldsForHeroes()) return *holds;
  const std::int32_t heroes = player.getRegularHeroesCount();
  if (ifHeroCount >= 0) return heroes == ifHeroCount;
  if (ifHeroCountGreaterThan >= 0) return heroes > ifHeroCountGreaterThan;
  return ifEpicCoreCount < 1 || player.currency.getCurrency("mystical_scroll") == ifEpicCoreCount;
}

std::optional<bool> TutorialCommand_Jump::HoldsForHeroes() const {
  const auto has = [](const Character& hero, const std::string& slotName, std::int32_t minLevel) {
    const auto slot = FindEnum(slotName, QxEquipment_SlotType_Names);
    const auto piece = slot ? hero.getEquipmentInSlot(*slot) : nullptr;
    return piece && piece->level >= minLevel;
  };
  std::optional<bool> holds;
  for (const auto& hero : LocalPlayer().getAllHeroes()) {
    if (!forHero.empty() && hero->BaseXMLName != forHero) continue;
    holds = has(*hero, ifSlotEquipped, 0) || has(*hero, ifSlotUpgraded, 2);
    if (*holds) break;
  }
  return holds;
}

bool TutorialCommand_Jump::IsStoryNodeUnlocked() const {
  const auto parts = Split(ifStoryNodeUnlocked, ':');
  const auto region = parts.size() == 2 ? LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(parts[0]) : nullptr;
  const Table& difficulties = GameData::Current().storyDifficultyData;
  const std::string difficulty = difficulties.Size() > 0 ? std::string((*difficulties.begin()).Key()) : "";
  const auto node = region ? region->NodeForDifficultyAndKey(difficulty, parts[1]) : nullptr;
  if (!node) {
    Logger::Log("Jump.ifstorynodeunlocked: node is not unlocked, skipping jump");
    return false;
  }
  return node->unlocked;
}

}  // namespace corvane
