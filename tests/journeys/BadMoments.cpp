#include "journeys/BadMoments.h"

#include "account/ClientAccountData.h"
#include "app/LoginManager.h"
#include "foundation/Clock.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/MessageClass.h"
#include "protocol/performance.h"
#include "realm/game/WarKinds.h"
#include "realm/game/WarTimetable.h"

namespace corvane {
namespace {

/// A player who has plenty of everything, so that a deed fails only when it is made to.
constexpr const char* richPlayer = R"({"accountXp": 42000, "guild": {"name": "Lamplighters", "grade": "officer"},
  "perks": {"MaxAscensionLevel": 2, "HeroCoreMultiOpenCount": 5, "MaxEnergy": 60, "RaidAmountLimit": 3},
  "buildings": {"barracks": 3, "summon": 1, "equipment": 2, "store": 1, "fusion": 1, "materiallab": 1, "artifactSummon": 1,
                "heroCrafting": 1},
  "currencies": {"soft_currency": 2000000, "hard_currency": 5000, "basic_scroll": 3, "mystical_scroll": 3,
    "region_rift_light": 1, "artifact_core": 12, "corvane_raid_skill": 50, "pvpblades": 320, "energy": 60,
    "shard_kitewing_nature": 40, "shard_hero_rank_wildcard_mythic": 300, "essence_fire_small": 39, "essence_fire_medium": 20,
    "essence_light_small": 300, "essence_light_medium": 200, "essence_light_large": 20, "temple_key": 5,
    "arena_energy": 5, "guild_war_energy": 5, "hero_event_energy": 5, "hero_vault_energy": 5, "dungeon_event_key": 5,
    "coop_dungeon_energy": 5},
  "storyRegions": [{"key": "story_1", "highestNode": 8, "completedDifficulties": ["story_diff01"]},
                   {"key": "story_2", "highestNode": 8, "completedDifficulties": ["story_diff01"]},
                   {"key": "story_3", "highestNode": 8, "completedDifficulties": ["story_diff01"]},
                   {"key": "story_4", "highestNode": 8, "completedDifficulties": ["story_diff01"]}],
  "vouchers": [{"brings": "2000 soft_currency", "count": 2}, {"brings": "power_weapon:3"}],
  "equipment": [{"key": "power_helm", "stars": 3, "wornBy": 0}, {"key": "power_ring", "stars": 3, "rarity": "Rare"}],
  "jewels": [{"type": "Power"}, {"type": "HP"}],
  "heroes": [{"key": "kitewing_nature", "stars": 6, "level": 60, "ascended": true, "skills": 9, "rankXp": 500},
             {"key": "reedbow_nature", "stars": 3, "level": 20}, {"key": "mossback_nature", "stars": 3, "level": 30},
             {"key": "pistoleer_light", "stars": 4}, {"key": "knight_light", "stars": 5, "level": 50, "ascended": true},
             {"key": "mossback_shadow", "stars": 5, "level": 50}, {"key": "kitewing_shadow", "stars": 6},
             {"key": "inkwitch_dark", "stars": 5, "level": 50, "ascended": true},
             {"key": "knight_fire", "stars": 5, "level": 50, "ascended": true}, {"key": "xpmat_large"},
             {"key": "evomat_3"}, {"key": "evomat_3"}, {"key": "evomat_3"}, {"key": "rankmat_any"}]})";

/// Faults of a request. The server does not execute it after "refuse", "drop" (no answer) and "hangup". It does after
/// "garble" (unreadable answer), "hangup=done", "delay" (late answer), "twice" (two answers) and `killed`, which ends
/// the program before the answer comes.
constexpr std::string_view killed = "delay=1000";
constexpr std::string_view faults[] = {"refuse", "drop",     "garble", "hangup=done",
                                       "hangup", "delay=20", "twice",  killed};
constexpr std::size_t likely = 4;  // the first ones
bool IsDoneInSpiteOf(std::string_view fault) { return fault != "refuse" && fault != "drop" && fault != "hangup"; }

/// The lines of `these` that `others` lacks or that differ there.
std::string Difference(const Belongings& these, const Belongings& others) {
  std::string text;
  for (const auto& [key, value] : these)
    if (const auto other = others.find(key); other == others.end() || other->second != value)
      text += "    " + key + ": " + value + '\n';
  return text;
}
void ExpectSame(const Belongings& is, const Belongings& should, const char* what) {
  EXPECT_TRUE(is == should) << what << " is\n" << Difference(is, should) << "  instead of\n" << Difference(should, is);
}
void ExpectShown(const Belongings& real, const char* what) {
  Belongings shown = ShownToPlayer();
  std::erase_if(shown, [&](const auto& its) { return its.first.starts_with('?') && !real.contains(its.first); });
  for (const auto& [key, value] : real)
    if (key.starts_with('?')) shown.try_emplace(key, value);
  ExpectSame(shown, real, what);
}

}  // namespace

BadMoments::BadMoments(bool isThorough)
    : isThorough_(isThorough),
      realm_({.content = Game::Content(), .newPlayer = richPlayer}),
      game_(std::in_place, realm_.LaunchRoot(), device_.Path()) {
  SkipToQuietTimes();
  Play().GetsBackToTheMap();
}

void BadMoments::Walk(const Deed& deed, bool isKilledToo) {
  SCOPED_TRACE(deed.name);
  BeginAnew(deed);
  asked_.clear();
  const QxGukey self = LocalPlayer().KesplayerGukey();
  realm::Players& players = realm_.WithPlayers([](realm::Players& all) { return std::ref(all); });
  realm_.OnAsked([this, self, &players, last = Real()](const MessageClass& request, realm::Player& player) mutable {
    if (player.id != self || &request == &QxPerformance_PingRequest::Class) return;
    const std::string_view name = request.qualifiedName;
    asked_.push_back({std::string(name.substr(name.rfind('.') + 1)), last, OwnedBy(players, player)});
    last = asked_.back().after;
  });
  const std::string missing = Play().Do(deed.opens, deed.taps);
  Play().Settle();
  realm_.OnAsked(nullptr);
  ASSERT_EQ(missing, "") << " is not there: " << Play().Words() << "\n  but " << Play().CanBeTapped() << '\n'
                         << log_.Text();
  lastScreen_ = game_->Front().Name();
  bool changes = false;
  for (std::size_t i = 0; i < asked_.size(); ++i) {
    const Asked& asked = asked_[i];
    const std::string change = Difference(asked.after, asked.before) + Difference(asked.before, asked.after);
    changes |= change.find(std::string("    ") + deed.changes) != std::string::npos;
    if (change.empty() && (!isThorough_ || !metAside_.insert(asked.request).second)) continue;
    const std::size_t count = isThorough_ ? std::size(faults) : likely;
    for (const std::string_view fault : std::span(faults).first(count)) GoWrong(deed, fault, i);
    if (isKilledToo && !isThorough_) GoWrong(deed, killed, i);
  }
  EXPECT_TRUE(changes) << "no request changes " << deed.changes;
  std::vector<std::string_view> taps = Split(deed.taps, ' ');
  std::erase_if(taps, [](std::string_view step) { return !Hands::IsTap(step); });
  if (!isThorough_ && !taps.empty()) taps.erase(taps.begin(), taps.end() - 1);
  for (const std::string_view tap : taps) {
    TapDuringOutage(deed, tap, 2);  // the third attempt follows after five seconds
    if (isThorough_) TapDuringOutage(deed, tap, LoginManager::MAXIMUM_RETRIES + 1);
  }
}

void BadMoments::GoWrong(const Deed& deed, std::string_view fault, std::size_t which) {
  const Asked& asked = asked_[which];
  const bool isAside = asked.before == asked.after;
  const std::string disturbance = std::string(fault) + ':' + asked.request;
  SCOPED_TRACE(disturbance);
  if (Real() != beginning_) BeginAnew(deed);
  const ClientAccountData* account = &LocalPlayer();
  realm_.Disturb(realm::Fault::Parse(disturbance));
  const bool goesOn = Play().Do(deed.opens, deed.taps).empty();
  if (fault == killed) {
    game_.reset();
    game_.emplace(realm_.LaunchRoot(), device_.Path());
  } else {
    Play().Settle();
    // A request that changes nothing may fail silently if the deed still succeeds.
    if (!isAside || (!goesOn && Real() != asked_.back().after)) ExpectTold(deed, fault);
  }
  EXPECT_TRUE(Play().GetsBackToTheMap()) << Play().Words() << "\n  with " << Play().CanBeTapped();
  EXPECT_TRUE(&LocalPlayer() == account || !fault.starts_with("hangup")) << "the connection was not restored";
  EXPECT_TRUE(realm_.Calm() == 0 || isAside) << "the server was not asked";
  bool isDone = IsDoneInSpiteOf(fault);
  if (deed.mark == Deed::IsKept && fault != "refuse") {
    realm_.HangUp();
    game_->driver.RunFor(1);
    EXPECT_TRUE(Play().GetsBackToTheMap());
    Play().Settle();
    isDone = true;
  }
  const Belongings real = Real();
  const auto isLikeNow = [&](const Belongings& after) {
    return WithoutNewKeys(Later(deed, after, real)) == WithoutNewKeys(real);
  };
  // The client may have repeated the request and finished the deed. Requests that change nothing may come at any time.
  const auto steps = std::span(asked_).subspan(isAside ? 0 : which);
  if (std::ranges::none_of(steps, isLikeNow, &Asked::after))
    ExpectSame(real, Later(deed, isDone ? asked.after : asked.before, real), "what the player has");
  ExpectShown(real, "what is shown");
}

/// Numbers new items instead, since a repeated request changes their keys.
Belongings BadMoments::WithoutNewKeys(const Belongings& all) const {
  Belongings plain;
  for (const auto& [name, value] : all) {
    const std::size_t key = name.rfind(' ') + 1;
    const bool isNew = QxGukey::IsGukey(name.substr(key)) && !beginning_.contains(name);
    plain[isNew ? name.substr(0, key) + std::to_string(plain.size()) : name] = value;
  }
  return plain;
}

/// Returns the belongings that the player would have after paying the current price.
Belongings BadMoments::Later(const Deed& deed, Belongings after, const Belongings& real) const {
  const std::string gems = "hard_currency";
  if (deed.mark == Deed::IsHurried && after[gems] != beginning_.at(gems)) after[gems] = real.at(gems);
  return after;
}

/// Loses the connection before this tap, which is part of the deed's text. An impatient player repeats orders.
void BadMoments::TapDuringOutage(const Deed& deed, std::string_view tap, int failedAttempts) {
  const bool comesBack = failedAttempts <= LoginManager::MAXIMUM_RETRIES;
  SCOPED_TRACE(std::string(tap) + (comesBack ? " during an outage" : " before the connection is given up"));
  if (Real() != beginning_) BeginAnew(deed);
  const std::string_view all = deed.taps;
  const auto place = static_cast<std::size_t>(tap.data() - all.data());
  EXPECT_EQ(Play().Do(deed.opens, all.substr(0, place)), "");
  Play().Settle();
  const Belongings before = Real();
  realm_.Disturb(realm::Fault::Parse("hangup:QxLogin_LoginPlayerRequest:" + std::to_string(failedAttempts)));
  realm_.HangUp();
  game_->Until([] { return !Session::Current().LoggedIn(); });
  EXPECT_EQ(Play().Do(tap), "");
  if (CommsManager::Instance().TotalInProgressRequests() > 0) {
    const std::string front = game_->Front().Name();
    Play().Do('?' + std::string(tap));
    if (all.ends_with(tap) && deed.mark != Deed::IsSeen) Play().Do("back");
    EXPECT_EQ(game_->Front().Name(), front) << "an order must not start after the player has moved on";
  }
  EXPECT_FALSE(Session::Current().LoggedIn()) << "the outage was too short";
  game_->Until([&] { return comesBack ? Session::Current().LoggedIn() : !Session::Current().TakesRequests(); });
  if (comesBack) {
    EXPECT_EQ(Play().Do(all.substr(place + tap.size())), "") << Play().Words();
    Play().Settle();
  } else {
    game_->driver.RunFor(1);
    EXPECT_NE(Play().Words().find("The connection failed"), std::string::npos) << Play().Words();
  }
  EXPECT_TRUE(Play().GetsBackToTheMap()) << Play().Words() << "\n  with " << Play().CanBeTapped();
  realm_.Calm();
  const Belongings real = Real();
  const bool isKept = deed.mark == Deed::IsKept && all.ends_with(tap);
  ExpectSame(real, Later(deed, comesBack || isKept ? asked_.back().after : before, real), "what the player has");
  ExpectShown(real, "what is shown");
}

/// Expects a message about the fault. None is needed if the client found out that the request succeeded, or repeated
/// it.
void BadMoments::ExpectTold(const Deed& deed, std::string_view fault) {
  if (deed.mark == Deed::IsSeen || fault == "twice") return;
  const std::string& front = game_->Front().Name();
  const bool hasSucceeded = IsDoneInSpiteOf(fault) ? front == lastScreen_ : Real() == asked_.back().after;
  EXPECT_TRUE(front == "BasicDialog" || hasSucceeded) << "there is no message: " << Play().Words();
}

/// Skips to a time when the guild war lasts another half hour and so does the day, since a new day brings gifts. Hero
/// rifts are open on Wednesdays.
void BadMoments::SkipToQuietTimes() {
  using realm::WarTimetable;
  const WarTimetable wars(realm_.WithPlayers([](const realm::Players& players) { return players.began; }));
  const TimeSpan prepared = TimeSpan::FromMinutes(WarTimetable::prepMinutes),
                 fought = TimeSpan::FromMinutes(WarTimetable::battleMinutes), deed = TimeSpan::FromMinutes(30);
  for (;; Clock::Skip(TimeSpan::FromMinutes(1))) {
    const DateTime now = Clock::UtcNow(), begun = wars.StartAt(now) + prepared;
    if (now > begun && now + deed < begun + fought && now.Date() == (now + deed).Date() &&
        now.Weekday() == DayOfWeek::Wednesday)
      return;
  }
}

/// Replaces the account with a new one and reconnects.
void BadMoments::BeginAnew(const Deed& deed) {
  SkipToQuietTimes();
  const std::string device = Session::Current().NetworkID();
  realm_.WithPlayers([&, id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
    // The rewards of past wars must not reach the new account.
    std::apply([&](const auto&... wars) { (wars->Of(*players.Inhabitants().front()), ...); }, players.wars);
    players.Forget(*players.Find(id));
    players.scores.Forget(id.ToString());  // otherwise the guild's conquest would soon bring letters
    realm::Player& fresh = players.OfDevice(device);
    TakeGifts(fresh);
    if (deed.needs) deed.needs(players, fresh);
  });
  realm_.HangUp();
  game_->Until([] { return !Session::Current().LoggedIn(); });
  game_->Until([] { return Session::Current().LoggedIn(); });
  ASSERT_TRUE(Play().GetsBackToTheMap()) << Play().Words() << "\n  with " << Play().CanBeTapped();
  beginning_ = Real();
  ExpectShown(beginning_, "at the beginning what is shown");
}

Belongings BadMoments::Real() {
  return realm_.WithPlayers(
      [id = LocalPlayer().KesplayerGukey()](realm::Players& players) { return OwnedBy(players, *players.Find(id)); });
}

}  // namespace corvane
