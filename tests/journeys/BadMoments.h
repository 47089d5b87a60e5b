#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/TemporaryFolder.h"
#include "journeys/Hands.h"
#include "support/LogLines.h"

namespace corvane {

/// An action of a player that pays, gives or takes something.
struct Deed {
  const char* name;
  const char* opens;    ///< the place where it begins, see `Hands`
  const char* taps;     ///< what the player does there
  const char* changes;  ///< what it must change: the beginning of a line of `Belongings`
  /// Sets up what the deed needs beyond the common account. May be null.
  void (*needs)(realm::Players& players, realm::Player& player) = nullptr;
  enum Mark : std::uint8_t {
    Plain,
    IsSeen,     ///< the screen shows whether it worked, so no message is needed
    IsKept,     ///< the device sends it again after the next login if the server has not received it
    IsHurried,  ///< its price in gems falls with time
    IsLong,     ///< tested only by hand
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
/// and get back to the map. Also loses the connection before the last tap, which must then take effect once as soon as
/// the game has reconnected.
class BadMoments {
 public:
  /// If thorough, tries all faults on all requests, but each request that changes nothing only once, and loses the
  /// connection before each tap. Otherwise tries the likely faults on requests that change something.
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
  void TapDuringOutage(const Deed& deed, std::string_view tap, int failedAttempts);
  Belongings WithoutNewKeys(const Belongings& all) const;
  Belongings Later(const Deed& deed, Belongings after, const Belongings& real) const;
  void ExpectTold(const Deed& deed, std::string_view fault);
  Hands Play() { return {*game_, realm_}; }
  Belongings Real();

  const bool isThorough_;
  const LogLines log_;
  const engine::TemporaryFolder device_;
  realm::Realm realm_;
  std::optional<Game> game_;
  Belongings beginning_;
  std::set<std::string> metAside_;  ///< tested requests that change nothing
  // From the run without faults:
  std::vector<Asked> asked_;
  std::string lastScreen_;
};

}  // namespace corvane
