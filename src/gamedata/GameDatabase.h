#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "foundation/TextTable.h"
#include "gamedata/Sqlite.h"

namespace corvane {

class Table;

/// A quest as the game defines it. Texts that players read are localisation keys.
struct DB_quest_Entry {
  std::string questKey;
  bool isLive = false;
  std::string questType;
  std::string questSubType;
  std::string goButtonLink;
  bool ignoreInventorySpaceCheck = false;
  bool isIntroTutorial = false;
  std::string tutorialFlowID;
  std::string titleText;
  std::string summaryText;
  std::string prereqQuestComplete;
  std::int32_t prereqMaxAccountLevel = 0;
  std::int32_t prereqAccountLevel = 0;
  std::string questObjective;
  std::string questArgument;
  std::int32_t questQuantity = 0;
  std::int32_t accountXpReward = 0;
  std::string rewardItem1;
  std::int32_t rewardAmt1 = 0;
  std::string rewardItem2;
  std::int32_t rewardAmt2 = 0;
  std::string rewardItem3;
  std::int32_t rewardAmt3 = 0;
  std::string icon;
  bool autoShowIntroConvo = false;
  bool autoShowQuestInfo = false;
  bool autoShowQuestComplete = false;
  std::string introConvo;
  std::string outroConvo;
  std::string tutorialOnActivate;
  std::string tutorialOnComplete;
  std::string activeTimespan;  ///< this and the next two: ids of timespans
  std::string inactiveTimespan;
  std::string claimableTimespan;
  bool syncClientState = false;
  std::string completionChatMsgId;
  std::int32_t rowNumber = 0;
};

/// The texts of all languages and the quests, too many to be kept in memory. Main thread only, once it is open.
class GameDatabase {
 public:
  /// What may follow "localization_" in the name of a table. "default" serves where another language lacks a text.
  static constexpr const char* languages[] = {"default", "de", "en_us", "es", "fr", "it", "pt", "ru"};

  /// Throws FormatError, naming the file, for one that is no such database.
  explicit GameDatabase(const std::filesystem::path& file);

  /// All texts of one language.
  TextTable GetTexts(std::string_view language) const;
  /// Nothing when there is no such quest.
  std::optional<DB_quest_Entry> FindQuest(std::string_view key) const;

  /// The file for tables of texts with the columns key, en_us, de and so on, and of quests with columns called as
  /// above; all with plain cells. Throws FormatError, naming file, row and column, for what cannot be used.
  static std::string Make(std::span<const Table> texts, std::span<const Table> quests);

 private:
  SqliteDatabase database_;
  mutable SqliteStatement findQuest_;
};

}  // namespace corvane
