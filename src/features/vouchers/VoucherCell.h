#pragma once

#include "features/vouchers/VoucherManager.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class PlayerInfoPanel;
class StarWidget;

/// A voucher in the inbox, with its sender, content and remaining time.
class VoucherCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  virtual void SetVoucher(const VoucherManager::Record& voucher);
  void UpdateTimeSensitiveContent() override;

 private:
  VoucherManager::Record voucher_;
  std::int64_t shownSecond_ = 0;
  engine::Ref<engine::Button> redeemButton_;
  engine::Ref<engine::Text> subjectText_, expirationText_, itemText_, rewardTitle_;
  engine::Ref<engine::Image> rewardImage_;
  engine::Ref<StarWidget> stars_;
  engine::Ref<engine::SceneObject> expirationContainer_, rewardFragmentIcon_;
};

/// A gift from a friend.
class GiftVoucherCell final : public VoucherCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetVoucher(const VoucherManager::Record& voucher) override;

 private:
  engine::Ref<PlayerInfoPanel> playerInfo_;
};

}  // namespace corvane
