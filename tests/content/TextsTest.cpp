#include "content/GameContent.h"
#include "foundation/TextTools.h"
#include "gamedata/BuiltInTable.h"

namespace corvane {
namespace {

/// The placeholder numbers in a text: {0:N0} and {1} give "01".
std::string Places(std::string_view text) {
  std::set<char> places;
  for (std::size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) places.insert(text[at + 1]);
  return {places.begin(), places.end()};
}

TEST(TextsTest, BothLanguagesHaveTheSameTexts) {
  int texts = 0;
  SqliteStatement both = GameContent::Database().Prepare(
      "SELECT id, english.text, german.text FROM localization_default english LEFT JOIN localization_de german "
      "USING(id)"
      " UNION SELECT id, '', text FROM localization_de WHERE id NOT IN (SELECT id FROM localization_default)");
  for (; both.Next(); ++texts) {
    const std::string key(both.Text(0));
    EXPECT_FALSE(both.Text(1).empty()) << key << " has no English text";
    EXPECT_FALSE(both.Text(2).empty()) << key << " has no German text";
    EXPECT_EQ(Places(both.Text(1)), Places(both.Text(2))) << key;
  }
  EXPECT_GT(texts, 2000);
}

TEST(TextsTest, TextsWithCommasAreQuoted) {
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/texts")) {
    if (!file.is_regular_file()) continue;
    std::string text = *engine::Files::Read(file.path());
    text.insert(text.find('\n'), ",rest");  // the part of a text that an unquoted comma cuts off
    for (const Row row : Table(file.path().filename(), text, Table::Cells::Plain))
      EXPECT_FALSE(row.Has("rest")) << file.path() << ": " << row.Key() << " has a comma without quotes";
  }
}

std::set<std::string, std::less<>> PackedTexts() {
  std::set<std::string, std::less<>> known;
  SqliteStatement all = GameContent::Database().Prepare("SELECT id FROM localization_default");
  while (all.Next()) known.emplace(all.Text(0));
  return known;
}

TEST(TextsTest, TextsWhoseKeysAreBuiltFromTablesExist) {
  const GameData& data = GameContent::Data();
  std::set<std::string> needed;
  for (const auto& [key, hero] : data.heroData) {
    const std::string quality = "heroinfo_quality_" + std::to_string(hero.natStars);
    needed.insert({quality, quality + "_mini", "hero_classname_" + hero.archetype});
    if (!hero.ascendedXmlName.empty()) needed.insert("rank_help_used_in_" + hero.archetype);
  }
  for (const Row recipe : data.essenceFusionData)
    if (!recipe.GetOr("quest_gate", "").empty())
      needed.insert(recipe.Get<std::string>("source_currency_key") + "_material_lab_locked");
  for (const Row recipe : data.heroRankRecipeData)
    for (int i = 1; i <= 10; ++i) {
      // "x2 element stars:4|wildcard:20" reads "element_stars_or_wildcard".
      std::string name;
      const std::string slot = recipe.GetOr("req" + std::to_string(i), "");
      for (const std::string_view group : Split(slot, '|')) {
        if (!name.empty()) name += "_or";
        for (const std::string_view word : Split(group, ' '))
          if (!word.starts_with('x')) name.append("_").append(word.substr(0, word.find(':')));
      }
      if (!name.empty()) needed.insert({"rank_recipe" + name, "rank_recipe_tooltip" + name});
    }
  const auto known = PackedTexts();
  for (const std::string& key : needed) EXPECT_TRUE(known.contains(key)) << key;
  EXPECT_GT(needed.size(), 40u);
}

TEST(TextsTest, EveryTemplateNamesTextsThatExist) {
  auto known = PackedTexts();
  for (const std::string& path : Assets::BuiltInNames("GameData/localization"))
    for (const Row row : ReadBuiltInTable(path, Table::Cells::Plain)) known.emplace(row.Key());

  int found = 0;
  for (const auto& file : std::filesystem::directory_iterator(engine::Files::BuiltInFolder() / "templates")) {
    const std::string text = *engine::Files::Read(file.path());
    for (std::size_t at = 0; (at = text.find("\"@", at)) != text.npos; ++found) {
      const std::size_t begin = at + 2;
      at = text.find('"', begin);
      EXPECT_TRUE(known.contains(text.substr(begin, at - begin)))
          << file.path().filename() << ": " << text.substr(begin, at - begin);
    }
  }
  EXPECT_GT(found, 5);
}

}  // namespace
}  // namespace corvane
