#include "content/GameContent.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

/// Many cells are read only when a feature needs them, and a typo is then taken for an empty cell.
TEST(NumbersTest, AColumnOfNumbersHoldsNothingElse) {
  for (const std::string& name : GameContent::Open("gamedata")->Names()) {
    if (name == "game_defs") continue;
    const Table table(name, GameContent::Open("gamedata")->Read(name).Text(), Table::Cells::Plain);
    for (const std::string_view column : table.Columns()) {
      std::size_t numbers = 0;
      std::vector<std::string> others;
      for (const Row row : table)
        if (const std::string cell = row.GetOr(column, ""); ParseFloat(cell))
          ++numbers;
        else if (!cell.empty())
          others.push_back(cell);
      EXPECT_TRUE(others.empty() || numbers <= others.size())
          << name << ", column '" << column << "': '" << others.front() << "' is not a number";
    }
  }
}

}  // namespace
}  // namespace corvane
