#pragma once

#include "features/heroes/HeroRescueData.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
}

namespace corvane {

class QuestRewardControl;
class StarWidget;

/// A hero who is missing or was found. The reward of found heroes can be claimed.
class HeroRescueContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(const HeroRescueData::Part& part);

 private:
  void ShowRewards();
  void OnClaimRequest();

  engine::Ref<engine::Text> headerText_, descriptionText_, characterNameText_, missingText_;
  engine::Ref<engine::Image> heroImage_;
  engine::Ref<StarWidget> stars_;
  std::vector<engine::Ref<QuestRewardControl>> rewards_;
  engine::Ref<engine::Button> claimButton_;
  std::string questKey_;
};

/// "HeroRescue": the heroes of a rescue.
class HeroRescueDialogController : public ScreenDialogController,
                                   public ItemsOf<HeroRescueContentCell, HeroRescueData::Part> {
 public:
  static void PushHeroRescueDialog(const std::string& heroRescueID);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(const std::string& heroRescueID);

 private:
  void Show(HeroRescueContentCell& cell, const HeroRescueData::Part& part) override { cell.Show(part); }
  /// Scrolls to the first hero who is still missing or has a reward to claim.
  void Refresh();

  engine::Ref<engine::Text> header_, blurb_, goButtonText_;
  engine::Ref<engine::Button> goButton_;
  engine::Ref<ScrollViewContentController> parts_;
};

}  // namespace corvane
