#pragma once

#include <cstdint>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the player did something for the guild that the chat should announce.
struct GuildNews : EventManagerEvent {
  enum class Kind : std::int32_t { GemsGiven, LevelReached, MemberAccepted, AnnouncementSaved };
  explicit GuildNews(Kind kind, std::string text = {}, std::string playerID = {}, std::int32_t level = 0)
      : kind(kind), text(std::move(text)), playerID(std::move(playerID)), level(level) {}
  Kind kind;
  std::string text;      ///< the announcement or the new member's name
  std::string playerID;  ///< the new member
  std::int32_t level;    ///< the level reached
};

}  // namespace corvane
