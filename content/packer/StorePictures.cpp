#include "assets/Picture.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"

namespace corvane::content {

void StorePictures(Sources& sources) {
  for (const char* pattern : {"bundles/*.png", "bundles/*.jpg", "bundles/*.webp", "builtin/bundles/*.png"})
    for (const std::string& path : sources.Find(pattern)) {
      const SourceFilePtr file = sources.Take(path);
      sources.Put(path, "picture 1", {file},
                  [path, file] { return AboutFile(path, [&] { return StorePicture(ReadPicture(file->Bytes())); }); });
    }
}

}  // namespace corvane::content
