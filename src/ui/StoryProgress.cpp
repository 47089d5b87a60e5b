#include "ui/StoryProgress.h"

#include "gamedata/GameData.h"

namespace corvane {

bool StoryProgress::Reached(std::string_view regionKey, std::int32_t nodeIndex) {
  const auto* progress = Services::Find<StoryProgress>();
  return progress && progress->HasStoryNodeUnlocked(regionKey, nodeIndex);
}

bool StoryProgress::OpenedBy(const std::string& tunables) {
  const JsonObject& defs = GameData::Current().gameDefs;
  return Reached(defs.Get<std::string>(tunables + "_story_key"), defs.GetOr(tunables + "_node_index", 0));
}

}  // namespace corvane
