#include "features/guilds/GuildInfoVis.h"

#include "account/GlobalDataCache.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gamedata/GuildLookups.h"
#include "gamedata/Lookups.h"
#include "protocol/guild.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ShowGuildEmblem(const engine::Ref<engine::Image>& image, const std::string& emblemID) {
  SafeSetSpriteAsync(image, "guild-icons", emblemIDToPath(emblemID, true));
}

void GuildInfoVis::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("frame", frame_, Optional);
  bind("guildEmblem", guildEmblem_, Optional);
  bind("guildName", guildName_, Optional);
  bind("guildLevel", guildLevel_, Optional);
  bind("guildScore", guildScore_, Optional);
  bind("guildWins", guildWins_, Optional);
}

void GuildInfoVis::LoadAndSetInfoForGukey(const std::string& guildID, const std::string& frameName) {
  awaited_ = guildID;
  NullSafeSetText(guildName_, "...");
  SafeSetActive(guildLevel_, false);
  const auto show = [this, guildID, frameName](bool success, const std::vector<const QxGuild_Summary*>& guilds) {
    if (success && !guilds.empty() && awaited_ == guildID) SetInfo(guilds.front(), -1, frameName, -1);
  };
  GlobalDataCache::getGuildData({guildID}, Bound(this, show), TapShieldType::None);
}

void GuildInfoVis::SetInfo(const QxGuild_Summary* guild, std::int32_t score, const std::string& frameName,
                           std::int32_t wins) {
  if (!guild) return;
  awaited_.clear();
  SafeSetActive(guildName_, true);
  NullSafeSetText(guildName_, AsTyped(guild->name));
  SafeSetActive(guildLevel_, guild->xp >= 1);
  NullSafeSetText(guildLevel_, std::to_string(GuildLevelForXP(guild->xp)));
  SafeSetActive(guildEmblem_, true);
  ShowGuildEmblem(guildEmblem_, guild->emblemID);
  if (!frameName.empty()) {
    SafeSetActive(frame_, true);
    SafeSetSpriteAsync(frame_, "atlas-guild-war", frameName);
  }
  if (score >= 0) {
    SafeSetActive(guildScore_, true);
    NullSafeSetTextFromLoc(guildScore_, "label_number", {score});
  }
  if (wins >= 0) {
    SafeSetActive(guildWins_, true);
    NullSafeSetText(guildWins_, std::to_string(wins));
  }
}

void GuildInfoVis::HideAllElements() {
  awaited_.clear();
  for (const auto& image : {frame_, guildEmblem_}) SafeSetActive(image, false);
  for (const auto& text : {guildName_, guildLevel_, guildScore_, guildWins_}) SafeSetActive(text, false);
}

}  // namespace corvane
