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

// --- the account; a change of its name or experience is `ClientAccountData::Updated`, of its balances
// `AccountCurrencyData::Updated` ---
struct PlayerDidLoginMessage : EventManagerEvent {};
struct PlayerDidLogoutMessage : EventManagerEvent {
  explicit PlayerDidLogoutMessage(const QxGukey& playerID) : playerID(playerID) {}
  QxGukey playerID;
};
/// The player learns of a new level; the account has it before.
struct AccountLevelUpMessage : EventManagerEvent {
  explicit AccountLevelUpMessage(std::int32_t newLevel) : newLevel(newLevel) {}
  std::int32_t newLevel;
};
struct AccountVIPLevelUpMessage : EventManagerEvent {
  explicit AccountVIPLevelUpMessage(std::int32_t newLevel) : newLevel(newLevel) {}
  std::int32_t newLevel;
};
/// The player has chosen another emblem.
struct PlayerEmblemChanged : EventManagerEvent {};
/// The ids of the events that run or are to come have changed.
struct EventsUpdatedEvent : EventManagerEvent {};

// --- what it owns ---
/// Heroes came, went, or one changed.
struct CharacterRosterChangeMessage : EventManagerEvent {
  explicit CharacterRosterChangeMessage(std::shared_ptr<Character> hero = nullptr) : hero(std::move(hero)) {}
  std::shared_ptr<Character> hero;  ///< the one that changed; null when heroes came or went
};
/// How much the player can store has changed.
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
struct SetPVPTeamMembersEvent : EventManagerEvent {
  SetPVPTeamMembersEvent(QxPVP_TeamType type, std::vector<std::shared_ptr<Character>> heroes)
      : type(type), heroes(std::move(heroes)) {}
  QxPVP_TeamType type;
  std::vector<std::shared_ptr<Character>> heroes;
};

// --- friends and guild ---
/// The list of friends has changed, or what was given to them or borrowed from them today.
struct FriendsUpdated : EventManagerEvent {};
/// The player's guild has changed, or is gone.
struct PlayerGuildInformationChanged : EventManagerEvent {};
/// The player joined a guild or was taken out of it, as the server found.
struct GuildMembershipChanged : EventManagerEvent {
  explicit GuildMembershipChanged(bool added) : added(added) {}
  bool added;
};

// --- what tutorials and quests count ---
struct TutorialSignal : EventManagerEvent {
  enum class Kind : std::int32_t {
    EnemyAttack,
    PlayerAttack,
    EnemyDeath,  ///< the number is that of its place
    StageStart,
    StageWin,
    SelectedCharacters,  ///< the number is how many there are now
    HeroSummon,          ///< the text is its key, as in the kinds that follow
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
/// The player did something that quests may ask for and that only the client sees.
struct QuestObjective : EventManagerEvent {
  explicit QuestObjective(QxQuest_ObjectiveType type, std::string argument0 = {}, std::string argument1 = {})
      : type(type), argument0(std::move(argument0)), argument1(std::move(argument1)) {}
  QxQuest_ObjectiveType type;
  std::string argument0, argument1;
};

}  // namespace corvane
