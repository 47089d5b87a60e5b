#pragma once

#include <memory>
#include <string>

namespace corvane {

class Column;
class GameDatabase;
class GameLaunchData;
class Row;

// Loads the texts of the LocalizationService and selects its language.

/// Loads the languages and the built-in texts, which also fill gaps later. Selects the player's language, or the
/// device's. Throws FormatError if a file is invalid.
void LoadResourcesLocalization();

/// Selects the player's language again after the launch.
void InitLocale(const GameLaunchData& launch);

/// Texts of the database then take precedence.
void UseTextsOf(const std::shared_ptr<const GameDatabase>& database);

/// Returns a text from a plain table, with its escaped line feeds and doubled quotes converted.
std::string TextForPlayers(const Row& row, const Column& column);

}  // namespace corvane
