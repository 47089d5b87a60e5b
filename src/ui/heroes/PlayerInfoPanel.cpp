/*
 * Shows a player's summary, which is either passed in directly or requested by id from the
 * GlobalDataCache. Both ways end in the virtual setPlayer with a summary, which fills the panel
 * and then requests the guild separately. Replies can arrive after the panel has moved on, so each
 * is checked against the state at that time: awaited_ for the player, the guild id in summary_ for
 * the guild. A long press opens the details if the last caller allowed it.
 */
#include "ui/heroes/PlayerInfoPanel.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "gamedata/Lookups.h"
#include "protocol/guild.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void PlayerInfoPanel::Bind(engine::Binding& bind) {
  bind("playerNameText", playerNameText_);
  bind("playerAccountImage", playerAccountImage_, Need::Optional);
  bind("playerVIPLevelText", playerVIPLevelText_, Need::Optional);
  bind("playerAccountLevelText", playerAccountLevelText_, Need::Optional);
  bind("playerGuildNameText", playerGuildNameText_, Need::Optional);
  bind("playerGuildImage", playerGuildImage_, Need::Optional);
  bind.Value("mirrorMatchOn", mirrorMatchOn);
}

void PlayerInfoPanel::OnCreated() {
  if (playerAccountImage_)
    playerAccountImage_->Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add(
        Bound(this, [this] { TellMore(); }));
  // A summary that was set before this call is kept.
  if (!summary_) clearPlayer();
}

void PlayerInfoPanel::setPlayer(const std::string& playerID, bool throwDialogOnLoadFail, bool showLoadingSpinner) {
  // The order matters: clearPlayer also empties awaited_, so setting the id first would make the
  // reply look outdated.
  clearPlayer();
  awaited_ = playerID;
  const auto show = [=, this](bool, const std::vector<const QxAccount_PlayerSummary*>& results) {
    // If A and then B are requested, the reply for A finds B in awaited_ and is dropped. Setting a
    // summary directly empties awaited_ and so drops pending replies too.
    if (awaited_ != playerID) return;
    // The success flag is ignored; a first entry that is not null is what counts.
    if (!results.empty() && results.front()) return setPlayer(results.front(), true);
    if (throwDialogOnLoadFail) OfferRetry(playerID);
  };
  GlobalDataCache::getPlayerData({playerID}, Bound(this, show),
                                 showLoadingSpinner ? TapShieldType::Show : TapShieldType::None);
}

// Confirming requests the same player again with dialog and spinner switched on, so another
// failure asks again. Cancelling closes the surrounding screen.
void PlayerInfoPanel::OfferRetry(const std::string& playerID) {
  // A dialog with this panel stays open.
  const auto leave = [this] {
    auto* screen = Object().GetInParents<ScreenController>();
    if (screen && !dynamic_cast<ScreenDialogController*>(screen)) ScreenDirector::Director().Close(*screen);
  };
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "Error",
       .message = "Could not load player information",
       .onConfirmed = Bound(this, [this, playerID] { setPlayer(playerID, true, true); }),
       .onCancelled = Bound(this, leave),
       .showsCancelButton = true,
       .confirmButtonTitle = "Retry"});
}

void PlayerInfoPanel::setPlayer(const QxAccount_PlayerSummary* summary, bool showSummary) {
  // The panel keeps its own copy, so the caller's summary only has to exist during this call.
  summary_ = summary ? std::optional(*summary) : std::nullopt;
  awaited_.clear();
  tellsMore_ = showSummary;
  // The guild arrives later than the rest. Until then the previous player's guild must not appear
  // beside the new name.
  ShowGuild(nullptr);
  SafeSetActive(playerAccountImage_, summary_.has_value());
  SafeSetActive(playerVIPLevelText_, summary_.has_value());
  if (!summary_) {
    for (const auto& text : {playerNameText_, playerAccountLevelText_}) NullSafeSetText(text, "");
    return;
  }
  const std::string name = AsTyped(summary_->accountName);
  // Same id as the local player means the opponent is the player's own team, which is only pointed
  // out if the template switched this on.
  const bool isMirror = mirrorMatchOn && summary_->playerID == LocalPlayer().KesplayerGukey().ToString();
  NullSafeSetText(playerNameText_, isMirror ? Localized("mission_launch_mirror_match", {name}) : name);
  NullSafeSetTextFromLoc(playerVIPLevelText_, "label_number", {VIPLevels.LevelForXP(summary_->vipXP)});
  NullSafeSetTextFromLoc(playerAccountLevelText_, "label_number", {AccountLevels.LevelForXP(summary_->accountXP)});
  SafeSetSpriteAsync(playerAccountImage_, "atlas-avatars", emblemIDToPath(summary_->accountEmblemID, false),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});

  const std::string& guildID = summary_->lastGuildID;
  if (guildID.empty() || (!playerGuildNameText_ && !playerGuildImage_)) return;
  // The lambda copies the id, because guildID refers to a string inside summary_, which may be
  // replaced before the reply.
  const auto show = [this, guildID](bool success, const std::vector<const QxGuild_Summary*>& guilds) {
    if (success && !guilds.empty() && summary_ && summary_->lastGuildID == guildID) ShowGuild(guilds.front());
  };
  GlobalDataCache::getGuildData({guildID}, Bound(this, show), TapShieldType::None);
}

void PlayerInfoPanel::ShowGuild(const QxGuild_Summary* guild) {
  SafeSetActive(playerGuildImage_, guild != nullptr);
  SafeSetActive(playerGuildNameText_, guild != nullptr);
  if (!guild) return;
  NullSafeSetText(playerGuildNameText_, AsTyped(guild->name));
  SafeSetSpriteAsync(playerGuildImage_, "guild-icons", emblemIDToPath(guild->emblemID, true),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
}

void PlayerInfoPanel::TellMore() {
  // tellsMore_ comes from showSummary of the last setPlayer, so a panel can show a player without
  // offering details.
  if (!tellsMore_ || !summary_ || summary_->playerID.empty()) return;
  ScreenDirector::Director().PushDialogWithKey(
      "PlayerInfo", [id = summary_->playerID](IPlayerInfo& dialog) { dialog.SetPlayerGukey(id); });
}

}  // namespace corvane
