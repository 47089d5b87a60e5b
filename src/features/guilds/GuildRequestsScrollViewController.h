#pragma once

#include <functional>

#include "engine/Binding.h"
#include "protocol/account.h"
#include "ui/controls/CountControl.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
}

namespace corvane {

class PlayerInfoPanel;

/// A player who asks to join.
class GuildRequestContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetPlayerInfo(const QxAccount_PlayerSummary& summary);

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<engine::Button> acceptButton_, rejectButton_;
  QxAccount_PlayerSummary summary_;
};

/// Lists the requests to join the player's guild, for members who may answer them.
class GuildRequestsScrollViewController : public engine::Component,
                                          public ItemsOf<GuildRequestContentCell, QxAccount_PlayerSummary> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Refresh();

 private:
  void Show(GuildRequestContentCell& cell, const QxAccount_PlayerSummary& summary) override {
    cell.SetPlayerInfo(summary);
  }

  engine::Ref<ScrollViewContentController> scrollView_;
};

/// Counts the requests that the player may answer.
class GuildRequestsCountControl final : public CountControl {
 public:
  std::int32_t GetCount() override;
};

}  // namespace corvane
