/*
 * Turns the drawing files into PNG pictures in the bundles. All files are read before the first
 * picture is prepared, because a drawing can use parts from other files. Files in parts/ only
 * supply such parts, under names without a folder, and give no pictures themselves.
 */
#include "content/packer/Drawings.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "engine/drawing/Display.h"

namespace corvane::content {

void DrawPictures(Sources& sources) {
  const std::string builtIn = "builtin/", drawingsFolder = "drawings/";
  const auto drawings = std::make_shared<Drawings>();
  std::vector<std::string> pictures;
  for (const std::string& path : sources.Find(drawingsFolder + "*.drawing")) {
    const SourceFilePtr file = sources.Take(path);
    const std::string folder = path.substr(drawingsFolder.size(), path.rfind('/') + 1 - drawingsFolder.size());
    const bool shared = folder == "parts/";
    const auto names = AboutFile(path, [&] { return drawings->Add(file->Data(), shared ? "" : folder); });
    if (!shared) pictures.insert(pictures.end(), names.begin(), names.end());
  }
  for (const std::string& name : pictures) {
    const auto closure = std::make_shared<const SourceFile>(drawings->Closure(name));
    // Holds its own share of the drawings and a copy of the name, so it still works when called
    // after this step has ended.
    const auto draw = [drawings, name] {
      const std::vector<std::uint8_t> png = engine::WritePng(drawings->Draw(name));
      return std::string(png.begin(), png.end());
    };
    const std::string place =
        name.starts_with(builtIn) ? builtIn + "bundles/" + name.substr(builtIn.size()) : "bundles/" + name;
    sources.Put(place + ".png", "drawing 1", {closure}, draw, Sources::Keep::Yes);
  }
}

}  // namespace corvane::content
