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

/// The badge of any guild, as boards and wars show it. Its template has what it needs of the parts.
class GuildInfoVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// By its key as text. Until the server has answered, it has no name; only the last guild asked for counts.
  void LoadAndSetInfoForGukey(const std::string& guildID, const std::string& frameName);
  /// Nothing happens without a guild. A score or wins below 0 leave those parts as they are.
  void SetInfo(const QxGuild_Summary* guild, std::int32_t score, const std::string& frameName, std::int32_t wins);
  void HideAllElements();

 private:
  engine::Ref<engine::Image> frame_, guildEmblem_;
  engine::Ref<engine::Text> guildName_, guildLevel_, guildScore_, guildWins_;
  std::string awaited_;  // the guild last asked for
};

}  // namespace corvane
