#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "assets/AssetData.h"

namespace corvane {

class GameData;

using Texts = std::map<std::string, std::string, std::less<>>;

/// The files given, as a source of game data. What must be there besides has one plain row; all else is empty. Members
/// of a given "game_defs" are added to those that must be there.
std::function<AssetData(std::string_view name)> SmallGameFiles(Texts given = {});

/// With a database of the quests in "quests", whose columns are those of DB_quest_Entry.
///
///   GameData::SetCurrent(SmallGameData({{"jewels", "jewelKey,shape\nred_1,round"}}));
std::shared_ptr<const GameData> SmallGameData(Texts given = {});

}  // namespace corvane
