#pragma once

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class PlayerInfoPanel;

/// A guild member who waits for a partner.
struct CoopInvitation {
  QxGukey leader;
  std::string floor;
  DateTime time;
};

class CoopDungeonScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(const CoopInvitation& invitation);

 private:
  engine::Ref<PlayerInfoPanel> infoPanel_;
  engine::Ref<engine::Text> floor_, timestamp_;
  engine::Ref<engine::Button> enterRoomButton_;
  QxGukey leader_;
};

/// Lists the open rooms of guild members, based on messages in the guild's chat. Empty after the dungeon has closed.
class CoopDungeonInvitesView : public engine::Component,
                               public ItemsOf<CoopDungeonScrollViewContentCell, CoopInvitation> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroying() override;

 private:
  void Show(CoopDungeonScrollViewContentCell& cell, const CoopInvitation& invitation) override {
    cell.Init(invitation);
  }
  void Refresh();
  engine::Routine KeepRefreshing();

  engine::Ref<ScrollViewContentController> controller_;
  bool undead_ = false;
};

}  // namespace corvane
