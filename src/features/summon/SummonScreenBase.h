#pragma once

#include "features/summon/SummonOffers.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class QxStore_PurchaseOfferResponse;

/// What both summon screens share: an offer is chosen, checked and bought, once or several times; what comes is shown
/// one by one. However it ends, the player can go on.
class SummonScreenBase : public ScreenController, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override { tutorialFakeSummonHeroID.clear(); }
  /// Chooses the offer whose button has that name.
  void NavigateToSubscene(const std::string& buttonName, const std::string& extraData,
                          std::function<void()> onDone) override;
  /// Ignored during a summon, like the button: nobody else would show its answer.
  bool OnBackButtonClicked() override { return isBusy_ || ScreenController::OnBackButtonClicked(); }
  void SummonNext(const std::string& heroKey) override { tutorialFakeSummonHeroID = heroKey; }

 protected:
  /// Calls it when there is room for what the offer brings; else more room is offered, or the player told.
  virtual void WithRoom(std::function<void()> summon) = 0;
  virtual void ShowCounts() = 0;
  /// Shows nothing that was summoned any more.
  virtual void HideResults() = 0;
  /// Takes what came. `onDone` must be called once all of it was seen.
  virtual void Reveal(const QxStore_PurchaseOfferResponse& response, std::function<void()> onDone) = 0;
  virtual void OnOfferSelected() {}

  void Summon(std::int32_t maxQuantity);
  /// By what the player can pay for now.
  void SetSummonButtonVisibility();
  /// Puts away what was summoned; the chosen offer shows as at first.
  void BackToOffer();
  /// Switches the effects of that name off and on.
  void PlayEffect(const char* name);

  engine::Ref<SummonScreen_ItemsPanel> itemsPanel;
  std::string tutorialFakeSummonHeroID;  ///< whom a tutorial lets the player summon; empty: whoever comes

 private:
  std::int32_t TimesAffordable() const;
  std::int32_t MultiQuantity() const;  ///< that one tap of the other button summons
  void Buy(std::int32_t quantity);
  void OnAnswer(const QxStore_PurchaseOfferResponse* response, bool isCancelled, std::int32_t quantity);
  void RefreshSummonButtonText();
  void OnUndeadSummonButtonClicked();
  void SetBusy(bool busy);
  /// Of the offers that the summon has brought up, which had to wait for what came, the most important.
  engine::Routine ShowTriggeredOffer();

  engine::Ref<engine::Button> closeButton_, okButton_;
  engine::Ref<engine::Button> summon1Button_, undeadSummon1Button_, summon10Button_, undeadSummon10Button_;
  engine::Ref<engine::Text> summon1ButtonText_, undeadSummon1ButtonText_, summon10ButtonText_,
      undeadSummon10ButtonText_;
  engine::Ref<engine::SceneObject> effects_;
  std::vector<std::string> triggeredOffers_;
  std::shared_ptr<void> heldOffers_;  // as long as it lives they come here
  bool offerAllowsMulti_ = true;
  bool isBusy_ = false;  // from the request until all was seen
};

}  // namespace corvane
