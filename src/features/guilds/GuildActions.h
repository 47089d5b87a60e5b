#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "protocol/account.h"
#include "protocol/guild.h"

namespace corvane {

/// Players who asked to join have been answered.
struct RemoveGuildRequestsEvent : EventManagerEvent {
  explicit RemoveGuildRequestsEvent(std::vector<std::string> players) : playerIDsAccepted(std::move(players)) {}
  std::vector<std::string> playerIDsAccepted;  ///< or turned away
};

/// What players do to get into a guild and out of it. The account changes before the answer is through, and that closes
/// the screens of those who have none: so nothing here belongs to the screen that asked.
struct GuildActions {
  /// Takes the player in, or turns them away, once the officer has confirmed it.
  static void AnswerRequest(const QxAccount_PlayerSummary& asker, bool accept);
  /// One that is open.
  static void Join(const std::string& guildID);
  /// One that is closed. Its officers decide later, and the player is told at once only whether it was asked, which
  /// `onAsked` hears, too.
  static void AskToJoin(const std::string& guildID, std::function<void()> onAsked);
  /// Leads on to the new guild, or says why there is none.
  static void Create(QxGuild_CreateGuildRequest request);
  /// Gives to the player's guild and shows what comes back for it. Calls back in any case.
  static void Contribute(const std::string& offerID, std::function<void()> onDone);
  /// Both ask the player first, and lead to the outpost.
  static void Leave();
  static void Disband();  ///< for a leader who is alone
};

}  // namespace corvane
