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

/// The dialog "PlayerInfo", which tells about another player, adds this to its bases.
class IPlayerInfo {
 public:
  virtual ~IPlayerInfo() = default;
  virtual void SetPlayerGukey(const std::string& playerID) = 0;
};

/// Another player's name, levels, portrait and guild. A long press on the portrait tells more.
class PlayerInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// By id. Until the server has answered, nobody shows; only the last player asked for counts.
  void setPlayer(const std::string& playerID, bool throwDialogOnLoadFail, bool showLoadingSpinner);
  virtual void setPlayer(const QxAccount_PlayerSummary* summary, bool showSummary = true);
  void clearPlayer() { setPlayer(nullptr, false); }
  std::string GetAccountName() const { return summary_ ? summary_->accountName : ""; }
  std::string GetAccountID() const { return summary_ ? summary_->playerID : ""; }

  /// In arenas the player may meet the own team, and is told so.
  bool mirrorMatchOn = false;

 private:
  void OfferRetry(const std::string& playerID);
  void ShowGuild(const QxGuild_Summary* guild);
  void TellMore();

  engine::Ref<engine::Text> playerNameText_, playerVIPLevelText_, playerAccountLevelText_, playerGuildNameText_;
  engine::Ref<engine::Image> playerGuildImage_, playerAccountImage_;
  std::optional<QxAccount_PlayerSummary> summary_;
  std::string awaited_;  // the player last asked for
  bool tellsMore_ = false;
};

}  // namespace corvane
