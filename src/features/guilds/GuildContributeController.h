#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/Routine.h"
#include "engine/scene/Component.h"

#include "ui/controls/CountControl.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A type of contribution to the guild, with its price and how often it can still be made.
class GuildContributeController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  void SetOfferID(const std::string& offerID);
  /// Updates the button and the remaining contributions. The button is disabled while another contribution is in
  /// progress.
  void Refresh();

  std::function<bool()> anyContributionInProgress;
  std::function<void(const std::string& offerID)> onContribute;

 private:
  engine::Routine WatchPeriod();
  void ShowOffer();
  void ShowPeriod();
  void Confirm();

  engine::Ref<engine::Button> contributeButton_;
  engine::Ref<engine::Text> titleText_, subtitleText_, priceText_, saleText_, timeUntilNextRefreshText_,
      timeRemainingText_, purchasesLeftText_, maxPurchasesText_;
  engine::Ref<engine::SceneObject> saleBanner_;
  engine::Ref<engine::Image> offerImage_;
  std::string offerID_;
};

/// Counts the types of contributions that the player can make now. Unlimited ones are ignored.
class GuildContributionCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::vector<std::string> offerIDs_;
};

}  // namespace corvane
