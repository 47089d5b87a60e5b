#pragma once

#include <string>

#include "assets/Assets.h"
#include "foundation/Errors.h"
#include "foundation/Table.h"

namespace corvane {

/// Reads a table that ships with the program, such as "GameData/locales". Throws FormatError if it is missing or
/// invalid.
template <class T = Table>
T ReadBuiltInTable(const std::string& path, Table::Cells cells = Table::Cells::Typed) {
  if (const AssetData file = Assets::ReadBuiltIn(path)) return T(path, file.Text(), cells);
  throw FormatError("The built-in file '" + path + "' is missing.");
}

}  // namespace corvane
