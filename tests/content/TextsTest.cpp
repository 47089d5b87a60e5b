#include "content/GameContent.h"

namespace corvane {
namespace {

/// The numbers of the places in a text: {0:N0} and {1} give "01".
std::string Places(std::string_view text) {
  std::set<char> places;
  for (std::size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) places.insert(text[at + 1]);
  return {places.begin(), places.end()};
}

TEST(TextsTest, BothLanguagesSayTheSame) {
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

}  // namespace
}  // namespace corvane
