/*
 * Checks who hears an event when listeners are added, cancelled or fail while it is being fired.
 * Each listener appends its letter to a shared string, so one comparison shows both who was called
 * and in which order.
 */
#include "foundation/EventManager.h"

#include "support/LogLines.h"

namespace corvane {
namespace {

struct Knocked : EventManagerEvent {};
// Listeners for the base class must not receive this one, since events are matched by their exact
// class.
struct KnockedTwice : Knocked {};

class EventManagerTest : public testing::Test {
 protected:
  Subscription Hear(
      char name, std::function<void()> then = [] {}) {
    return EventManager::Listen<Knocked>([this, name, then = std::move(then)](const Knocked&) {
      heard += name;
      then();
    });
  }
  std::string heard;
};

TEST_F(EventManagerTest, CallsListenersOfExactlyThisClassInOrder) {
  const Subscription a = Hear('a'), b = Hear('b');
  EventManager::Fire(Knocked());
  EventManager::Fire(KnockedTwice());
  EXPECT_EQ(heard, "ab");
}

TEST_F(EventManagerTest, NeverCallsACancelledListener) {
  // Declared before the listeners that capture them by reference, and assigned afterwards.
  Subscription b, c;
  const Subscription a = Hear('a', [&] { c.Cancel(); });
  b = Hear('b', [&] { b.Cancel(); });  // cancels itself while it runs
  c = Hear('c');
  const Subscription d = Hear('d');
  EventManager::Fire(Knocked());
  // c was registered when the event was fired, yet a cancels it before its turn, so it stays
  // silent.
  EXPECT_EQ(heard, "abd");
  EventManager::Fire(Knocked());
  EXPECT_EQ(heard, "abdad");
}

TEST_F(EventManagerTest, NewListenersReceiveANestedEventButNotTheOuterOne) {
  Subscription late;
  bool first = true;
  const Subscription a = Hear('a', [&] {
    // Without this the nested event would call this listener again without end.
    if (!std::exchange(first, false)) return;
    late = Hear('l');
    EventManager::Fire(Knocked());
    heard += '.';
  });
  const Subscription b = Hear('b');
  EventManager::Fire(Knocked());
  // The outer event calls a, the nested one calls a, b and l, then comes the dot, and the outer
  // event goes on with b but skips l.
  EXPECT_EQ(heard, "aabl.b");
}

TEST_F(EventManagerTest, AFailingListenerIsReportedAndTheOthersStillRun) {
  const LogLines lines;
  const Subscription a = Hear('a', [] { throw FormatError("the door is shut"); });
  const Subscription b = Hear('b');
  EventManager::Fire(Knocked());
  EXPECT_EQ(heard, "ab");
  EXPECT_TRUE(lines.Contain("corvane::FormatError: the door is shut")) << lines.Text();
  EXPECT_TRUE(lines.Contain("EventManagerTest.cpp")) << lines.Text();  // where the listener was added
}

}  // namespace
}  // namespace corvane
