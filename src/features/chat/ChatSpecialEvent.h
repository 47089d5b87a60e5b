#pragma once

#include <cstdint>
#include <string>

#include "foundation/Json.h"

namespace corvane {

/// Something that happened in the game, told in a chat: each reader sees it in their own language.
struct ChatSpecialEvent {
  enum class SpecialEventType : std::int32_t {
    Evolution,
    Ascension,
    Summoning,
    Summoning_HeroGroup,
    EquipmentReceived,
    EquipmentMax,
    HeroMax,
    GuildGemContribution,
    GuildKickbackPurchase,
    GuildConquestThreshold,
    GuildMemberAccepted,
    GuildWarTerritoryControlTaken,
    GuildWarBoostPurchased,
    GuildWarFortificationPurchased,
    GuildWarBountyPurchased,
    QuestCompleted,
    ConquestCompleted,
    GuildConquestMaxReached,
    HeroCrafted,
    ShareReplay,
    ArenaReplay,
    RankUp,
    MultiplayerInvite,
    MultiplayerChatroomStatus,
    CoopDungeonWin,
    MultiplayerRoomStatus,
    GuildLeveledUp,
  };

  std::string PlayerName;
  std::string PlayerGukey;
  JsonObject SpecialEventData;
};

}  // namespace corvane
