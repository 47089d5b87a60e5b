/*
 * Combines the PNG pictures of each folder `bundles/atlas-*` into sheets with a table of sprites.
 * TakePictures reads the sizes and sorts by height, ArrangeAll distributes the pictures to sheets,
 * and Draw copies the pixels. Arranging needs only the headers of the files; the drawing is handed
 * to the sources as a function together with its inputs. An atlas that does not fit on one sheet
 * is divided into numbered ones, and a table records on which of them a sprite is.
 */
#include <cstring>

#include "assets/Picture.h"
#include "assets/SpriteAtlas.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "foundation/Errors.h"
#include "foundation/Table.h"
#include "foundation/TextTools.h"

namespace corvane::content {
namespace {

using engine::Pixels;

const std::string start = "bundles/atlas-";

constexpr int largestSheet = 2048;
/// Pictures are aligned to a grid, and their edges are repeated. Otherwise neighbours would mix when sheets are halved
/// for small sizes.
constexpr int margin = 4;

// The position is the corner of the cell including its margin; the picture itself begins `margin`
// further right and down.
struct Picture {
  std::string path;
  std::string name;
  SourceFilePtr file;
  int width = 0, height = 0;  // with margin, rounded up to the grid
  int x = 0, y = 0;
};

/// Reads the size from the header of the PNG file, without unpacking it.
int SideOf(const Picture& picture, std::size_t offset) {
  const std::string& png = picture.file->Data();
  // In a PNG file the width is at byte 16 and the height at byte 20, so 24 bytes are enough for
  // both.
  if (png.size() < 24 || png.substr(1, 3) != "PNG")
    throw FormatError("content/" + picture.path + " is not a PNG picture");
  std::uint32_t side = 0;
  // PNG stores numbers with the highest byte first.
  for (std::size_t i = 0; i < 4; ++i) side = side << 8 | static_cast<std::uint8_t>(png[offset + i]);
  // The limit is 2040, which gives a cell of exactly 2048. ArrangeAll relies on every cell fitting
  // on an empty sheet.
  if (side == 0 || side > largestSheet - 2 * margin)
    throw FormatError("content/" + picture.path + " is too large for an atlas");
  // Adds the margin on both sides and rounds up to a multiple of 4: 50 becomes 58, then 60.
  return (static_cast<int>(side) + 2 * margin + margin - 1) / margin * margin;
}

std::vector<Picture> TakePictures(Sources& sources, const std::string& folder) {
  std::vector<Picture> pictures;
  std::map<std::string, std::string> names;
  for (const std::string& path : sources.Find(folder + "*.png")) {
    Picture& picture = pictures.emplace_back(path, LowerCase(AssetName(path)), sources.Take(path));
    // Sprites are found by their lower-case name alone, so `Sword.png` and `sword.png` must not be
    // in one atlas.
    const auto [other, added] = names.emplace(picture.name, path);
    if (!added) throw FormatError("Two files of one name: content/" + other->second + " and content/" + path);
  }
  OnAllCores(pictures.size(), [&](std::size_t i) {  // many pictures must be drawn first
    pictures[i].width = SideOf(pictures[i], 16);
    pictures[i].height = SideOf(pictures[i], 20);
  });
  // Sort by height, so that pictures in a row are similar.
  std::ranges::stable_sort(pictures, std::greater(), &Picture::height);
  return pictures;
}

struct Sheet {
  std::vector<Picture> pictures;
  int width = 0, height = 0;
};

/// Arranges as many pictures as possible in rows.
Sheet Arrange(const std::vector<Picture>& pictures, int width) {
  Sheet sheet{{}, width, 0};
  int x = 0, y = 0;
  // Goes through a copy, as the position holds only for this width. With a width of 128 and three
  // pictures of 60, the third would end at 180 and begins a new row below the highest picture so
  // far.
  for (Picture picture : pictures) {
    if (x + picture.width > width) {
      x = 0;
      y = sheet.height;
    }
    // Stops at the first picture without a place instead of trying smaller ones. The result is
    // thus always the beginning of the list, and ArrangeAll can erase that many from its front.
    if (picture.width > width || y + picture.height > largestSheet) break;
    picture.x = x;
    picture.y = y;
    x += picture.width;
    sheet.height = std::max(sheet.height, y + picture.height);
    sheet.pictures.push_back(std::move(picture));
  }
  return sheet;
}

std::vector<Sheet> ArrangeAll(std::vector<Picture> pictures) {
  std::vector<Sheet> sheets;
  while (!pictures.empty()) {
    Sheet sheet;
    // Tries growing widths until all pictures fit on a sheet that is not higher than wide. If none
    // is enough, the attempt with 2048 remains, and the pictures it could not hold go to the next
    // sheet.
    for (int width = 128; width <= largestSheet; width *= 2) {
      sheet = Arrange(pictures, width);
      if (sheet.pictures.size() == pictures.size() && sheet.height <= width) break;
    }
    pictures.erase(pictures.begin(), pictures.begin() + static_cast<std::ptrdiff_t>(sheet.pictures.size()));
    sheets.push_back(std::move(sheet));
  }
  return sheets;
}

// Also writes `margin` pixels around the picture, so `left` and `top` must leave this space.
// Clamping repeats the nearest edge pixel there: x = -3 reads column 0.
void Copy(const Pixels& from, Pixels& sheet, int left, int top) {
  const auto pixel = [](auto& pixels, int x, int y) {
    return pixels.data.data() + (std::size_t(y) * std::size_t(pixels.width) + std::size_t(x)) * 4;
  };
  for (int y = -margin; y < from.height + margin; ++y)
    for (int x = -margin; x < from.width + margin; ++x)
      std::memcpy(pixel(sheet, left + x, top + y),
                  pixel(from, std::clamp(x, 0, from.width - 1), std::clamp(y, 0, from.height - 1)), 4);
}

std::string Draw(const Sheet& sheet, const CSVRowByKey& borders) {
  Pixels pixels{sheet.width, sheet.height, {}};
  // New bytes are 0, so gaps between the pictures stay transparent.
  pixels.data.resize(std::size_t(sheet.width) * std::size_t(sheet.height) * 4);
  std::map<std::string, engine::Sprite> sprites;
  for (const Picture& picture : sheet.pictures) {
    const Pixels own = AboutFile(picture.path, [&] { return ReadPicture(picture.file->Bytes()); });
    const int x = picture.x + margin, y = picture.y + margin;
    Copy(own, pixels, x, y);
    engine::Sprite& sprite = sprites[picture.name];
    // The sprite covers the picture without its margin.
    sprite.pixels = {float(x), float(y), float(own.width), float(own.height)};
    if (const Row row = borders.Find(picture.name))
      sprite.border = {row.GetOr("left", 0.0f), row.GetOr("right", 0.0f), row.GetOr("top", 0.0f),
                       row.GetOr("bottom", 0.0f)};
  }
  return SpriteAtlas::Store(sprites, pixels);
}

}  // namespace

void PackAtlases(Sources& sources) {
  std::set<std::string> atlases;
  // Collects the names before the loop below changes the sources. `bundles/atlas-skills/a.png`
  // belongs to the atlas `skills`.
  for (const std::string& path : sources.Find(start + "*.png"))
    atlases.insert(path.substr(start.size(), path.find('/', start.size()) - start.size()));

  std::string segments = "atlas,sprite,segment\n";
  for (const std::string& atlas : atlases) {
    const std::string folder = start + atlas + '/';
    const std::vector<Sheet> sheets = ArrangeAll(TakePictures(sources, folder));
    // The file is optional; a table without rows gives no sprite a border.
    const SourceFilePtr borders = sources.Has(folder + "borders.csv") ? sources.Take(folder + "borders.csv")
                                                                      : std::make_shared<const SourceFile>("sprite\n");
    for (std::size_t i = 0; i < sheets.size(); ++i) {
      // A single sheet keeps the name of the atlas, several are called `skills-0`, `skills-1` and
      // so on.
      const std::string name = sheets.size() == 1 ? atlas : atlas + '-' + std::to_string(i);
      std::string work = "atlas 1";
      std::vector<SourceFilePtr> inputs{borders};
      for (const Picture& picture : sheets[i].pictures) {
        work += ' ' + picture.name;
        inputs.push_back(picture.file);
        // Sprites of an atlas with only one sheet are left out, as their place is clear.
        if (sheets.size() > 1) segments += atlas + ',' + picture.name + ',' + std::to_string(i) + '\n';
      }
      // The function holds its own copies, so it does not depend on variables of this loop.
      sources.Put(start + name + '/' + name, work, inputs, [sheet = sheets[i], borders, folder] {
        return Draw(sheet, CSVRowByKey("content/" + folder + "borders.csv", borders->Data()));
      });
    }
  }
  // Written even if no atlas was divided; then it has only its header.
  sources.Put("bundles/atlas-segment-mapping/atlas-segment-mapping.csv", segments);
}

}  // namespace corvane::content
