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

/// An action of a player that pays, gives or takes something.
struct Deed {
  const char* name;
  const char* opens;  ///< where it begins: a screen, a link such as "worldmap|quest|daily",
                      ///< "*" and an example's key, "+" and a lesson, or "#" and a place of the map
  /// What the player does there, in order. Parts to tap are given by name or path; "?ConfirmButton" may be missing.
  /// "@knight_fire" selects the next hero of that kind, "$marks_small" an offer. "nameInput=Ida" types, "90s" waits,
  /// "away" drops the connection. "five" selects a team of five heroes, "fight" wins the battle and closes its results.
  const char* taps;
  const char* changes;  ///< what it must change: the beginning of a line of `Belongings`
  /// Sets up what the deed needs beyond the common account. May be null.
  void (*needs)(realm::Players& players, realm::Player& player) = nullptr;
  enum Mark : std::uint8_t {
    Plain,
    IsSeen,     ///< the screen shows whether it worked, so no message is needed
    IsKept,     ///< the device sends it again after the next login if the server has not received it
    IsLong,     ///< tested only by hand
    IsHurried,  ///< tested only by hand, and its price in gems falls with time
  };
  Mark mark = Plain;
};

/// Lists a player's possessions in the same form for client and server. The client only knows lines that start with '?'
/// after it has requested them.
using Belongings = std::map<std::string, std::string>;
Belongings OwnedBy(realm::Players& players, realm::Player& player);
Belongings ShownToPlayer();

/// Does a deed without faults, then repeats it from the same beginning while one of its requests goes wrong:
///
///   BadMoments moments(false);
///   moments.Walk({"learn", "CommanderSkills", "upgradeBtn", "corvane_raid_skill"});
///
/// Each time the request must take effect once or not at all, client and server must agree, and the player must be told
/// and get back to the map.
class BadMoments {
 public:
  /// If thorough, tries all faults on all requests, but each request that changes nothing only once. Otherwise tries
  /// the likely faults on requests that change something.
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
  /// Returns false if something cannot be tapped, and names it in `missing_`.
  bool Do(const Deed& deed);
  bool TapAll(std::string_view parts);
  bool Tap(std::string_view part);
  /// Waits until every request has been answered or given up.
  void Settle();
  /// Closes dialogs and screens, and logs in again if necessary.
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
  std::set<std::string> metAside_;  ///< tested requests that change nothing
  std::string missing_;
  // From the run without faults:
  std::vector<Asked> asked_;
  std::string lastScreen_;
};

}  // namespace corvane
