#pragma once

#include <string>

#include "foundation/Json.h"

namespace corvane::realm {

class Player;

/// What everybody begins with. It is one JSON table, so that the content can bring its own.
class NewPlayer {
 public:
  /// The built-in table when the text is empty. Throws when the text is no JSON object.
  explicit NewPlayer(const std::string& json = {});

  /// Throws when something is missing in the table or has no known name.
  void Equip(Player& player) const;

 private:
  JsonObject table_;
};

}  // namespace corvane::realm
