#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/TemporaryFolder.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {

/// Something that pays, gives or takes, as a player does it.
struct Deed {
  const char* name;
  const char* opens;  ///< where it begins: "Fusion", the way of a link, "worldmap|quest|daily", "*" and what needs an
                      ///< example, "+" and a lesson, or "#" and a place of the map
  /// What is tapped there, one after another: parts by their names or paths, "@knight_fire" for the next hero of that
  /// kind in a list, "$marks_small" for an offer. "nameInput=Ida" types, "90s" lets time pass, "away" drops the line.
  /// "?ConfirmButton" need not be there. "five" stands for a team of five heroes whom everybody here has, "fight" for a
  /// battle from the moment when they set out: it is won, and its results are seen.
  const char* taps;
  const char* changes;  ///< what the first words of a line of `Belongings` say that it must change
  /// Beyond what everybody here has.
  void (*needs)(realm::Players& players, realm::Player& player) = nullptr;
  enum Mark : std::uint8_t {
    Plain,
    IsSeen,     ///< where it is done one sees whether it was done, which needs no words
    IsKept,     ///< the device keeps it until the server has heard of it, at the latest with the next login
    IsLong,     ///< and only walked by hand
    IsHurried,  ///< so is this, whose price in gems falls with the time
  };
  Mark mark = Plain;
};

/// What somebody owns, line by line, in one form for both sides. Lines that begin with '?' are shown only to who has
/// asked for them.
using Belongings = std::map<std::string, std::string>;
Belongings OwnedBy(realm::Players& players, realm::Player& player);
Belongings ShownToPlayer();

/// Does a deed as it should be, and then again and again from the same beginning, while one of its requests goes wrong:
///
///   BadMoments moments(false);
///   moments.Walk({"learn", "CommanderSkills", "upgradeBtn", "corvane_raid_skill"});
///
/// What the request asks for has happened once or not at all, both sides own the same, the player has read of it, comes
/// back to the map and can go on.
class BadMoments {
 public:
  /// All faults at all requests (those that change nothing once, not for each deed), or only the likely ones at those
  /// that change something.
  explicit BadMoments(bool isThorough);
  void Walk(const Deed& deed, bool isKilledToo = false);

 private:
  struct Asked {
    std::string request;
    Belongings before, after;
  };

  void SkipToQuietTimes();
  void BeginAnew(const Deed& deed);
  void GoWrong(const Deed& deed, std::string_view fault, std::size_t which);
  void ExpectTold(const Deed& deed, std::string_view fault);
  /// False when something cannot be tapped; `missing_` says what.
  bool Do(const Deed& deed);
  bool TapAll(std::string_view parts);
  bool Tap(std::string_view part);
  /// Until every request has been answered or given up.
  void Settle();
  /// By whatever leads there.
  bool GetsBackToTheMap();
  std::string Words();
  std::string CanBeTapped();
  Belongings Real();

  const bool isThorough_;
  const LogLines log_;
  const engine::TemporaryFolder device_;
  realm::Realm realm_;
  std::optional<Game> game_;
  Belongings beginning_;
  std::set<std::string> metAside_;  ///< requests that change nothing
  std::string missing_;
  // When all went well:
  std::vector<Asked> asked_;
  std::string lastScreen_;
};

}  // namespace corvane
