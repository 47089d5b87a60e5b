#pragma once

namespace corvane {

class IChatRoom;

/// Reduces messages about co-op dungeons in a guild's room to the last open invitation of each other member.
void AddGuildChatFilters(IChatRoom& room);

}  // namespace corvane
