#pragma once

namespace corvane {

class IChatRoom;

/// A guild's room shows the last open invitation of each member to a dungeon for two, and no more than that of what
/// their rooms tell.
void AddGuildChatFilters(IChatRoom& room);

}  // namespace corvane
