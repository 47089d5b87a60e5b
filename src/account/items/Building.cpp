#include "account/items/Building.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/building.h"

namespace corvane {
namespace {

std::vector<Building::Condition>& Conditions() {
  static std::vector<Building::Condition> conditions = {
      {"MinAccountLevel", 2, [](std::span<const std::string_view> words) {
         const auto level = ParseInteger<std::int32_t>(words[1]);
         if (!level) throw FormatError("invalid number format for MinAccountLevel condition");
         return LocalPlayer().AccountLevel() >= *level;
       }}};
  return conditions;
}

std::string LevelKey(const std::string& buildingKey, std::int32_t level) {
  return buildingKey + '_' + std::to_string(level);
}

}  // namespace

Building::Building(const QxItem_BuildingItem& record)
    : InventoryItem(record), buildingKey_(record.buildingKey), level_(record.level) {}

std::shared_ptr<Building> Building::fromInventoryItem(const QxItem_BuildingItem& record) {
  return std::make_shared<Building>(record);
}

void Building::updateFromServerMessage(const QxItem_BuildingItem& record) {
  buildingKey_ = record.buildingKey;
  level_ = record.level;
}

std::string Building::GetUpgradeLevelKey() const { return LevelKey(buildingKey_, level_ + 1); }
bool Building::IsMaxLevel() const { return !GameData::Current().buildingLevelsData.Has(GetUpgradeLevelKey()); }

bool Building::IsLocked() const {
  const CSVRowByKey& levels = GameData::Current().buildingLevelsData;
  if (!levels.Has(LevelKey(buildingKey_, level_))) {
    Logger::Error("invalid building level", Logger::LocalAndRemote,
                  {{"buildingKey", buildingKey_}, {"buildingLevel", std::to_string(level_)}});
    return true;
  }
  const Row next = levels.Find(GetUpgradeLevelKey());
  if (!next || level_ != 0) return false;
  const std::string conditions = next.GetOr("conditions", "");
  if (conditions.empty()) return false;
  const auto all = SplitAll(conditions, ',');
  return std::ranges::count_if(all, [this](std::string_view condition) { return !IsMet(condition); }) > 0;
}

bool Building::IsMet(std::string_view text) const {
  const auto words = SplitAll(text, ' ');
  const auto condition = std::ranges::find(Conditions(), words[0], &Condition::name);
  try {
    if (condition == Conditions().end()) throw FormatError("invalid building condition");
    if (words.size() != condition->words)
      throw FormatError("invalid format for " + condition->name + " condition, must have " +
                        std::to_string(condition->words) + " elements");
    return condition->isMet(words);
  } catch (const Error& error) {
    Logger::Error(
        error.what(), Logger::LocalAndRemote,
        {{"buildingKey", buildingKey_}, {"buildingLevel", std::to_string(level_)}, {"condition", std::string(text)}});
    return false;
  }
}

void Building::AddCondition(Condition condition) {
  if (std::ranges::find(Conditions(), condition.name, &Condition::name) == Conditions().end())
    Conditions().push_back(std::move(condition));
}

}  // namespace corvane
