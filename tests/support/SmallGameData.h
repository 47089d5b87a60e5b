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

/// A source of game data with the given files. Other required files have one plain row, the rest are empty. A given
/// "game_defs" is merged into the required settings.
std::function<AssetData(std::string_view name)> SmallGameFiles(Texts given = {});

/// Game data whose database contains the quests in "quests", with the columns of DB_quest_Entry.
///
///   GameData::SetCurrent(SmallGameData({{"jewels", "jewelKey,shape\nred_1,round"}}));
std::shared_ptr<const GameData> SmallGameData(Texts given = {});

}  // namespace corvane
