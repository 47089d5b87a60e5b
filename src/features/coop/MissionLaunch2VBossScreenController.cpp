#include "features/coop/MissionLaunch2VBossScreenController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatCoopDialogController.h"
#include "features/chat/ChatMessage.h"
#include "features/chat/events.h"
#include "features/coop/CoopLobbySlot.h"
#include "features/coop/events.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/launch/TeamSlots.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/NodeData.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButton.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void MissionLaunch2VBossScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("leader", leader_);
  bind("follower", follower_);
  MissionLaunchBaseScreenController::Bind(bind);
  bind("cancelButton", cancelButton_);
  bind("inviteButton", inviteButton_, Optional);
  bind("countDownTimer", countDownTimer_);
  bind("partnerTab", partnerTab_, Optional);
  bind("chat", chat_, Optional);
}

void MissionLaunch2VBossScreenController::OnCreated() {
  MissionLaunchBaseScreenController::OnCreated();
  follower_->teamSlots->onTapped.Add([this](const Hero& hero) { toggleCharacter(hero, false); });
  // Ask about empty slots now, since the battle starts without waiting for answers.
  confirmButton->onClick.Add([this] { ConfirmEmptyPlaces(Bound(this, [this] { SetReady(true); })); });
  cancelButton_->onClick.Add([this] { SetReady(false); });
  if (inviteButton_)
    inviteButton_->onClick.Add([this] {
      if (!inviting_.Running()) inviting_ = Run(InviteAgain());
    });
  SafeSetActive(cancelButton_, false);
  SafeSetActive(inviteButton_, false);
  SafeSetActive(countDownTimer_, false);
  confirmButton->SetInteractable(false);
  Keep(CommsManager::Instance().AddServerMessageListener<QxMultiplayer_StateMessage>(
      [this](const QxMultiplayer_StateMessage& message) { OnRoomState(message.state); }));
  Listen<PlayerDidLoginMessage>([this](const auto&) {
    asking_.Stop();
    asking_ = engine::Run(AskForRoom(), this);  // even while another screen covers this one
  });
}

void MissionLaunch2VBossScreenController::ScreenDidAppear() {
  MissionLaunchBaseScreenController::ScreenDidAppear();
  Run(FollowPartner());
  Run(RefreshClock());
}

void MissionLaunch2VBossScreenController::EndScreen() {
  MissionLaunchBaseScreenController::EndScreen();
  if (!onResult_) return;  // the player never entered a room
  EventManager::Fire(CoopNews(CoopNews::Kind::Players, 0));
  EventManager::Fire(CoopRoomChanged({}));
  if (leavesRoom_) CommsManager::Instance().SendServerMessage(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
}

void MissionLaunch2VBossScreenController::Enter(const QxMultiplayer_State& room,
                                                std::shared_ptr<const MissionXML> mission,
                                                CoopLaunchScreenResultDelegate onResult) {
  onResult_ = std::move(onResult);
  room_ = room;
  if (!room.metaData.empty()) Logger::Guard([&] { metaData_ = JsonObject::Parse(room.metaData); });
  MissionLaunchSetup setup;
  setup.type = MissionType::Coop2VBoss;
  setup.context = BusyContext::None;  // heroes that are busy elsewhere are allowed
  setup.mission = std::move(mission);
  setup.missionHelpKey = room.missionXML;
  setup.needsAirship = false;
  const std::string regionKey = metaData_.GetOr("regionKey", ""), nodeKey = metaData_.GetOr("nodeKey", "");
  const auto region = LocalPlayer().Get<WorldMap>().GetCoopRegionForKey(regionKey);
  if (const auto node = region ? region->GetNodeDataForKey(nodeKey) : nullptr) {
    difficulty_ = region->GetIndexForKey(nodeKey) + 1;
    setup.nodeLevel = node->nodeLevel;
    setup.title = Localized("coop_dungeon_floor_x", {difficulty_});
    setup.currencyCost = region->CurrencyCostForNodeKey(nodeKey);
    setup.itemDropsKey = NodeTypeData::Of(nodeKey).ItemDropsType;
  }
  setup.initialIDs = LastUsedTeamManager::GetLastUsedTeam(regionKey, true);
  std::erase_if(setup.initialIDs, [](const QxGukey& id) { return !LocalPlayer().checkHeroIDExists(id); });
  setup.onResult = [this](const MissionLaunchScreenResult& launch) { HandOver(launch); };
  teamSlots = Own()->teamSlots;
  Other()->teamSlots->Open(setup.mission->TeamSize);
  Initialize(std::move(setup));
  if (!setup_.mission->Stages.empty()) LoadEnemyData();
  SafeSetActive(enemyContainer, true);
  NullSafeSetTextFromLoc(confirmButtonText, "coop_dungeon_ready_button", {setup_.currencyCost});
  EventManager::Fire(CoopRoomChanged(metaData_.GetOr("chatRoomKey", "")));
  if (chat_) engine::Run(chat_->WaitToEnter(), this);
  OnPartnerChanged({});
  OnRoomState(room);
}

// --- room ---

const QxMultiplayer_Team* MissionLaunch2VBossScreenController::TeamOf(const QxGukey& player) const {
  const auto team = std::ranges::find(room_.teams, player, &QxMultiplayer_Team::ownerGukey);
  return team == room_.teams.end() ? nullptr : &*team;
}

bool MissionLaunch2VBossScreenController::IsLocalPlayerLeader() const {
  return room_.leaderGukey.IsEmpty() || room_.leaderGukey == LocalPlayer().KesplayerGukey();
}

bool MissionLaunch2VBossScreenController::CanBeReady() const {
  const QxMultiplayer_Team* own = TeamOf(LocalPlayer().KesplayerGukey());
  return own && !own->heroes.empty() && room_.teams.size() > 1;
}

void MissionLaunch2VBossScreenController::OnRoomState(const QxMultiplayer_State& room) {
  if (gameAttemptedToStart_ || !onResult_) return;
  knowsRoom_ = true;
  const QxGukey self = LocalPlayer().KesplayerGukey(), before = Other()->key();
  room_ = room;
  hasToldOfMissingTeam_ = false;
  const auto partner = std::ranges::find_if(room_.teams, [&](const auto& team) { return team.ownerGukey != self; });
  Own()->SetPlayer(self);
  Other()->SetPlayer(partner == room_.teams.end() ? QxGukey() : partner->ownerGukey);
  if (Other()->key() != before) {
    if (!IsLocalPlayerLeader() && Other()->key().IsEmpty())
      return LeaveBecause("coop_dungeon_err_leader_has_left_title", "coop_dungeon_err_leader_has_left_desc");
    OnPartnerChanged(before);
  }

  const auto isReady = [this](const QxGukey& player) { return std::ranges::count(room_.readyPlayers, player) > 0; };
  if (isReady(self) && !CanBeReady()) {
    battleStart_.reset();  // not without a team and a partner
    return SetReady(false);
  }
  for (const Slot& slot : {leader_, follower_}) slot->SetReady(isReady(slot->key()));
  isReady_ = Own()->IsReady();
  SafeSetActive(confirmButton, !isReady_);
  SafeSetActive(cancelButton_, isReady_);
  if (!isLocked_) confirmButton->SetInteractable(CanBeReady());
  battleStart_ = room_.readyPlayers.empty() || room_.gameStartTime <= TimeTools::javaStartDate
                     ? std::nullopt  // the date is not set
                     : std::optional(room_.gameStartTime);
  const QxMultiplayer_Team* own = TeamOf(self);
  if (own && room_.reportID.reporter == self && room_.reportID.id == reportID_) TakeTeam(*own);
}

engine::Routine MissionLaunch2VBossScreenController::AskForRoom() {
  if (gameAttemptedToStart_ || !onResult_) co_return;
  knowsRoom_ = false;
  battleStart_.reset();
  reported_.clear();
  ReportTeam();  // the server answers with the room's state if the player is still in it
  constexpr double patience = 5;
  co_await engine::RealSeconds(patience);
  // Without a connection, the next login asks again.
  if (!knowsRoom_ && Session::Current().LoggedIn())
    LeaveBecause("connection_lost_title", "coop_dungeon_err_place_lost");
}

void MissionLaunch2VBossScreenController::SetReady(bool ready) {
  if (isReady_ == ready || (ready && !CanBeReady())) return;
  isReady_ = ready;
  const auto tell = [](auto message) {
    message.gukey = LocalPlayer().KesplayerGukey();
    CommsManager::Instance().SendServerMessage(std::move(message));
  };
  if (ready)
    tell(QxMultiplayer_ReadyMessage());
  else
    tell(QxMultiplayer_UnreadyMessage());
  SafeSetActive(confirmButton, !ready);
  SafeSetActive(cancelButton_, ready);
}

void MissionLaunch2VBossScreenController::OnPartnerChanged(const QxGukey& before) {
  const bool isThere = !Other()->key().IsEmpty();
  if (partnerTab_) partnerTab_->SetInteractable(isThere);
  setActiveChooser(true);
  SafeSetActive(inviteButton_, IsLocalPlayerLeader() && !isThere);
  if (chat_) chat_->ForceChatRoomToID(isThere ? ChatChannel::CoopDungeon : ChatChannel::Guild);
  if (!IsLocalPlayerLeader()) return;
  if (isThere) return EventManager::Fire(CoopNews(CoopNews::Kind::Players, 2));
  if (before.IsEmpty()) return;
  EventManager::Fire(CoopNews(CoopNews::Kind::PartnerLeft, 1, before));
  Invite();
}

void MissionLaunch2VBossScreenController::Invite() const {
  EventManager::Fire(CoopNews(CoopNews::Kind::Invitation, difficulty_));
}

engine::Routine MissionLaunch2VBossScreenController::InviteAgain() {
  bool hasArrived = false;  // the guild's room repeats it
  const Subscription messages = EventManager::Listen<ChatMessageReceived>([&](const ChatMessageReceived& event) {
    hasArrived |= event.message->Is(ChatSpecialEvent::SpecialEventType::MultiplayerInvite) &&
                  !event.message->IsHistoricalMessage() &&
                  event.message->SenderGukey() == LocalPlayer().KesplayerGukey();
  });
  Invite();
  for (int i = 0; i < 20 && !hasArrived; ++i) co_await engine::RealSeconds(0.25);
  if (hasArrived)
    FloatyTextManagerReward::Tell(Localized("coop_dungeon_invited"));
  else if (Other()->key().IsEmpty())
    TellPlayer("refusal_title", "coop_dungeon_not_invited");
}

void MissionLaunch2VBossScreenController::LeaveBecause(const char* title, const std::string& message) {
  const BasicDialogContent why{.title = title, .message = message};
  Director().Close(*this);
  BasicDialogPresenter::PresentDefaultBasicDialog(why);
}

}  // namespace corvane
