#include "features/guilds/GuildMainScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/arena/FriendlyDuels.h"
#include "features/guilds/GuildInfoVis.h"
#include "gamedata/GuildLookups.h"
#include "ui/CameraService.h"
#include "ui/events.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CloseWithoutGuild(ScreenController& screen) {
  if (LocalPlayer().Get<AccountGuild>().HasGuild()) return;
  if (screen.IsRootScreen())
    ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap");
  else
    ScreenDirector::Director().Close(screen);
}

GuildProgress::GuildProgress(std::int32_t xp)
    : fraction(FractionTowardsNextGuildLevel(xp)),
      level(GuildLevelForXP(xp)),
      reached(xp - GuildXPForLevel(level)),
      wanted(fraction < 1 ? GuildXPForLevel(level + 1) - GuildXPForLevel(level) : reached) {}

KeptBoard& GuildMainScreenController::Kept() {
  static KeptBoard board("guildmain", "GuildMainPrefab", "GuildMain", {"atlas-worldboard"});
  return board;
}

void GuildMainScreenController::OnCreated() {
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
  Listen<GuildOpenSetFriendlyDefenseScreenEvent>([](const auto&) { FriendlyDuels::ChooseDefenders(); });
}

void GuildMainScreenController::BeginScreen() { Services::Get<CameraService>().LookAtBoard(); }

void GuildMainScreenController::ScreenDidAppear() {
  Kept().Load(Bound(this, [this] {
    if (ActiveAndEnabled() && Director().CurrentScreen() == this) Kept().Show(true);
  }));
}

void GuildMainScreenController::ScreenWillDisappear() { Kept().Show(false); }

void GuildInfoPanel::Bind(engine::Binding& bind) {
  bind("guildNameText", guildNameText_);
  bind("guildLevelText", guildLevelText_);
  bind("guildXPText", guildXPText_);
  bind("guildXpSlider", guildXpSlider_);
  bind("emblemImage", emblemImage_);
}

void GuildInfoPanel::OnStarted() {
  Refresh();
  Listen<PlayerGuildInformationChanged>([this](const auto&) { Refresh(); });
}

void GuildInfoPanel::Refresh() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  const GuildProgress progress(guild->xp);
  guildXpSlider_->SetValue(progress.fraction);
  NullSafeSetTextFromLoc(guildXPText_, "guild_info_progress",
                         {progress.fraction * 100, progress.reached, progress.wanted});
  NullSafeSetText(guildNameText_, AsTyped(guild->name));
  NullSafeSetTextFromLoc(guildLevelText_, "guild_info_level", {progress.level});
  ShowGuildEmblem(emblemImage_, guild->emblemID);
}

}  // namespace corvane
