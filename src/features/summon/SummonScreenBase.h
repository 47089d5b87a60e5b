#pragma once

#include "features/summon/SummonOffers.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class QxStore_PurchaseOfferResponse;

/// Base of both summon screens. Checks and buys the chosen offer, once or several times, and shows the results one by
/// one. The player can always continue afterwards.
class SummonScreenBase : public ScreenController, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  /// Shows the offer again if another screen interrupted the results.
  void ScreenDidAppear() override;
  void EndScreen() override { tutorialFakeSummonHeroID.clear(); }
  /// Selects the offer of the button with this name.
  void NavigateToSubscene(const std::string& buttonName, const std::string& extraData,
                          std::function<void()> onDone) override;
  /// Does nothing during a summon, because only this screen shows the answer.
  bool OnBackButtonClicked() override { return isBusy_ || ScreenController::OnBackButtonClicked(); }
  void SummonNext(const std::string& heroKey) override { tutorialFakeSummonHeroID = heroKey; }

 protected:
  /// Calls `summon` if there is enough storage. Otherwise offers more storage or tells the player.
  virtual void WithRoom(std::function<void()> summon) = 0;
  virtual void ShowCounts() = 0;
  /// Hides previous results.
  virtual void HideResults() = 0;
  /// Shows the results. Must call `onDone` after the last one.
  virtual void Reveal(const QxStore_PurchaseOfferResponse& response, std::function<void()> onDone) = 0;
  virtual void OnOfferSelected() {}
  /// Returns the text that tells players where to look for the results if the answer was lost.
  virtual const char* WhereToLook() const = 0;

  void Summon(std::int32_t maxQuantity);
  /// Depends on the offers that the player can pay for.
  void SetSummonButtonVisibility();
  /// Hides the results and shows the selected offer again.
  void BackToOffer();
  /// Restarts the effects with this name.
  void PlayEffect(const char* name);

  engine::Ref<SummonScreen_ItemsPanel> itemsPanel;
  std::string tutorialFakeSummonHeroID;  ///< hero defined by a tutorial, or empty

 private:
  std::int32_t TimesAffordable() const;
  std::int32_t MultiQuantity() const;  ///< number of summons of the second button
  void Buy(std::int32_t quantity);
  void OnAnswer(const QxStore_PurchaseOfferResponse* response, bool isCancelled, std::int32_t quantity);
  void RefreshSummonButtonText();
  void OnUndeadSummonButtonClicked();
  void SetBusy(bool busy);
  /// Shows the most important offer triggered by the summon, after its results.
  engine::Routine ShowTriggeredOffer();

  engine::Ref<engine::Button> closeButton_, okButton_;
  engine::Ref<engine::Button> summon1Button_, undeadSummon1Button_, summon10Button_, undeadSummon10Button_;
  engine::Ref<engine::Text> summon1ButtonText_, undeadSummon1ButtonText_, summon10ButtonText_,
      undeadSummon10ButtonText_;
  engine::Ref<engine::SceneObject> effects_;
  std::vector<std::string> triggeredOffers_;
  std::shared_ptr<void> heldOffers_;  // receives contextual offers while it exists
  bool offerAllowsMulti_ = true;
  bool isBusy_ = false;    // from the request until the last result was shown
  bool isAsking_ = false;  // until the answer arrives
};

}  // namespace corvane
