#pragma once

#include <string>
#include <vector>

#include "engine/Routine.h"
#include "foundation/Table.h"

namespace corvane {

/// Loads the static data for a login: first the built-in files, then the downloaded ones. Main thread only.
class GameDataManager {
 public:
  /// Loads the languages, the built-in texts, and the two tables below. Throws FormatError if a file is invalid.
  static void LoadAllResourcesData();
  static const CSVRowByKey& telemetryFieldNames();                  ///< the fields of each telemetry event
  static const std::vector<std::string>& initialDownloadBundles();  ///< bundles that a first start needs

  /// Loads the tables, the database with the texts, and the word filters. They replace the previous data together,
  /// after all are complete. Throws Error if something is invalid; the previous data then stays in use.
  static engine::Routine LoadAllGameData();
  static bool IsDataLoaded();
  /// Makes the next login load the data again. Otherwise it is only loaded again if the content bundles or the language
  /// changed.
  static void DataReloadRequired();
};

}  // namespace corvane
