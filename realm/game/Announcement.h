#pragma once

namespace corvane::realm {

/// What the realm tells everybody after a login.
struct Announcement {
  const char* english = "The great lamp is being polished. Mind the ladders.";
  const char* german = "Die große Lampe wird poliert. Achtung, Leitern.";
};

}  // namespace corvane::realm
