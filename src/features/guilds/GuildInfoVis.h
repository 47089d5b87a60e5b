#pragma once

#include <cstdint>
#include <string>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxGuild_Summary;

/// Shows a guild's emblem in the image.
void ShowGuildEmblem(const engine::Ref<engine::Image>& image, const std::string& emblemID);

/// Emblem, name and numbers of any guild, for leaderboards and wars. All parts are optional in the template.
class GuildInfoVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// Shows "..." as the name until the guild is loaded. Later calls replace earlier ones.
  void LoadAndSetInfoForGukey(const std::string& guildID, const std::string& frameName);
  /// Ignores null. A negative score or number of wins leaves that part unchanged.
  void SetInfo(const QxGuild_Summary* guild, std::int32_t score, const std::string& frameName, std::int32_t wins);
  void HideAllElements();

 private:
  engine::Ref<engine::Image> frame_, guildEmblem_;
  engine::Ref<engine::Text> guildName_, guildLevel_, guildScore_, guildWins_;
  std::string awaited_;  // the guild that is being loaded
};

}  // namespace corvane
