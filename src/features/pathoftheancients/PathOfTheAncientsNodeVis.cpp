#include "features/pathoftheancients/PathOfTheAncientsNodeVis.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemVis.h"
#include "gamedata/RewardTexts.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void PathOfTheAncientsNodeVis::Bind(engine::Binding& bind) {
  using engine::Need;
  bind("button", button_);
  bind("checkmark", checkmark_, Need::Optional);
  bind("lockImage", lockImage_, Need::Optional);
  bind("titleText", titleText_, Need::Optional);
  bind("rewardVis", rewardVis_, Need::Optional);
  bind("nodeImage", nodeImage_, Need::Optional);
}

void PathOfTheAncientsNodeVis::OnCreated() {
  button_->onClick.Add([this] {
    if (const auto clicked = onClicked_) clicked();  // a copy, since the call may change this node
  });
}

void PathOfTheAncientsNodeVis::Show(const PathNode& node, PathNodeState state, std::function<void()> onClicked) {
  onClicked_ = std::move(onClicked);
  SafeSetActive(button_, onClicked_ != nullptr);
  SafeSetActive(checkmark_, state == PathNodeState::Passed);
  SafeSetActive(lockImage_, state == PathNodeState::Locked);
  if (nodeImage_) nodeImage_->SetColor(state == PathNodeState::Locked ? engine::Color{128, 128, 128} : engine::Color());
  NullSafeSetTextFromLoc(titleText_, node.NodeTitleStringID);
  const std::int32_t rank = LocalPlayer().Get<PathOfTheAncientsData>().GetCurrentRank();
  const auto rewards = getRewardItemPairsFromString(node.RewardsForRank[PathNode::ColumnForRank(rank)]);
  SafeSetActive(rewardVis_, !rewards.empty());
  if (rewardVis_ && !rewards.empty())
    rewardVis_->SetRewardByKey(rewards.front().rewardItemKey, -1, rewards.front().quantity);
}

}  // namespace corvane
