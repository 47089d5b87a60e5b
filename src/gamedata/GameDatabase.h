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

/// The definition of a quest. Texts for players are localisation keys.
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
  std::string activeTimespan;  ///< this and the next two are ids of timespans
  std::string inactiveTimespan;
  std::string claimableTimespan;
  bool syncClientState = false;
  std::string completionChatMsgId;
  std::int32_t rowNumber = 0;
};

/// The quests and the texts of all languages, which are too large to keep in memory. After it is opened, main thread
/// only.
class GameDatabase {
 public:
  /// The endings of table names after "localization_". "default" fills the gaps of other languages.
  static constexpr const char* languages[] = {"default", "de", "en_us", "es", "fr", "it", "pt", "ru"};

  /// Throws FormatError with the file name if the file is invalid.
  explicit GameDatabase(const std::filesystem::path& file);

  /// Returns all texts of a language.
  TextTable GetTexts(std::string_view language) const;
  /// Returns nothing if the quest does not exist.
  std::optional<DB_quest_Entry> FindQuest(std::string_view key) const;

  /// Creates the database file from plain tables: texts with the columns key, en_us, de and so on, and quests with the
  /// columns above. Throws FormatError with file, row and column for invalid data.
  static std::string Make(std::span<const Table> texts, std::span<const Table> quests);

 private:
  SqliteDatabase database_;
  mutable SqliteStatement findQuest_;
};

}  // namespace corvane
