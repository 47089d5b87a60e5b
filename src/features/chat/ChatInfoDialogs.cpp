#include "features/chat/ChatInfoDialogs.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "features/arena/FriendlyDuels.h"
#include "features/chat/ChatManager.h"
#include "features/chat/IgnoreButton.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/BarracksManager.h"
#include "gamedata/Lookups.h"
#include "session/Dialogs.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- players ---

void ChatPlayerInfoDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("playerInfo", playerInfo_);
  bind("repHero", repHero_, Optional);
  bind("ArenaRankText", ArenaRankText_, Optional);
  bind("TrophyCountText", TrophyCountText_, Optional);
  bind("BlockButton", BlockButton_);
  bind("VisitBarracksButton", VisitBarracksButton_);
  bind("DuelButton", DuelButton_, Optional);
  bind("InviteFriendButton", InviteFriendButton_);
  bind("MessageButton", MessageButton_, Optional);
  bind("playerSummarySpinner", playerSummarySpinner_, Optional);
  bind("RepHeroSpinner", RepHeroSpinner_, Optional);
}

void ChatPlayerInfoDialog::OnCreated() {
  ScreenDialogController::OnCreated();
  InviteFriendButton_->onClick.Add([this] { OnInviteFriendSelected(); });
  if (MessageButton_) MessageButton_->onClick.Add([this] { OnMessageSelected(); });

  // Both leave the current screen, which is not allowed during a battle.
  const auto unlessFighting = [](const engine::Ref<engine::Button>& button, const std::string& refusal, auto action) {
    if (!button) return;
    button->onClick.Add([refusal, action] {
      if (!BaseMissionVisualizer::GetCurrentVisualizer()) return action();
      TellPlayer(refusal + "_title", refusal + "_desc");
    });
  };
  unlessFighting(VisitBarracksButton_, "playerInfoVisit_error",
                 [this] { Services::Get<BarracksManager>().ShowBarracks(PlayerGukey_); });
  unlessFighting(DuelButton_, "playerInfoDuel_error", [this] { FriendlyDuels::BeginDuel(PlayerGukey_.ToString()); });
}

void ChatPlayerInfoDialog::BeginScreen() {
  ScreenDialogController::BeginScreen();
  const float opacity = BaseMissionVisualizer::GetCurrentVisualizer() ? 0.5f : 1;
  for (const auto& button : {VisitBarracksButton_, DuelButton_})
    if (button) button->Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(opacity);
  SafeSetActive(MessageButton_, false);  // there is no screen yet that shows the answers
  for (const auto& spinner : {playerSummarySpinner_, RepHeroSpinner_}) SafeSetActive(spinner, false);
}

void ChatPlayerInfoDialog::SetPlayerGukey(const std::string& playerID) {
  const QxGukey id(playerID);
  if (id == PlayerGukey_) return;
  PlayerGukey_ = id;
  const bool isOther = id != LocalPlayer().KesplayerGukey();
  const auto friendship = LocalPlayer().Get<FriendsManager>().GetFriendshipStatus(id);
  InviteFriendButton_->SetInteractable(isOther && friendship != FriendsManager::FriendshipStatus::Friend);
  for (const auto& text : {TrophyCountText_, ArenaRankText_}) NullSafeSetText(text, "...");
  BlockButton_->SetPlayer(id);
  playerInfo_->clearPlayer();
  if (repHero_) repHero_->setCharacter(nullptr);
  SafeSetActive(playerSummarySpinner_, true);
  SafeSetActive(RepHeroSpinner_, false);
  const auto take = [this, id](bool success, const std::vector<const QxAccount_PlayerSummary*>& players) {
    if (id == PlayerGukey_) OnPlayerSummary(success, players.empty() ? nullptr : players.front());
  };
  GlobalDataCache::getPlayerData({playerID}, Bound(this, take), TapShieldType::None, true);
}

void ChatPlayerInfoDialog::OnPlayerSummary(bool success, const QxAccount_PlayerSummary* summary) {
  SafeSetActive(playerSummarySpinner_, false);
  if (!success) {
    DialogDidCancel();
    return Dialogs::Current().PresentBasicConnectionErrorDialog("", false);
  }
  if (!summary) return;
  playerSummary_ = *summary;
  playerInfo_->setPlayer(summary, false);
  NullSafeSetTextFromLoc(TrophyCountText_, "info_popup_trophy_text", {summary->trophyCount});
  NullSafeSetTextFromLoc(ArenaRankText_, "info_popup_arena_rank", {ArenaRankForTrophyCount(summary->trophyCount)});
  ShowRepHero(playerSummary_.representativeHeroID);
}

void ChatPlayerInfoDialog::ShowRepHero(const std::string& heroID) {
  if (!repHero_ || !QxGukey::IsGukey(heroID)) return;
  const QxGukey id(heroID);
  if (auto known = GlobalDataCache::getCharacterForKey(id)) return repHero_->setCharacter(std::move(known));
  SafeSetActive(RepHeroSpinner_, true);
  const auto show = [this, heroID](std::shared_ptr<Character> hero) {
    if (hero) GlobalDataCache::addCharacterData(hero);
    if (heroID != playerSummary_.representativeHeroID) return;
    SafeSetActive(RepHeroSpinner_, false);
    repHero_->setCharacter(std::move(hero));
  };
  GlobalDataCache::requestCharacter(PlayerGukey_, id, TapShieldType::None, Bound(this, show));
}

void ChatPlayerInfoDialog::OnInviteFriendSelected() {
  if (playerSummary_.playerID != PlayerGukey_.ToString()) return;  // not loaded yet
  InviteFriendButton_->SetInteractable(false);
  const auto allowAgain = [this] { InviteFriendButton_->SetInteractable(true); };
  LocalPlayer().Get<FriendsManager>().RequestCreateInvitation(playerSummary_, {.onFailure = Bound(this, allowAgain)});
}

void ChatPlayerInfoDialog::OnMessageSelected() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild || !guild->FindMember(PlayerGukey_.ToString()))
    return TellPlayer("chat_dm_not_allowed_title", "chat_dm_not_allowed_message");
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "chat_dm_title",
                                                   .message = "chat_dm_message",
                                                   .onTextConfirmed =
                                                       [id = PlayerGukey_](const std::string& typed) {
                                                         LocalPlayer().Get<ChatManager>().SendMessageToUser(
                                                             LocalPlayer().AccountName(), id, typed);
                                                       },
                                                   .showInputText = true});
}

// --- equipment ---

void ChatItemInfoDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("equipmentPanel", equipmentPanel_);
  bind("jewelStats", jewelStats_, Optional);
}

void ChatItemInfoDialog::SetEquipment(const std::shared_ptr<Equipment>& piece) {
  equipmentPanel_->setEquipment(piece);
  for (std::size_t i = 0; i < jewelStats_.size(); ++i) {
    const bool isThere = i < piece->jewelSlots.size();
    SafeSetActive(jewelStats_[i], isThere);
    const Jewel* jewel = isThere ? piece->jewelSlots[i].jewel.get() : nullptr;
    NullSafeSetText(jewelStats_[i], jewel ? jewel->GetLocalizedStatAndAmountText() : "");
  }
}

}  // namespace corvane
