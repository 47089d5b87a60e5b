/*
 * Checks that a loader shares one load among the callers of a key, caches the result and survives
 * failures. The fixture keeps the completion functions instead of calling them, so a test decides
 * when a load ends, and records the answers in a string.
 */
#include "foundation/Loader.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class LoaderTest : public testing::Test {
 protected:
  using Numbers = Loader<int>;

  // Returns the loader's number for the waiting callback. It is 0 when the item was cached and the
  // callback has already run.
  std::int32_t Get(const std::string& key, const std::string& who) {
    return loader->Get(
        key, [this](Numbers::OnLoaded done) { loads.push_back(std::move(done)); },
        [this, who](const Numbers::Item& item) { heard += who + (item ? std::to_string(*item) : "-") + ' '; });
  }

  std::unique_ptr<Numbers> loader = std::make_unique<Numbers>();
  std::vector<Numbers::OnLoaded> loads;
  std::string heard;
};

TEST_F(LoaderTest, LoadsOnceForAllCallers) {
  EXPECT_EQ(Get("a", "one"), 1);
  EXPECT_EQ(Get("a", "two"), 2);
  EXPECT_EQ(Get("a", "three"), 3);
  loader->RemoveLoaderCallback("a", 2);
  // Nothing is loading under this key, and the removal has no effect.
  loader->RemoveLoaderCallback("b", 1);
  ASSERT_EQ(loads.size(), 1u);
  loads[0](std::make_shared<int>(7));
  EXPECT_EQ(heard, "one7 three7 ");
  EXPECT_EQ(Get("a", "four"), 0);
  EXPECT_EQ(heard, "one7 three7 four7 ");

  const Numbers::Item held = loader->GetCached("a");
  loader->ClearCache();
  // The item is shared, so clearing the cache does not take it from its holder.
  EXPECT_EQ(*held, 7);
  EXPECT_EQ(loader->GetCached("a"), nullptr);
}

TEST_F(LoaderTest, AFailedLoadAnswersAllCallersAndCanBeRetried) {
  Get("a", "one");
  loads[0](nullptr);
  EXPECT_EQ(heard, "one- ");
  Get("a", "two");
  EXPECT_EQ(loads.size(), 2u);

  LogLines log;
  // A load function that throws counts as a failed load: the callers receive null, the error is
  // logged, and the next request tries again.
  const auto broken = [](Numbers::OnLoaded) { throw Error("no such file"); };
  for (int i = 0; i < 2; ++i) loader->Get("b", broken, [&](const Numbers::Item& item) { heard += item ? "?" : "b- "; });
  EXPECT_EQ(heard, "one- b- b- ");
  EXPECT_TRUE(log.Contain("no such file"));
}

TEST_F(LoaderTest, CallbacksMayFailOrLoadAgain) {
  LogLines log;
  const auto load = [this](Numbers::OnLoaded done) { loads.push_back(std::move(done)); };
  loader->Get("a", load, [this](const Numbers::Item&) {
    Get("a", "again");
    throw Error("a callback failed");
  });
  Get("a", "next");
  loads[0](std::make_shared<int>(1));
  // The item is in the cache before the callbacks run, so the nested request is answered at once.
  // The exception that follows does not keep "next" from its answer.
  EXPECT_EQ(heard, "again1 next1 ");
  EXPECT_TRUE(log.Contain("a callback failed"));

  Get("b", "late");
  loader.reset();
  // This load ends after its loader is gone, and must neither call back nor touch the destroyed
  // object.
  loads[1](std::make_shared<int>(2));
  EXPECT_EQ(heard, "again1 next1 ");
}

}  // namespace
}  // namespace corvane
