/*
 * Shows waiting notifications one at a time, with a pause after each. OnLateStep first checks that
 * nothing on screen is in the way, then tries the client's urgent notifications, the server's and
 * the client's others. ShowNext takes the first one that fits and starts the pause, which holds
 * back both queues.
 */
#include "features/notifications/NotificationsHandler.h"

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "foundation/Logger.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {

void NotificationsHandler::OnLateStep() {
  // Counts down in seconds of frame time. The frame that ends the pause still returns, so the next
  // notification comes a frame later at the earliest.
  if (msgCooldown_ > 0) {
    msgCooldown_ -= static_cast<float>(engine::Driver::Current().DeltaTime());
    return;
  }
  const ScreenDirector& director = ScreenDirector::Director();
  if (waitForDialogs_ && (director.CurrentDialog() || director.IsWaitingShieldActive())) return;
  if (!Session::Current().HasLocalPlayer()) return;
  // Rewards that float over the screen would cover dialogs.
  if (const auto* given = FloatyTextManagerReward::Instance(); given && given->Shows()) return;
  auto& ofClient = LocalPlayer().Get<ClientNotificationsManager>();
  // The player asked for notifications with high priority. The server's notifications come next.
  if (ShowNext(ofClient, NotificationsPriority::High)) return;
  if (!ShowNext(LocalPlayer().Get<ServerNotificationsManager>())) ShowNext(ofClient);
}

template <class Base>
bool NotificationsHandler::ShowNext(NotificationsManager<Base>& queue, NotificationsPriority least) {
  // Accepts only types that have a rule, so the look-up with at below cannot fail. Others are
  // passed over.
  const auto notif = queue.NextNotifThat([](const Base& one) { return All<Base>().contains(typeid(one)); }, least);
  if (!notif) return false;
  const Rule<Base> rule = All<Base>().at(typeid(*notif));
  // Set before the notification is shown, so the pause applies even if showing it fails.
  msgCooldown_ = rule.pause;
  Logger::Guard([&] { rule.show(notif); }, Logger::LocalAndRemote);
  return true;
}

}  // namespace corvane
