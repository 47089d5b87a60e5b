#pragma once

namespace corvane {

// JSON keys of chat messages. They are short because each message contains them.

constexpr const char* CHATJSON_MESSAGE = "m";
constexpr const char* CHATJSON_PLAYERGUKEY = "pgk";
constexpr const char* CHATJSON_PLAYERNAME = "pn";  // also the partner in a co-op dungeon
constexpr const char* CHATJSON_IS_SPECIAL = "isc";
constexpr const char* CHATJSON_SPECIAL_EVENT_DATA = "sed";
constexpr const char* CHATJSON_IS_GUILD_OFFICER_MESSAGE = "gom";
constexpr const char* CHATJSON_IS_GUILD_ANNOUNCEMENT = "iga";

// --- special events ---
constexpr const char* CHATJSON_SPECIAL_EVENT_TYPE = "set";
constexpr const char* CHATJSON_LOCALIZATION_KEY = "lk";

constexpr const char* CHATJSON_BASE_XML_NAME = "bxn";
constexpr const char* CHATJSON_HERO_NAME_LOC = "hnl";
constexpr const char* CHATJSON_STARS = "s";
constexpr const char* CHATJSON_IS_ASCENDED = "ia";
constexpr const char* CHATJSON_RANK = "ra";  // also a guild's level, as text
constexpr const char* CHATJSON_ITEMGUKEY = "igk";

constexpr const char* CHATJSON_EQUIPMENT_KEY = "eqk";
constexpr const char* CHATJSON_EQUIPMENT_SET = "est";
constexpr const char* CHATJSON_EQUIPMENT_STAT = "ett";
constexpr const char* CHATJSON_EQUIPMENT_STARS = "etr";
constexpr const char* CHATJSON_EQUIPMENT_LEVEL = "eql";
constexpr const char* CHATJSON_EQUIPMENT_RARITY = "eqr";
constexpr const char* CHATJSON_EQUIPMENT_SLOT = "esl";
constexpr const char* CHATJSON_EQUIPMENT_ARTIFACT_KEY = "eak";
constexpr const char* CHATJSON_EQUIPMENT_ABILITY_KEY = "eab";
constexpr const char* CHATJSON_EQUIPMENT_JEWELS = "jws";
constexpr const char* CHATJSON_JEWEL_SLOT = "jwt";
constexpr const char* CHATJSON_JEWEL_LEVEL = "jwl";
constexpr const char* CHATJSON_JEWEL_STAT = "jst";
constexpr const char* CHATJSON_JEWEL_STARS = "jtr";
constexpr const char* CHATJSON_JEWEL_ABILITY_KEY = "jak";

constexpr const char* CHATJSON_QUEST_KEY = "qk";
constexpr const char* CHATJSON_REPLAY_GUKEY = "rpid";
constexpr const char* CHATJSON_OPPONENT_PLAYERNAME = "rpon";
constexpr const char* CHATJSON_SUCCESS = "sccs";

constexpr const char* CHATJSON_GUILD_NAME = "gn";
constexpr const char* CHATJSON_GUILD_CONQUEST_STAGE = "gcs";
constexpr const char* CHATJSON_GUILDWAR_LOCATION = "gwl";
constexpr const char* CHATJSON_GUILDWAR_BOOST_TYPE = "gwbt";
constexpr const char* CHATJSON_GUILDWAR_PREV_GUILD_NAME = "gwpgn";
constexpr const char* CHATJSON_GUILDWAR_NEW_GUILD_NAME = "gwngn";

constexpr const char* CHATJSON_COOP_DIFFICULTY = "cd";
constexpr const char* CHATJSON_COOP_CHATROOM_STATUS = "ccs";
constexpr const char* CHATJSON_COOP_ROOM_STATUS = "crs";
constexpr const char* CHATJSON_COOP_FLOOR_WIN = "cfw";

}  // namespace corvane
