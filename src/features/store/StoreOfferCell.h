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

/// An offer in a list of the store, with what is left of it and for how long.
class StoreOfferCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;

  void SetOffer(const QxStore_OfferItem& offer);
  const QxStore_OfferItem& Offer() const { return offer_; }
  /// `OfferCellIsReadyEvent`, once its picture is there.
  bool fireEventWhenReady = false;

  /// Writes only when the second that shows is another.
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
