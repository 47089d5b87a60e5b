#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace corvane {

class LeaderAbilityTabControl;
class PlayerInfoPanel;
class TeamSlots;

/// One of the two players in a lobby, with the team and whether the player is ready.
class CoopLobbySlot : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override { SetPlayer({}); }

  /// An empty key means that the slot is free.
  void SetPlayer(const QxGukey& key);
  const QxGukey& key() const { return key_; }
  std::string AccountName() const;
  void SetReady(bool ready);
  bool IsReady() const { return ready_; }

  engine::Ref<TeamSlots> teamSlots;
  engine::Ref<LeaderAbilityTabControl> leaderSkillPanel;

 private:
  engine::Ref<PlayerInfoPanel> infoPanel_;
  engine::Ref<engine::SceneObject> readyCheckMark_, alertLost_, alertInvite_;
  QxGukey key_;
  bool ready_ = false;
};

}  // namespace corvane
