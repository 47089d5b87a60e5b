#pragma once

namespace corvane::realm {

/// A message from the realm to all players after the login.
struct Announcement {
  const char* english = "The great lamp is being polished. Mind the ladders.";
  const char* german = "Die große Lampe wird poliert. Achtung, Leitern.";
};

}  // namespace corvane::realm
