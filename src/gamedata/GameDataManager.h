#pragma once

#include <string>
#include <vector>

#include "engine/Routine.h"
#include "foundation/Table.h"

namespace corvane {

/// Loads the game's static data for a login: first what ships with the program, then what was downloaded. Main thread
/// only.
class GameDataManager {
 public:
  /// The languages, the texts for the time before the first download, and the two lists below. Throws FormatError when
  /// a file cannot be used.
  static void LoadAllResourcesData();
  static const CSVRowByKey& telemetryFieldNames();                  ///< the values of each event, by its name
  static const std::vector<std::string>& initialDownloadBundles();  ///< what a first start needs

  /// The tables, the database with the texts, and the word filters. They take the place of the earlier ones together,
  /// when all are complete; until then, and after an error, those stay in use. Throws Error, naming what is wrong.
  static engine::Routine LoadAllGameData();
  static bool IsDataLoaded();
  /// Both are to be loaded again by the next login; otherwise they do nothing the second time, unless the content
  /// bundles were prepared anew.
  static void DataReloadRequired();
};

}  // namespace corvane
