#include "content/packer/Drawings.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "engine/drawing/Display.h"

namespace corvane::content {

void DrawPictures(Sources& sources) {
  const auto drawings = std::make_shared<Drawings>();
  std::map<std::string, std::string> bundles;
  for (const std::string& path : sources.Find("drawings/*.drawing")) {
    const std::string folder = path.substr(sizeof "drawings/" - 1, path.rfind('/') - sizeof "drawings/" + 1);
    for (const std::string& name : AboutFile(path, [&] { return drawings->Add(sources.Take(path)->Data()); }))
      if (folder != "parts") bundles.emplace(name, folder);
  }
  for (const auto& [name, bundle] : bundles) {
    const auto closure = std::make_shared<const SourceFile>(drawings->Closure(name));
    sources.Put(
        "bundles/" + bundle + '/' + name + ".png", "drawing 1", {closure},
        [drawings, name] {
          const std::vector<std::uint8_t> png = engine::WritePng(drawings->Draw(name));
          return std::string(png.begin(), png.end());
        },
        Sources::Keep::Yes);
  }
}

}  // namespace corvane::content
