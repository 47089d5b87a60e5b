#pragma once

#include <cstdint>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// The player did something for the guild that others should hear of in the chat.
struct GuildNews : EventManagerEvent {
  enum class Kind : std::int32_t { GemsGiven, LevelReached, MemberAccepted, AnnouncementSaved };
  explicit GuildNews(Kind kind, std::string text = {}, std::string playerID = {}, std::int32_t level = 0)
      : kind(kind), text(std::move(text)), playerID(std::move(playerID)), level(level) {}
  Kind kind;
  std::string text;      ///< the announcement, or the new member's name
  std::string playerID;  ///< the new member's
  std::int32_t level;    ///< the one reached
};

}  // namespace corvane
