/*
 * Handles the place of one group of temples or dungeons: whether it is open, what a click does and
 * which unlocks it announces. The group type from the layout is turned into regionKeys_ once at
 * creation, and the unlock checks and messages work from that list. Opening the group or its raids
 * also sends a signal to quests and tutorials for two of the types.
 */
#include "features/worldmap/temples/TempleRegionsController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/temples/TempleUnlock.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

constexpr std::pair<TempleType, std::string_view> templeTypeNames[] = {
    {TempleType::ElementalTemple, "ElementalTemple"},
    {TempleType::EquipmentDungeon, "EquipmentDungeon"},
    {TempleType::LostDungeon, "LostDungeon"},
    {TempleType::None, "None"}};

void TempleRegionsController::Bind(engine::Binding& bind) {
  RegionGroupController::Bind(bind);
  bind.Value("type", type_, TempleType::None, templeTypeNames);
}

void TempleRegionsController::OnCreated() {
  // Runs before the base class is created, so that RegionKeys and CheckUnlockState already have
  // the list if they are called from there.
  regionKeys_ = GetRegionKeys(type_);
  RegionGroupController::OnCreated();
  Listen<TempleUnlockedMessage>([this](const auto& message) {
    // A copy, because the message is const and may also name regions of other groups, which are
    // removed here.
    std::vector<std::string> own = message.templeKeys;
    std::erase_if(own, [this](const std::string& key) { return std::ranges::count(regionKeys_, key) == 0; });
    if (!own.empty() && LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted()) ShowUnlocked(own);
  });
}

void TempleRegionsController::ShowUnlocked(const std::vector<std::string>& templeKeys) {
  std::vector<std::string> names;
  for (const std::string& key : templeKeys)
    if (const Row region = GameData::Current().regionTypesData[key])
      names.push_back(Localized(region.GetOr("title", "")));
  if (names.size() == 1) return void(Run(MoveToAndShowUnlock(names.front())));
  std::string message;
  // The line break goes before each name but the first, so two regions give two lines without an
  // empty one at the end.
  for (const std::string& name : names)
    message += (message.empty() ? "" : "\n") + Localized("worldmap_unlocked_region", {name});
  Run(MoveToAndShowUnlock(GetTitle(type_), message));
}

void TempleRegionsController::CheckUnlockState(bool isInit) {
  // Once unlocked_ is set the group counts as open without another check, so it does not lock
  // again. Before that, one region that is both active and met is enough.
  const bool isOpen = unlocked_ || std::ranges::any_of(regionKeys_, [](const std::string& key) {
                        const TempleUnlock unlock(key);
                        return unlock.isActive && unlock.IsMet();
                      });
  if (isOpen && !unlocked_) SetUnlocked();
  // The shroud changes only in the initial call; a later unlock leaves it untouched here.
  if (isInit) SafeSetActive(shroud, !isOpen);
  if (currencyFullIndicator) currencyFullIndicator->SetUnlocked(isOpen);
}

RiftUnlockController::LockedTexts TempleRegionsController::GetUnlockMessageAndTitle() const {
  return {Localized("worldmap_temple_region_locked"),
          regionKeys_.empty() ? std::string() : TempleUnlock(regionKeys_.front()).LockedText()};
}

void TempleRegionsController::OnClick() {
  if (regionKeys_.empty()) return;
  if (!TempleUnlock(regionKeys_.front()).IsMet()) return ShowLocked(GetUnlockMessageAndTitle());
  OpenTemples(type_);
  Signal();
}

void TempleRegionsController::OpenRaids() {
  OpenTempleRaids(type_);
  Signal();
}

void TempleRegionsController::Signal() const {
  // The other types have no signal, so opening them reports nothing to quests or tutorials.
  if (type_ != TempleType::ElementalTemple && type_ != TempleType::EquipmentDungeon) return;
  const std::string signal = type_ == TempleType::ElementalTemple ? "elementaltemple" : "equipmentdungeon";
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, signal));
  EventManager::Fire(TutorialSignal(TutorialSignal::Kind::CodeSignal, signal));
}

}  // namespace corvane
