#pragma once

#include "foundation/QxGukey.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class IgnoreButton;
class PlayerInfoPanel;

class BlockedPlayerCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetPlayerGukey(const QxGukey& player);

 private:
  engine::Ref<PlayerInfoPanel> playerInfo_;
  engine::Ref<IgnoreButton> toggleBlockButton_;
};

/// "BlockList": the players whom the player ignores. Unblocked players stay in the list until it is opened again.
class BlockListScreenController final : public ScreenDialogController, public ItemsOf<BlockedPlayerCell, QxGukey> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  void Show(BlockedPlayerCell& cell, const QxGukey& player) override { cell.SetPlayerGukey(player); }

  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane
