#pragma once

#include <memory>
#include <string>

namespace corvane {

class Column;
class GameDatabase;
class GameLaunchData;
class Row;

// Where the texts of the LocalizationService come from, and which language it speaks.

/// The languages to choose from, and the texts that ship with the program: they serve until there are others, and where
/// those have none. Speaks the player's language, or the device's. Throws FormatError when a file cannot be used.
void LoadResourcesLocalization();

/// The language that the player chose, once more after the launch.
void InitLocale(const GameLaunchData& launch);

/// From now on the texts of the database come first.
void UseTextsOf(const std::shared_ptr<const GameDatabase>& database);

/// A text in a table with plain cells, with the line feeds and single quotes that are written otherwise there.
std::string TextForPlayers(const Row& row, const Column& column);

}  // namespace corvane
