#pragma once

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"

namespace corvane {

/// The empty key for who has none, which in a war also stands for nobody.
inline QxGukey OwnGuild() {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  return guild ? guild->guildID : QxGukey();
}
inline bool IsOwnGuild(const QxGukey& guildID) { return !guildID.IsEmpty() && guildID == OwnGuild(); }

}  // namespace corvane
