#include "content/packer/Pack.h"

#include "assets/BundleCatalogue.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"

namespace corvane {
namespace {

using engine::Files;
using engine::TemporaryFolder;

class PackTest : public testing::Test {
 protected:
  void Put(const std::string& path, std::string_view text) { Files::Write(source_.Path() / path, text); }
  std::shared_ptr<BundleCatalogue> Pack() {
    content::Pack(source_.Path(), target_.Path());
    return BundleCatalogue::OfFolder(target_.Path() / "bundles");
  }
  std::string PackingError() {
    try {
      Pack();
    } catch (const FormatError& error) {
      return error.what();
    }
    return "";
  }

  TemporaryFolder source_, target_;
};

TEST_F(PackTest, FoldersBecomeBundlesThatFollowTheirSources) {
  Put("builtin/GameData/locales.csv", "locale\n");
  Put("bundles/gamedata/tables/Heroes.csv", "key\nknight\n");
  Put("bundles/gamedata/empty.txt", "");
  Put("bundles/arena/dependencies.txt", "gamedata\n");
  Put("bundles/arena/arena.json", "{}");
  auto catalogue = Pack();
  EXPECT_EQ(catalogue->Open("gamedata")->Read("HEROES").Text(), "key\nknight\n");
  EXPECT_TRUE(catalogue->Open("gamedata")->Read("empty"));
  EXPECT_FALSE(catalogue->Open("gamedata")->Read("none"));
  EXPECT_EQ(catalogue->Manifest().AllDependencies("arena"), std::vector<std::string>{"gamedata"});
  EXPECT_EQ(Files::Read(target_.Path() / "builtin/GameData/locales.csv"), "locale\n");

  const std::string hash = catalogue->Manifest().Find("gamedata")->hash;
  Put("bundles/gamedata/tables/Heroes.csv", "key\nqueen\n");
  Files::Delete(source_.Path() / "bundles/arena/arena.json");
  Files::Delete(source_.Path() / "bundles/arena/dependencies.txt");
  catalogue = Pack();
  EXPECT_NE(catalogue->Manifest().Find("gamedata")->hash, hash);
  EXPECT_EQ(catalogue->Open("gamedata")->Read("heroes").Text(), "key\nqueen\n");
  EXPECT_EQ(Files::List(target_.Path() / "bundles"), (std::vector<std::string>{"AssetBundleManifest", "gamedata"}));
}

TEST_F(PackTest, MistakesNameTheFile) {
  const struct {
    const char *path, *text, *error;
  } cases[] = {
      {"bundles/lost.csv", "", "content/bundles/lost.csv belongs into the folder of a bundle"},
      {"bundles/Upper/a.csv", "", "content/bundles/Upper: names of bundles"},
      {"bundles/good/more/a.json", "", "content/bundles/good/a.csv and content/bundles/good/more/a.json"},
      {"bundles/good/dependencies.txt", "none", "content/bundles/good/dependencies.txt: there is no bundle 'none'"},
      {"elsewhere/a.csv", "", "content/elsewhere/a.csv"},
  };
  Put("bundles/good/a.csv", "");
  for (const auto& mistake : cases) {
    Put(mistake.path, mistake.text);
    EXPECT_NE(PackingError().find(mistake.error), std::string::npos) << PackingError();
    Files::Delete(source_.Path() / mistake.path);
  }
  EXPECT_EQ(PackingError(), "");
}

}  // namespace
}  // namespace corvane
