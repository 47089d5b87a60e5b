/*
 * Records the hooks of scene components in one global text and compares their order while objects
 * are shown, hidden, moved and destroyed. Creation, enabling, disabling and destruction run inside
 * the call that causes them, whereas started, step and late wait for Driver::Step. Other tests
 * cover searching by name, events, and placement under a new parent.
 */
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "support/LogLines.h"

namespace engine {
namespace {

/// The hooks that ran, in order.
std::string trace;

// Writes its name and the hook to the trace, then runs the action stored for that hook in `then`,
// if there is one.
class Recorder : public Component {
 public:
  explicit Recorder(std::string name) : name(std::move(name)) {}
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStarted() override { Note("started"); }
  void OnStep() override { Note("step"); }
  void OnLateStep() override { Note("late"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroying() override { Note("destroying"); }
  void OnDestroyed() override { Note("destroyed"); }

  void Note(const std::string& hook) {
    // The entry is written before the action runs, so hooks set off by the action appear after
    // their cause, and a throwing action still leaves its entry.
    trace += name + "." + hook + " ";
    if (const auto found = then.find(hook); found != then.end()) found->second();
  }
  std::string name;
  std::map<std::string, std::function<void()>> then;
};

class SceneTest : public testing::Test {
 protected:
  // The trace is global and outlives the fixture, so hooks of an earlier test could still be in
  // it.
  void SetUp() override { trace.clear(); }
  // Reading also empties the trace, so the next check sees just what happened since this one.
  std::string Taken() { return std::exchange(trace, {}); }
  Driver driver{{.offScreen = true}};
};

TEST_F(SceneTest, HooksRunParentsFirstAndInReverseAtTheEnd) {
  SceneObject& a = SceneObject::Create("a");
  a.SetActive(false);
  SceneObject& b = SceneObject::Create("b", &a);
  // The child gets its component first, yet a must come first in the trace: the tree decides the
  // order, not the time of adding.
  b.Add<Recorder>("b");
  a.Add<Recorder>("a");
  EXPECT_EQ(Taken(), "");
  a.SetActive(true);
  EXPECT_EQ(Taken(), "a.created b.created a.enabled b.enabled ");
  driver.Step();
  EXPECT_EQ(Taken(), "a.started b.started a.step b.step a.late b.late ");
  b.SetActive(false);
  b.SetActive(true);
  EXPECT_EQ(Taken(), "b.disabled b.enabled ");
  a.SetActive(false);
  // Nothing is recorded for this step, because both objects are hidden.
  driver.Step();
  a.SetActive(true);
  EXPECT_EQ(Taken(), "b.disabled a.disabled a.enabled b.enabled ");
  driver.Step();
  // No second "started" appears: that hook runs once, not after each showing.
  EXPECT_EQ(Taken(), "a.step b.step a.late b.late ");
  a.Destroy();
  // Parents hear "destroying" first, while "disabled" and "destroyed" run from the children up, so
  // a parent is still there when its child ends.
  EXPECT_EQ(Taken(), "a.destroying b.destroying b.disabled a.disabled b.destroyed a.destroyed ");
}

TEST_F(SceneTest, AnErrorInAHookDoesNotStopTheOthers) {
  const corvane::LogLines log;
  SceneObject& a = SceneObject::Create("a");
  a.SetActive(false);
  a.Add<Recorder>("a").then["created"] = [] { throw corvane::Error("broken"); };
  a.Add<Recorder>("b");
  a.SetActive(true);
  // The component that threw is not given up either: it is still enabled.
  EXPECT_EQ(Taken(), "a.created b.created a.enabled b.enabled ");
  EXPECT_TRUE(log.Contain("broken"));
  EXPECT_TRUE(log.Contain("Recorder on /a")) << log.Text();
}

TEST_F(SceneTest, DestroyedObjectsAreGoneAtOnce) {
  SceneObject& parent = SceneObject::Create("parent");
  const Ref<SceneObject> child = &SceneObject::Create("child", &parent);
  const Ref<Recorder> component = &child->Add<Recorder>("c");
  child->Destroy();
  EXPECT_FALSE(child);
  EXPECT_FALSE(component);
  // Using an empty Ref throws an error instead of reading a dead object.
  EXPECT_THROW(component->Object(), corvane::NullError);
  EXPECT_TRUE(parent.Children().empty());
  EXPECT_EQ(driver.GetScene().Find("child"), nullptr);
}

// Whatever a hook changes in the tree, the other objects continue and no freed memory is used.
TEST_F(SceneTest, HooksMayChangeTheTree) {
  using Change = std::function<void(SceneObject & parent, SceneObject & self, SceneObject & next)>;
  const std::vector<std::pair<const char*, Change>> changes = {
      {"destroys itself", [](auto&, auto& self, auto&) { self.Destroy(); }},
      {"destroys its parent", [](auto& parent, auto&, auto&) { parent.Destroy(); }},
      {"destroys the next", [](auto&, auto&, auto& next) { next.Destroy(); }},
      {"hides its parent", [](auto& parent, auto&, auto&) { parent.SetActive(false); }},
      {"hides and shows itself", [](auto&, auto& self, auto&) { self.SetActive(false), self.SetActive(true); }},
      {"moves the next out", [](auto&, auto&, auto& next) { next.SetParent(nullptr); }},
      {"moves the next into itself", [](auto&, auto& self, auto& next) { next.SetParent(&self); }},
      {"makes new ones",
       [](auto& parent, auto&, auto&) {
         for (int i = 0; i < 50; ++i) SceneObject::Create("new", &parent).template Add<Recorder>("new");
       }},
      {"removes its component", [](auto&, auto& self, auto&) { self.Remove(*self.template Get<Recorder>()); }},
      {"empties the scene", [](auto&, auto&, auto&) { Scene::Current().Change("other"); }},
  };
  // Eight hooks times ten changes make 80 combinations, each with a fresh tree. The component on
  // self makes the change while the engine is walking through parent, self and next.
  for (const char* hook : {"created", "enabled", "started", "step", "late", "disabled", "destroying", "destroyed"}) {
    for (const auto& [name, change] : changes) {
      SCOPED_TRACE(std::string(name) + " when " + hook);
      SceneObject& parent = SceneObject::Create("parent");
      parent.SetActive(false);
      parent.Add<Recorder>("parent");
      SceneObject& self = SceneObject::Create("self", &parent);
      SceneObject& next = SceneObject::Create("next", &parent);
      next.Add<Recorder>("next");
      bool done = false;
      self.Add<Recorder>("self").then[hook] = [&] {
        // The flag is set before the change runs. Changes such as hiding and showing self call
        // hooks again, which would otherwise repeat the change without end.
        if (!std::exchange(done, true)) change(parent, self, next);
      };
      SceneObject& witness = SceneObject::Create("witness");
      // The witness has to outlive the change that empties the scene, as its steps prove that the
      // engine goes on.
      witness.Survive();
      witness.Add<Recorder>("witness");
      // This runs created and enabled. The step below brings started, step and late, and hiding
      // and destroying the parent bring the last three.
      parent.SetActive(true);
      const Ref<SceneObject> left = &parent;
      driver.Step();
      // The change may have destroyed the parent, so the Ref is asked before each use.
      if (left) left->SetActive(false);
      if (left) left->Destroy();
      // Guards the test itself: without it, a hook that never ran would pass unnoticed.
      EXPECT_TRUE(done);
      Taken();
      driver.Step();
      EXPECT_NE(Taken().find("witness.step"), std::string::npos);
      witness.Destroy();
      // Clears what the change left outside the parent, such as a moved-out next; the witness
      // needed its own Destroy because it survives scene changes.
      driver.GetScene().Change("");
      driver.Step();
      EXPECT_TRUE(driver.GetScene().Roots().empty());
    }
  }
}

TEST_F(SceneTest, ObjectsMovedOutOfADestroyedTreeSurvive) {
  SceneObject& list = SceneObject::Create("list");
  SceneObject& cell = SceneObject::Create("cell", &list);
  cell.Add<Recorder>("cell");
  list.Add<Recorder>("list").then["destroying"] = [&] { cell.SetParent(nullptr); };
  Taken();
  list.Destroy();
  // The cell left during "destroying", before the children's turn, so it has no entry at all.
  EXPECT_EQ(Taken(), "list.destroying list.disabled list.destroyed ");
  driver.Step();
  // It was created and enabled before Taken, but had not seen a step until now.
  EXPECT_EQ(Taken(), "cell.started cell.step cell.late ");
}

TEST_F(SceneTest, FindsByNameAndPath) {
  SceneObject& root = SceneObject::Create("root");
  SceneObject& panel = SceneObject::Create("panel", &root);
  SceneObject& deep = SceneObject::Create("title", &panel);
  SceneObject& title = SceneObject::Create("title", &root);
  EXPECT_EQ(root.Find("title"), &title);  // the nearest comes first
  EXPECT_EQ(root.Find("panel/title"), &deep);
  EXPECT_EQ(root.Find("title/panel"), nullptr);
  EXPECT_EQ(deep.Path(), "/root/panel/title");
  panel.SetActive(false);
  // An object's own search also finds things in hidden branches.
  EXPECT_EQ(panel.Find("title"), &deep);
  title.Destroy();
  // Another "title" still exists under the hidden panel, but the search through the whole scene
  // passes over it.
  EXPECT_EQ(Scene::Current().Find("title"), nullptr);
}

struct Knocked : corvane::EventManagerEvent {};

TEST_F(SceneTest, DestroyedComponentsReceiveNoEvents) {
  SceneObject& object = SceneObject::Create("door");
  int heard = 0;
  object.Add<Recorder>("door").Listen<Knocked>([&](const Knocked&) { ++heard; });
  // Counted once, which shows that the listener works before its object goes away.
  corvane::EventManager::Fire(Knocked());
  object.Destroy();
  corvane::EventManager::Fire(Knocked());  // its memory has not been freed yet
  EXPECT_EQ(heard, 1);
}

TEST_F(SceneTest, ANewParentCanKeepThePositionOnScreen) {
  SceneObject& root = SceneObject::Create("root");
  SceneObject& half = SceneObject::Create("half", &root);
  half.SetPlace({.position = {50, 20}, .size = {400, 200}, .scale = {0.5f, 0.5f}});
  SceneObject& button = SceneObject::Create("button", &root);
  button.SetPlace({.position = {-10, 30}, .size = {80, 40}});
  const Rect before = button.CanvasRect();
  button.SetParent(&half, true);
  EXPECT_EQ(button.CanvasRect(), before);
  // The new parent halves everything, so the size has to double from 80 by 40 to 160 by 80 to look
  // the same.
  EXPECT_EQ(button.Size(), (Vec2{160, 80}));
  button.SetParentAndStretch(&half);
  EXPECT_EQ(button.CanvasRect(), half.CanvasRect());
}

}  // namespace
}  // namespace engine
