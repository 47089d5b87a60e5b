#include "content/packer/Score.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "foundation/Json.h"

namespace corvane::content {

void PlayScores(Sources& sources) {
  for (const std::string& path : sources.Find("*.score")) {
    const SourceFilePtr score = sources.Take(path);
    const auto play = [path, score] {
      return AboutFile(path, [&] { return WriteVorbis(PlayScore(JsonObject::Parse(score->Data()))); });
    };
    sources.Put(path.substr(0, path.size() - 5) + "ogg", "score 2", {score}, play, Sources::Keep::Yes);
  }
}

}  // namespace corvane::content
