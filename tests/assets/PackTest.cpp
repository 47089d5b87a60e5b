/*
 * Runs the packer over a temporary source folder and opens the result as a catalogue, so that the
 * tests see what a reader of the bundles would get. A test writes its sources with Put, packs them
 * and reads bundles, sheets or the manifest back; the tests of errors feed a table of mistakes to
 * ExpectErrors instead. Source and target last for the whole test, so a second packing meets the
 * output of the first, which is how changed and deleted sources are tested.
 */
#include "content/packer/Pack.h"

#include "assets/BundleCatalogue.h"
#include "assets/Picture.h"
#include "assets/SpriteAtlas.h"
#include "engine/drawing/Display.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"
#include "foundation/Json.h"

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
  // Returns the text of the FormatError, or an empty string if packing succeeds. Any other
  // exception escapes and fails the test.
  std::string PackingError() {
    try {
      Pack();
    } catch (const FormatError& error) {
      return error.what();
    }
    return "";
  }

  struct Mistake {
    std::string path, text, error;
  };
  /// Expects each mistake to be reported on its own, and no error without them.
  void ExpectErrors(std::span<const Mistake> mistakes) {
    // The wrong file is deleted before the next one is written, so mistakes cannot hide one
    // another. The last check then shows that the files a test put there itself cause no error.
    for (const Mistake& mistake : mistakes) {
      Put(mistake.path, mistake.text);
      EXPECT_NE(PackingError().find(mistake.error), std::string::npos) << PackingError();
      Files::Delete(source_.Path() / mistake.path);
    }
    EXPECT_EQ(PackingError(), "");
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
  // These two files were the only sources of arena, so its bundle must vanish from the target too.
  // The exact list below would show a leftover.
  Files::Delete(source_.Path() / "bundles/arena/arena.json");
  Files::Delete(source_.Path() / "bundles/arena/dependencies.txt");
  catalogue = Pack();
  EXPECT_NE(catalogue->Manifest().Find("gamedata")->hash, hash);
  EXPECT_EQ(catalogue->Open("gamedata")->Read("heroes").Text(), "key\nqueen\n");
  EXPECT_EQ(Files::List(target_.Path() / "bundles"),
            (std::vector<std::string>{"AssetBundleManifest", "atlas-segment-mapping", "gamedata"}));
}

TEST_F(PackTest, DownloadsArePackedSmaller) {
  std::string text;
  // The text begins with "0", a line break, then "1 and 4 and 9". The largest square, 19999 *
  // 19999 = 399960001, still fits a 32-bit int.
  for (int i = 0; i < 20000; ++i) text += std::to_string(i * i % 7919) + (i % 3 ? " and " : "\n");
  Put("bundles/gamedata/text.txt", text);
  const std::uint64_t quick = Pack()->Manifest().Find("gamedata")->bytes;
  // The sources are unchanged, so the packer must not keep the quick bundle just because its files
  // are the same.
  content::Pack(source_.Path(), target_.Path(), Bundle::Packing::Small);
  const auto catalogue = BundleCatalogue::OfFolder(target_.Path() / "bundles");
  EXPECT_LT(catalogue->Manifest().Find("gamedata")->bytes, quick);
  EXPECT_EQ(catalogue->Open("gamedata")->Read("text").Text(), text);
}

std::string Png(int width, int height, engine::Color color) {
  engine::Pixels pixels{width, height, {}};
  for (int i = 0; i < width * height; ++i) pixels.data.insert(pixels.data.end(), {color.r, color.g, color.b, color.a});
  const auto png = engine::WritePng(pixels);
  return {png.begin(), png.end()};
}

// Reads a colour from the sheet at a place relative to the sprite's corner, with four bytes to a
// pixel, row by row. The place may lie outside the sprite as long as it is on the sheet, which
// lets a test look at the pixels around it.
engine::Color ColorAt(const engine::Sprite& sprite, float x, float y) {
  const engine::Pixels& sheet = sprite.texture->GetPixels();
  const int place = int(sprite.pixels.y + y) * sheet.width + int(sprite.pixels.x + x);
  const std::uint8_t* color = &sheet.data[std::size_t(place) * 4];
  return {color[0], color[1], color[2], color[3]};
}

TEST_F(PackTest, PicturesOfAnAtlasShareASheet) {
  const engine::Color red{200, 0, 0}, blue{0, 0, 200, 100};
  Put("bundles/atlas-items/coins/Gold.png", Png(30, 20, red));
  Put("bundles/atlas-items/gem.png", Png(5, 50, blue));
  Put("bundles/atlas-items/borders.csv", "sprite,left,right\ngold,10,12\n");
  Put("bundles/startup/logo.png", Png(3, 2, blue));
  const auto catalogue = Pack();

  const SpriteAtlas items("items", catalogue->Open("atlas-items")->Read("items"));
  const engine::SpritePtr gold = items.GetSprite("gold"), gem = items.GetSprite("gem");
  EXPECT_EQ(gold->Size(), (engine::Vec2{30, 20}));
  EXPECT_EQ(gold->border, (engine::Sprite::Border{10, 12, 0, 0}));
  EXPECT_EQ(gold->texture, gem->texture);
  // The sprite covers 0 to 29 by 0 to 19, so the first and last points lie two pixels outside it.
  // They must repeat its colour, or filtered drawing could mix in what lies next to it on the
  // sheet.
  for (const auto& [x, y] : {std::pair{-2, -2}, {0, 0}, {31, 21}}) EXPECT_EQ(ColorAt(*gold, x, y), red);
  // Blue is scaled by alpha: 200 * 100 / 255 = 78.4, stored as 78.
  EXPECT_EQ(ColorAt(*gem, 4, 49), (engine::Color{0, 0, 78, 100})) << "premultiplied by alpha";
  EXPECT_FALSE(items.GetSprite("none"));
  const engine::Pixels logo = ReadPicture(catalogue->Open("startup")->Read("logo").Bytes());
  EXPECT_EQ(logo.width, 3);
}

TEST_F(PackTest, PicturesThatDoNotFitGoOntoAnotherSheet) {
  // Two such pictures need 2400 pixels in one direction, which a sheet does not offer, so b moves
  // to a second one. Once the atlas is split, no bundle has its plain name, and the mapping tells
  // which sheet holds a sprite.
  for (const char* name : {"a", "b"}) Put("bundles/atlas-maps/" + std::string(name) + ".png", Png(1200, 1200, {}));
  const auto catalogue = Pack();
  EXPECT_FALSE(catalogue->Open("atlas-maps"));
  EXPECT_TRUE(SpriteAtlas("maps-1", catalogue->Open("atlas-maps-1")->Read("maps-1")).GetSprite("b"));
  EXPECT_EQ(catalogue->Open("atlas-segment-mapping")->Read("atlas-segment-mapping").Text(),
            "atlas,sprite,segment\nmaps,a,0\nmaps,b,1\n");
}

TEST_F(PackTest, ErrorsNameTheFile) {
  const Mistake cases[] = {
      {"bundles/lost.csv", "", "content/bundles/lost.csv must be in the folder of a bundle"},
      {"bundles/Upper/a.csv", "", "content/bundles/Upper: names of bundles"},
      {"bundles/good/more/a.json", "", "content/bundles/good/a.csv and content/bundles/good/more/a.json"},
      {"bundles/good/dependencies.txt", "none", "content/bundles/good/dependencies.txt: there is no bundle 'none'"},
      {"bundles/atlas-a/a.png", "no picture", "content/bundles/atlas-a/a.png is not a PNG"},
      {"bundles/atlas-a/a.png", "\x89PNG___________________________", "content/bundles/atlas-a/a.png is too large"},
      {"bundles/good/b.png", "no picture", "content/bundles/good/b.png: Not a PNG"},
      {"elsewhere/a.csv", "", "content/elsewhere/a.csv"},
  };
  // Stays for all cases: it gives the bundle valid content, and more/a.json clashes with it
  // because entries are named without folder and extension.
  Put("bundles/good/a.csv", "");
  ExpectErrors(cases);
}

TEST_F(PackTest, ErrorsInAHeroNameItsSheetAndTheField) {
  Put("bundles/gamedata/heroes/heroes.csv",
      "heroKey,heroName,className,archetype,element,faction,heroType,subType,natStars,bundle\n");
  Put("bundles/gamedata/equipment/equipment_artifacts.csv", "artifactKey,required_archetype\n");
  // The part named loop uses itself, yet this file alone causes no error, as the last check of
  // ExpectErrors shows. Only a portrait that uses it brings the error out.
  Put("drawings/parts/grounds.drawing", "[ground.fire]\n[loop]\nuse loop\n");
  Put("heroes/roles/attack.json", "{}");
  Put("heroes/archetypes/knight.json", R"({"name": {"en_us": "Knight", "de": "Ritter"}})");
  // Makes a valid sheet with one field replaced or added. The value is wrapped in an object for
  // parsing and then taken out, so it can be a number, text, list or object. Setting stars to 3
  // changes nothing, which leaves the file name as the only mistake.
  const auto sheet = [](const char* field, const char* value) {
    JsonObject hero = JsonObject::Parse(R"({"name": {"en_us": "Odrin", "de": "Odrin"}, "stars": 3, "role": "attack",
                                            "portrait": []})");
    hero.Put(field, JsonObject::Parse(std::string("{\"value\": ") + value + '}').At("value"));
    return hero.ToJson();
  };
  const Mistake cases[] = {
      {"heroes/knight.json", sheet("stars", "3"), "content/heroes/knight.json: A sheet is called after"},
      {"heroes/knight_fyre.json", sheet("stars", "3"), "'fyre' is not a valid element"},
      {"heroes/knight_fire.json", sheet("stars", "\"many\""), "content/heroes/knight_fire.json: JSON property 'stars'"},
      {"heroes/knight_fire.json", sheet("role", "\"cook\""), "'cook' is not a valid role"},
      {"heroes/knight_fire.json", sheet("abilites", "[]"), "There is no field 'abilites'"},
      {"heroes/knight_fire.json", sheet("columns", R"({"hpMood": 1})"), "no column 'hpMood'"},
      {"heroes/knight_fire.json", sheet("portrait", "3"), "JSON property 'portrait'"},
      {"heroes/knight_fire.json", sheet("portrait", R"(["use swrd"])"), "[figure.knight_fire] use swrd: There is no"},
      {"heroes/knight_fire.json", sheet("portrait", R"(["use loop"])"), "It uses itself"},
  };
  ExpectErrors(cases);
}

}  // namespace
}  // namespace corvane
