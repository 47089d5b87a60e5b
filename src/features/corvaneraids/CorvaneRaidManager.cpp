#include "features/corvaneraids/CorvaneRaidManager.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/Routine.h"
#include "features/corvaneraids/BountyConstraints.h"
#include "features/corvaneraids/CorvaneRaidBossDefeatedDialog.h"
#include "features/corvaneraids/events.h"
#include "features/notifications/NotificationsManager.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void CorvaneRaidManager::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  WhileLoggedIn(comms.AddServerMessageListener<QxCorvaneRaid_PlayerStateMessage>(
      [this](const auto& message) { OnServerUpdate(message); }));
  WhileLoggedIn(comms.AddServerMessageListener<QxCorvaneRaid_OnBossKillMessage>([this](const auto& message) {
    kills_.push_back(message);
    TellKills();
  }));
  WhileLoggedIn(EventManager::Listen<GuildMembershipChanged>([](const auto&) {
    CommsManager::Instance().SendServerMessage(QxCorvaneRaid_OnGuildMembershipChangedRequest());
  }));
  comms.SendServerMessage(QxCorvaneRaid_GetPlayerStateMessage());  // the answer arrives as a normal update
}

// --- state ---

template <class State>
void CorvaneRaidManager::OnServerUpdate(const State& state) {
  state_.tasks = state.tasks;
  state_.bounties = state.bounties;
  state_.currentBoss = state.currentBoss;
  state_.completedBosses = state.completedBosses;
  state_.maxBounties = state.maxBounties;
  hasData_ = true;
  std::ranges::stable_sort(state_.bounties, std::greater(), &QxItem_RaidBountyItem::quality);
  std::ranges::stable_sort(state_.tasks, std::greater(),
                           [](const QxCorvaneRaid_RaidTask& task) { return task.request.bounty.quality; });
  for (QxItem_RaidBountyItem& bounty : state_.bounties) Order(bounty.constraints);
  EventManager::Fire(Updated());
}

void CorvaneRaidManager::RequestState(std::function<void(bool success)> callback) {
  QxCorvaneRaid_PlayerStateRequest request;
  request.playerID = account_.KesplayerGukey();
  const auto take = [this, callback = std::move(callback)](ResponseResult, const auto* response) {
    const bool success = response && response->success;
    if (success) OnServerUpdate(*response);
    if (callback) callback(success);
  };
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None}, Bound(this, take));
}

void CorvaneRaidManager::ClearTask(const QxCorvaneRaid_RaidTask& task) {
  QxCorvaneRaid_TaskClearRequest clear;
  clear.task = task;
  CommsManager::Instance().SendServerMessage(std::move(clear));
  // The message has no answer, so request the new state to see the effect.
  QxCorvaneRaid_PlayerStateRequest request;
  request.playerID = account_.KesplayerGukey();
  const auto take = [this, uid = task.uid](ResponseResult result, const auto* response) {
    if (response && response->success) OnServerUpdate(*response);
    if (!response || std::ranges::count(Tasks(), uid, &QxCorvaneRaid_RaidTask::uid) > 0) TellFailure(result, nullptr);
  };
  CommsManager::Instance().Request(std::move(request), {}, Bound(this, take));
}

bool CorvaneRaidManager::HasBounty(const QxGukey& uid) const {
  return std::ranges::count(Bounties(), uid, &QxItem_RaidBountyItem::uid) > 0;
}

bool CorvaneRaidManager::HasCompletedBoss(std::string_view raidID) const {
  return std::ranges::count(state_.completedBosses, raidID) > 0;
}

bool CorvaneRaidManager::HasATaskReadyToClaim() const {
  return std::ranges::any_of(Tasks(), [now = ClientTime::CurrentTime()](const QxCorvaneRaid_RaidTask& task) {
    return task.artificiallyDone || now >= task.endDate;
  });
}

bool CorvaneRaidManager::IsItemOccupied(const QxGukey& id) const {
  return std::ranges::any_of(Tasks(), [&id](const QxCorvaneRaid_RaidTask& task) {
    return std::ranges::count(task.request.characterIDs, id) > 0;
  });
}

void CorvaneRaidManager::AddOccupiedItems(std::vector<QxGukey>& ids) const {
  for (const QxCorvaneRaid_RaidTask& task : Tasks())
    ids.insert(ids.end(), task.request.characterIDs.begin(), task.request.characterIDs.end());
}

void CorvaneRaidManager::GetRaidBosses(
    std::function<void(const std::vector<QxCorvaneRaid_RaidBoss>* bosses)> callback) const {
  const auto ask = [](QxCorvaneRaid_RaidBossListRequest request, auto callback) -> engine::Routine {
    const auto reply = co_await AskAcrossReconnects(std::move(request));
    const bool isThere = reply && reply->success;
    if (!isThere) TellFailure(reply.result, reply.response.get());
    callback(isThere ? &reply->bosses : nullptr);
  };
  QxCorvaneRaid_RaidBossListRequest request;
  request.playerID = account_.KesplayerGukey();
  engine::Run(ask(std::move(request), std::move(callback)), this);
}

// --- defeated bosses ---

std::shared_ptr<void> CorvaneRaidManager::HoldKills() {
  if (auto held = killsHeld_.lock()) return held;
  // Wait for the next frame, since this can run while a dialog is closing.
  auto letGo = Bound(this, [this] {
    engine::Run(
        [](CorvaneRaidManager& self) -> engine::Routine {
          co_await engine::NextFrame();
          self.TellKills();
        }(*this),
        this);
  });
  const std::shared_ptr<void> held(this, [letGo](void*) mutable { letGo(); });
  killsHeld_ = held;
  return held;
}

void CorvaneRaidManager::TellKills() {
  if (!killsHeld_.expired()) return;
  for (const QxCorvaneRaid_OnBossKillMessage& msg : std::exchange(kills_, {})) {
    const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
    if (screen && screen->ScreenKey().starts_with("CorvaneRaid"))
      OnBossKill_Event(msg);
    else
      account_.Get<ClientNotificationsManager>().AddNotif(std::make_shared<CorvaneRaidBossDefeatedEvent>(msg));
  }
}

void CorvaneRaidManager::OnBossKill_Event(const QxCorvaneRaid_OnBossKillMessage& msg) {
  ScreenDirector::Director().PushDialogWithKey("CorvaneRaidBossDefeated",
                                               [msg](CorvaneRaidBossDefeatedDialog& dialog) { dialog.Init(msg); });
}

}  // namespace corvane
