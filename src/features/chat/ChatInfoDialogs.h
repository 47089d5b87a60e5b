#pragma once

#include <vector>

#include "protocol/account.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class Equipment;
class EquipmentVis;
class IgnoreButton;

/// "PlayerInfo": another player's profile, with buttons to invite, duel, visit or block the player.
class ChatPlayerInfoDialog final : public ScreenDialogController, public IPlayerInfo {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetPlayerGukey(const std::string& playerID) override;

 private:
  void OnPlayerSummary(bool success, const QxAccount_PlayerSummary* summary);
  void ShowRepHero(const std::string& heroID);
  void OnInviteFriendSelected();
  void OnMessageSelected();

  QxGukey PlayerGukey_;
  QxAccount_PlayerSummary playerSummary_;
  engine::Ref<PlayerInfoPanel> playerInfo_;
  engine::Ref<CharacterPortraitContainer> repHero_;
  engine::Ref<engine::Text> ArenaRankText_, TrophyCountText_;
  engine::Ref<IgnoreButton> BlockButton_;
  engine::Ref<engine::Button> VisitBarracksButton_, InviteFriendButton_, DuelButton_, MessageButton_;
  engine::Ref<engine::SceneObject> playerSummarySpinner_, RepHeroSpinner_;
};

/// "ItemInfo": a piece of equipment that a player has shared.
class ChatItemInfoDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEquipment(const std::shared_ptr<Equipment>& piece);

 private:
  engine::Ref<EquipmentVis> equipmentPanel_;
  std::vector<engine::Ref<engine::Text>> jewelStats_;
};

}  // namespace corvane
