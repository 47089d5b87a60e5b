#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/account.h"
#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/friends.h"
#include "protocol/guild.h"
#include "protocol/hero.h"
#include "protocol/permissions.h"
#include "protocol/quest.h"
#include "protocol/worldmap.h"

namespace corvane {

/// Data collected during the login, before the account is created.
struct LoginAccountData {
  QxAccount_AccountLoginData account;
  QxPermissions_PermissionsData permissions;
  QxAccount_CurrencyLoginData currencies;
  std::vector<QxAccount_Perk> perks;
  std::vector<std::string> testGroups;

  std::vector<QxItem_BuildingItem> buildings;
  std::vector<QxItem_JewelItem> jewels;
  std::vector<QxItem_EquipmentItem> equipment;
  std::vector<QxItem_HeroItem> heroes;  ///< in the barracks and in reserve
  std::vector<QxTeam_TeamData> teams;

  std::optional<QxGuild> guild;
  bool hasGuildRisen = false;  ///< true if the guild reached a new level since the last visit
  QxFriends_ListFriendsResponse friends;
  QxWorldMap_LoginData worldMap;
  std::optional<QxQuest_QuestInstanceStatusMessage> quests;  ///< empty if the server did not send them
};

}  // namespace corvane
