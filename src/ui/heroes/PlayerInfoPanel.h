#pragma once

#include <optional>
#include <string>

#include "engine/Binding.h"
#include "protocol/account.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxGuild_Summary;

/// Interface of the dialog "PlayerInfo" about another player.
class IPlayerInfo {
 public:
  virtual ~IPlayerInfo() = default;
  virtual void SetPlayerGukey(const std::string& playerID) = 0;
};

/// Another player's name, level, portrait and guild. A long press on the portrait opens details.
class PlayerInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Loads the player. Only the last requested player is shown.
  void setPlayer(const std::string& playerID, bool throwDialogOnLoadFail, bool showLoadingSpinner);
  virtual void setPlayer(const QxAccount_PlayerSummary* summary, bool showSummary = true);
  void clearPlayer() { setPlayer(nullptr, false); }
  std::string GetAccountName() const { return summary_ ? summary_->accountName : ""; }
  std::string GetAccountID() const { return summary_ ? summary_->playerID : ""; }

  /// In arenas: tells the player if the opponent is a copy of the player's own team.
  bool mirrorMatchOn = false;

 private:
  void OfferRetry(const std::string& playerID);
  void ShowGuild(const QxGuild_Summary* guild);
  void TellMore();

  engine::Ref<engine::Text> playerNameText_, playerVIPLevelText_, playerAccountLevelText_, playerGuildNameText_;
  engine::Ref<engine::Image> playerGuildImage_, playerAccountImage_;
  std::optional<QxAccount_PlayerSummary> summary_;
  std::string awaited_;  // id of the last requested player
  bool tellsMore_ = false;
};

}  // namespace corvane
