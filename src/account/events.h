#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class Building;
class Character;
class Team;
enum class QxPVP_TeamType : std::uint8_t;
enum class QxQuest_ObjectiveType : std::uint8_t;

// --- account; see also `ClientAccountData::Updated` and `AccountCurrencyData::Updated` ---
struct PlayerDidLoginMessage : EventManagerEvent {};
struct PlayerDidLogoutMessage : EventManagerEvent {
  explicit PlayerDidLogoutMessage(const QxGukey& playerID) : playerID(playerID) {}
  QxGukey playerID;
};
/// Fired when the player is informed of a new level. The account has it earlier.
struct AccountLevelUpMessage : EventManagerEvent {
  explicit AccountLevelUpMessage(std::int32_t newLevel) : newLevel(newLevel) {}
  std::int32_t newLevel;
};
/// Fired when the player has chosen another emblem.
struct PlayerEmblemChanged : EventManagerEvent {};
/// Fired when the list of current and future events has changed.
struct EventsUpdatedEvent : EventManagerEvent {};

// --- items ---
/// Fired when heroes were added, removed or changed.
struct CharacterRosterChangeMessage : EventManagerEvent {
  explicit CharacterRosterChangeMessage(std::shared_ptr<Character> hero = nullptr) : hero(std::move(hero)) {}
  std::shared_ptr<Character> hero;  ///< the changed hero, or null if heroes were added or removed
};
/// Fired when storage limits have changed.
struct InventoryDataChangeMessage : EventManagerEvent {};
struct BuildingChangeMessage : EventManagerEvent {
  explicit BuildingChangeMessage(std::shared_ptr<Building> building) : building(std::move(building)) {}
  std::shared_ptr<Building> building;
};

// --- saved teams ---
struct TeamAddedMessage : EventManagerEvent {
  explicit TeamAddedMessage(std::shared_ptr<Team> team) : team(std::move(team)) {}
  std::shared_ptr<Team> team;
};
struct TeamUpdatedMessage : EventManagerEvent {
  explicit TeamUpdatedMessage(std::shared_ptr<Team> team) : team(std::move(team)) {}
  std::shared_ptr<Team> team;
};
struct TeamRemovedMessage : EventManagerEvent {
  explicit TeamRemovedMessage(const QxGukey& teamID) : teamID(teamID) {}
  QxGukey teamID;
};

// --- friends and guild ---
/// Fired when the list of friends or today's gifts and borrowed heroes have changed.
struct FriendsUpdated : EventManagerEvent {};
/// Fired when the player's guild has changed or was removed.
struct PlayerGuildInformationChanged : EventManagerEvent {};
/// Fired when the server reports that the player has joined or left a guild.
struct GuildMembershipChanged : EventManagerEvent {
  explicit GuildMembershipChanged(bool added) : added(added) {}
  bool added;
};

// --- counted by tutorials and quests ---
struct TutorialSignal : EventManagerEvent {
  enum class Kind : std::int32_t {
    EnemyAttack,
    PlayerAttack,
    EnemyDeath,  ///< `number` is the position of the enemy
    StageStart,
    StageWin,
    SelectedCharacters,  ///< `number` is the count of selected heroes
    // The following four have a key in `text`: of the hero, building, transaction or signal.
    HeroSummon,
    BuildingUpgrade,
    StoreTransaction,
    CodeSignal,
    FusionCompletion,
    ItemEquip,
    ItemUpgrade,
  };
  explicit TutorialSignal(Kind kind, std::string text = {}, std::int32_t number = 0)
      : kind(kind), text(std::move(text)), number(number) {}
  Kind kind;
  std::string text;
  std::int32_t number;
};
/// Fired for actions that quests can require and that only the client knows.
struct QuestObjective : EventManagerEvent {
  explicit QuestObjective(QxQuest_ObjectiveType type, std::string argument0 = {}, std::string argument1 = {})
      : type(type), argument0(std::move(argument0)), argument1(std::move(argument1)) {}
  QxQuest_ObjectiveType type;
  std::string argument0, argument1;
};

}  // namespace corvane
