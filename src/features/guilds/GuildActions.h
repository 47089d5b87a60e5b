#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "protocol/account.h"
#include "protocol/guild.h"

namespace corvane {

/// Fired when requests to join were answered.
struct RemoveGuildRequestsEvent : EventManagerEvent {
  explicit RemoveGuildRequestsEvent(std::vector<std::string> players) : playerIDsAccepted(std::move(players)) {}
  std::vector<std::string> playerIDsAccepted;  ///< accepted or rejected
};

/// Actions to join, create and leave guilds. They work without the screen that called them: the guild data changes
/// before an answer is fully handled, which closes screens for guild members.
struct GuildActions {
  /// Accepts or rejects the player after the officer has confirmed it.
  static void AnswerRequest(const QxAccount_PlayerSummary& asker, bool accept);
  /// Joins an open guild.
  static void Join(const std::string& guildID);
  /// Asks to join a closed guild. Its officers decide later. `onAsked` is called if the request was sent successfully.
  static void AskToJoin(const std::string& guildID, std::function<void()> onAsked);
  /// Returns true if the name is not blank. Otherwise tells the player.
  static bool CheckName(const std::string& name);
  /// Opens the new guild, or tells why it could not be created.
  static void Create(QxGuild_CreateGuildRequest request);
  /// Contributes to the player's guild and shows the reward. Always calls `onDone`.
  static void Contribute(const std::string& offerID, std::function<void()> onDone);
  /// Ask for confirmation, then lead to the outpost.
  static void Leave();
  static void Disband();  ///< for leaders without other members
};

}  // namespace corvane
