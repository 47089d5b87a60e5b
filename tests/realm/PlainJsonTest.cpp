#include "realm/game/PlainJson.h"

#include <gtest/gtest.h>

#include <map>
#include <vector>

#include "foundation/DateTime.h"
#include "protocol/hero.h"
#include "support/LogLines.h"

namespace corvane::realm {
namespace {

enum class Mood : std::uint8_t { Calm, Angry };

struct Crew {
  std::vector<QxGukey> heroes;
  std::map<std::string, DateTime> hired;
  std::optional<Mood> mood = {};
};

class Log {
 public:
  int pages = 0;
  void Keep(const auto& keep) { keep("pages", pages), keep("secret", secret_); }
  void Hide(std::string secret) { secret_ = std::move(secret); }
  const std::string& Secret() const { return secret_; }

 private:
  std::string secret_;
};

struct Ship {
  std::string name;
  Crew crew;
  QxItem_HeroItem captain;
  Log log;
  Fleeting<bool> isMoored = {true};
  float speed = 1.5f;
};

TEST(PlainJson, KeepsAllMembersByNameButFleetingOnes) {
  Ship ship{.name = "Wren", .crew = {{{1, 2}, {3, 4}}, {{"Mara", {12345}}}, Mood::Angry}, .captain = {}, .log = {}};
  ship.captain.heroKey = "knight_fire";
  ship.log.Hide("rum");
  *ship.isMoored = false;
  ship.speed = 0.1f;
  const JsonObject json = *ToJson(ship).AsObject();
  EXPECT_EQ(json.Get<std::string>("name"), "Wren");
  EXPECT_FALSE(json.Has("isMoored"));

  Ship read;
  FromJson(JsonObject::Parse(json.ToJson()), read);
  EXPECT_EQ(read.crew.heroes, ship.crew.heroes);
  EXPECT_EQ(read.crew.hired, ship.crew.hired);
  EXPECT_EQ(read.crew.mood, Mood::Angry);
  EXPECT_EQ(read.captain, ship.captain);
  EXPECT_EQ(read.log.Secret(), "rum");
  EXPECT_EQ(read.speed, 0.1f);
  EXPECT_TRUE(*read.isMoored);
}

TEST(PlainJson, LeavesOutOnlyWhatCannotBeRead) {
  const LogLines log;
  Ship ship;
  FromJson(JsonObject::Parse(R"({"name": "Wren", "speed": "fast", "unknown": 1,
                                 "crew": {"heroes": ["no key", "00000000000000010000000000000002"], "hired": 7}})"),
           ship);
  EXPECT_EQ(ship.name, "Wren");
  EXPECT_EQ(ship.speed, 1.5f);
  EXPECT_EQ(ship.crew.heroes, std::vector{QxGukey(1, 2)});
  EXPECT_TRUE(log.Contain("speed") && log.Contain("hired")) << log.Text();
}

}  // namespace
}  // namespace corvane::realm
