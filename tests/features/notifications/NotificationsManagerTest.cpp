#include "features/notifications/NotificationsManager.h"

#include <gtest/gtest.h>

#include "account/ClientAccountData.h"
#include "account/Player.h"
#include "account/events.h"
#include "features/notifications/events.h"
#include "protocol/account.h"
#include "protocol/events.h"
#include "protocol/guild.h"

namespace corvane {
namespace {

struct Letter : EventManagerEvent {
  explicit Letter(int number) : number(number) {}
  int number;
};
struct Parcel final : Letter {
  using Letter::Letter;
};

using Priority = NotificationsPriority;

class NotificationsManagerTest : public PlayerTest {
 protected:
  template <class Kind = Letter>
  void Add(int number, Priority priority = Priority::Normal) {
    queue.AddNotifWithPriority(std::make_shared<Kind>(number), priority);
  }
  static int Number(const std::shared_ptr<const EventManagerEvent>& notif) {
    return notif ? dynamic_cast<const Letter&>(*notif).number : 0;
  }
  ClientNotificationsManager queue{account()};
};

TEST_F(NotificationsManagerTest, ReturnsNotificationsByPriorityAndAge) {
  EXPECT_EQ(queue.NextNotif(), nullptr);
  Add(4, Priority::Low);
  Add(2);
  Add(3);
  Add(1, Priority::High);
  for (const int number : {1, 2, 3, 4, 0}) EXPECT_EQ(Number(queue.NextNotif()), number);
}

TEST_F(NotificationsManagerTest, FiltersByExactClass) {
  Add<Parcel>(1, Priority::High);
  for (const int number : {2, 3, 4}) Add(number);
  Add<Parcel>(5);
  EXPECT_EQ(queue.NextNotifWithType({}), nullptr);
  EXPECT_EQ(Number(queue.NextNotifWithType({typeid(Letter)})), 2);  // Parcel is another class
  std::vector<int> numbers;
  for (const auto& notif : queue.AllNotifsWithTypes({typeid(Letter), typeid(Parcel)})) numbers.push_back(Number(notif));
  EXPECT_EQ(numbers, (std::vector{1, 5, 4, 3}));
  Add(6);
  Add<Parcel>(7);
  queue.ClearNotifsWithTypes({typeid(Letter)});
  EXPECT_EQ(Number(queue.NextNotif()), 7);
  EXPECT_EQ(queue.NextNotif(), nullptr);
}

TEST_F(NotificationsManagerTest, KeepsOnlyTheNewestFromTheServer) {
  ServerNotificationsManager server(account());
  server.AddNotifWithPriority(std::make_shared<QxEvents_EventsUpdateMessage>(), Priority::Low);
  std::vector<std::shared_ptr<const QxNetMessageBase>> added;
  for (int i = 0; i < 5; ++i) {
    added.push_back(std::make_shared<QxAccount_AccountLevelUpMessage>());
    server.AddNotif(added.back());
  }
  for (int i = 1; i < 5; ++i) EXPECT_EQ(server.NextNotif(), added[i]);
  EXPECT_NE(server.NextNotif(), nullptr);
  EXPECT_EQ(server.NextNotif(), nullptr);
}

TEST_F(NotificationsManagerTest, CollectsNewsOfTheGuildAndTheServer) {
  LoginAccountData login;
  queue.Start(login);
  login.guild.emplace();
  queue.Start(login);
  EXPECT_EQ(queue.NextNotif(), nullptr);
  login.hasGuildRisen = true;
  queue.Start(login);
  EXPECT_TRUE(queue.NextNotifWithType({typeid(GuildLevelUpMessage)}));

  ServerNotificationsManager told(account());
  told.LocalPlayerDidLogin();
  QxAccount_AccountLevelUpMessage risen;
  risen.newLevel = 7;
  Push(risen);
  EventManager::Fire(GuildMembershipChanged(false));
  const auto first = std::dynamic_pointer_cast<const QxAccount_AccountLevelUpMessage>(told.NextNotif());
  ASSERT_TRUE(first);
  EXPECT_EQ(first->newLevel, 7);
  const auto second = std::dynamic_pointer_cast<const QxGuild_GuildMembershipChangedMessage>(told.NextNotif());
  ASSERT_TRUE(second);
  EXPECT_EQ(second->membershipChangedStatus, QxGuild_MembershipChangedStatus::Removed);
}

}  // namespace
}  // namespace corvane
