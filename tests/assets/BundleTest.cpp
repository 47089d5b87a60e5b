/*
 * Packs small bundles, writes them to a temporary folder and reads them back through a mapped
 * file. Damage must surface as a FormatError, either when the bundle is opened or when an asset is
 * read, so one helper does both and returns the outcome as text. The manifest tests work on text
 * and entries alone.
 */
#include "assets/Bundle.h"

#include "assets/BundleManifest.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"

namespace corvane {
namespace {

/// Returns "whole", or the error of opening or reading the file.
std::string Try(std::string_view file) {
  static const engine::TemporaryFolder folder;
  engine::Files::Write(folder.Path() / "bundle", file, engine::Files::Flush::No);
  try {
    const Bundle bundle("test", *engine::MappedFile::Open(folder.Path() / "bundle"));
    return bundle.Read("text").Text() == std::string(5000, 'x') && bundle.Read("more").Text() == "more" ? "whole"
                                                                                                        : "wrong";
  } catch (const FormatError& error) {
    return error.what();
  }
}

TEST(BundleTest, DamageIsAlwaysFound) {
  const std::string text(5000, 'x');
  const std::string file = Bundle::Pack({{"Text", text}, {"more", "more"}});
  ASSERT_EQ(Try(file), "whole");
  EXPECT_EQ(Try(""), "'test' is not a valid bundle: it has no bundle header");
  EXPECT_EQ(Try(file + "x"), "'test' is not a valid bundle: it is too long");
  EXPECT_EQ(Try(file.substr(0, file.size() - 1)), "'test' is not a valid bundle: it ends inside 'more'");
  // The first 20 bytes are each tried, the rest in steps of three. XOR with a nonzero mask changes
  // any byte, and neither "whole" nor "wrong" contains the quoted name, so only an error that
  // names the bundle passes.
  for (std::size_t i = 0; i < file.size(); i += i < 20 ? 1 : 3) {
    std::string damaged = file;
    damaged[i] = static_cast<char>(damaged[i] ^ 0x11);
    EXPECT_NE(Try(damaged).find("'test'"), std::string::npos) << "byte " << i;
    EXPECT_NE(Try(file.substr(0, i)).find("'test'"), std::string::npos) << "cut at " << i;
  }
  EXPECT_NE(Try("corvane bundle 1 1 99999999999999\nx").find("too long"), std::string::npos);
}

TEST(BundleTest, AssetsOutliveTheirBundle) {
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder.Path() / "bundle", Bundle::Pack({{"a", "text"}}));
  AssetData asset;
  {
    const Bundle bundle("b", *engine::MappedFile::Open(folder.Path() / "bundle"));
    // The asset must keep its data alive by itself, since the bundle is destroyed at the end of
    // this block.
    asset = bundle.Read("a");
  }
  EXPECT_EQ(asset.Text(), "text");
}

TEST(BundleManifestTest, RefusesPathsOutsideTheCache) {
  const std::string hash(32, 'a');
  const auto parse = [](const std::string& line) {
    return BundleManifest::Parse("bundle,hash,bytes,dependencies\n" + line + "\n");
  };
  const BundleManifest good = parse("arena.hd," + hash + ",12,shared sky");
  EXPECT_EQ(good.ToText(), "bundle,hash,bytes,dependencies\narena.hd," + hash + ",12,shared sky\n");
  // With "../" in place of its first three letters the hash still has 32 characters, so its length
  // alone cannot refuse it.
  for (const std::string& bad :
       {"../up," + hash + ",1,", "/etc," + hash + ",1,", ".hidden," + hash + ",1,", "a/b," + hash + ",1,",
        "good,../" + hash.substr(3) + ",1,", std::string("good,,1,"), "good," + hash + ",many,"})
    EXPECT_THROW(parse(bad), FormatError) << bad;
  EXPECT_THROW(BundleManifest::Parse("nonsense"), FormatError);
}

TEST(BundleManifestTest, ListsEveryDependencyOnce) {
  // Both left and right need leaf and point back to root, so the walk meets a shared entry and a
  // cycle. It lists leaf once and leaves out root itself.
  const BundleManifest::Entry leaf{}, toLeaf{"", 0, {"leaf", "root"}}, root{"", 0, {"left", "right"}};
  const BundleManifest manifest({{"leaf", leaf}, {"left", toLeaf}, {"right", toLeaf}, {"root", root}});
  EXPECT_EQ(manifest.AllDependencies("root"), (std::vector<std::string>{"left", "right", "leaf"}));
}

}  // namespace
}  // namespace corvane
