#pragma once

#include <string>
#include <vector>

#include "protocol/store.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class StoreOfferNewCountControl;

/// An offer in a list, with the remaining number and time.
class StoreOfferCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;

  void SetOffer(const QxStore_OfferItem& offer);
  const QxStore_OfferItem& Offer() const { return offer_; }
  /// Fires `OfferCellIsReadyEvent` when its picture is loaded.
  bool fireEventWhenReady = false;

  /// Only updates the text when the displayed second changes.
  void UpdateTimeSensitiveContent() override;

 private:
  void ShowGoal();
  void UpdateTimeDisplays();
  TimeSpan TimeLeft() const;

  QxStore_OfferItem offer_;
  bool isTimed_ = false;
  std::int64_t shownSecond_ = 0;

  engine::Ref<engine::Text> offerTitleText_, offerDescriptionText_, offerExpirationText_, offerCurrencyAmountText_;
  engine::Ref<engine::Image> offerImage_;
  engine::Ref<engine::SceneObject> offerLockImage_;
  engine::Ref<engine::Text> goalDisplayText_;
  engine::Ref<engine::SceneObject> saleBanner_;
  engine::Ref<engine::Text> saleText_;
  engine::Ref<StoreOfferNewCountControl> newCount_;
};

}  // namespace corvane
