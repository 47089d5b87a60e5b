#include "features/hud/AccountInfoPanel.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gamedata/DevNotesManager.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "gamedata/events.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AccountInfoPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("xpSlider", xpSlider_);
  bind("nameText", nameText_);
  bind("levelText", levelText_, Optional);
  bind("vipLevelText", vipLevelText_, Optional);
  bind("xpText", xpText_, Optional);
  bind("emblemImage", emblemImage_, Optional);
  bind("devNotesBadge", devNotesBadge_, Optional);
}

void AccountInfoPanel::OnCreated() {
  Listen<ClientAccountData::Updated>([this](const auto&) { RefreshUI(); });
  Listen<LocaleChanged>([this](const auto&) { RefreshUI(); });
  Listen<PlayerEmblemChanged>([this](const auto&) { NullSafeLoadEmblemImage(); });
  RefreshUI();
}

void AccountInfoPanel::RefreshUI() {
  if (!Session::Current().HasLocalPlayer()) return;
  const ClientAccountData& player = LocalPlayer();
  const float way = player.PercentTowardsNextAccountLevel();
  xpSlider_->SetValue(way);
  NullSafeSetText(nameText_, AsTyped(player.AccountName()));
  NullSafeSetText(levelText_, std::to_string(player.AccountLevel()));
  NullSafeSetTextFromLoc(vipLevelText_, "vip_level_prefix", {player.AccountVIPLevel()});
  NullSafeSetText(xpText_, Culture::Current().Format("{0:P1}", {way}));
  NullSafeLoadEmblemImage();
  if (!devNotesBadge_) return;
  const auto* notes = Services::Find<DevNotesManager>();
  const std::int32_t from = GameData::Current().gameDefs.GetOr("main_hud_dev_notes_badge_unlock_level", 3);
  devNotesBadge_->SetActive(notes && player.AccountLevel() >= from && !notes->HasViewedCurrentVersion());
}

void AccountInfoPanel::NullSafeLoadEmblemImage() {
  if (Session::Current().HasLocalPlayer())
    SafeSetSpriteAsync(emblemImage_, "atlas-avatars", emblemIDToPath(LocalPlayer().AccountEmblemID, false));
}

}  // namespace corvane
