#pragma once

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"

namespace corvane {

/// Returns an empty key if the player has no guild. In a war, the empty key also means "held by nobody".
inline QxGukey OwnGuild() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild ? guild->guildID : QxGukey();
}
inline bool IsOwnGuild(const QxGukey& guildID) { return !guildID.IsEmpty() && guildID == OwnGuild(); }

}  // namespace corvane
