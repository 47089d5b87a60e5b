#include "features/rewards/TimedRewards.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Text.h"
#include "features/rewards/ItemRewardDialog.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

void AskForGroups() {
  CommsManager::Instance().Request(
      QxTimedRewards_GetActiveGroupsRequest(), {.shield = TapShieldType::None},
      [](ResponseResult, const QxTimedRewards_GetActiveGroupsResponse* response) {
        EventManager::Fire(
            UpdatedTimedRewards(response && response->success ? std::optional(response->groups) : std::nullopt));
      });
}

void TellWhyNot(const std::string& reason) {
  BasicDialogPresenter::PresentDefaultBasicCloseDialog({.title = "timed_reward_error_title", .message = reason});
}

void OnCollected(ResponseResult result, const QxTimedRewards_CollectRewardResponse* response) {
  if (!response) return Dialogs::Current().PresentBasicConnectionErrorDialog("");
  if (response->success) {
    EventManager::Fire(UpdatedTimedRewards(response->groups));
    return ScreenDirector::Director().PushDialogWithKey("ItemRewardDialog",
                                                        [rewards = response->rewards](ItemRewardDialog& dialog) {
                                                          dialog.show(rewards, ItemRewardDialogStyle::AllFloaty);
                                                        });
  }
  if (response->failReasonStr == "timedrewards_reward_not_ready")
    TellWhyNot(response->failReasonStr);
  else
    TellFailure(result, response);
  AskForGroups();  // the button waits for the answer
}

}  // namespace

using Controller = MainHudTimedRewardsController;

void Controller::Bind(engine::Binding& bind) {
  bind("root", root_);
  bind("shine", shine_, engine::Need::Optional);
  bind("time", time_);
  bind("image", image_);
  bind("quanity", quanity_);
  bind("collectButton", collectButton_);
}

void Controller::OnCreated() {
  ShowRoot(false);
  collectButton_->onClick.Add([this] { OnPressed(); });
  Listen<UpdatedTimedRewards>([this](const auto& update) { OnTimedRewardsUpdated(update); });
  Listen<PlayerDidLoginMessage>([this](const auto&) {  // the answer to a tap may have been lost
    if (ActiveAndEnabled()) OnEnabled();
  });
}

void Controller::OnEnabled() {
  canBeCollected_ = false;
  AskForGroups();
}

void Controller::ShowRoot(bool isShown) {
  root_->SetActive(isShown);
  Object().GetOrAdd<engine::LayoutElement>().SetIgnored(!isShown);  // leaves no gap
}

void Controller::OnTimedRewardsUpdated(const UpdatedTimedRewards& update) {
  countdown_.Stop();
  canBeCollected_ = false;
  curGroup_.reset();
  if (update.groupDatas && !update.groupDatas->empty())
    curGroup_ = *std::ranges::min_element(*update.groupDatas, {}, &QxTimedRewards_GroupData::nextCollectTime);
  if (curGroup_ && curGroup_->rewards.empty()) {
    Logger::Error("Trying to show reward group that has no rewards", Logger::LocalAndRemote,
                  {{"groupId", curGroup_->groupID}, {"sequenceID", std::to_string(curGroup_->sequenceID)}});
    curGroup_.reset();
  }
  ShowRoot(curGroup_.has_value());
  if (!curGroup_) return;
  const QxItem_ItemDefinition& reward = curGroup_->rewards.front();
  const std::string key = ItemManager::GetKeyForItemDefinition(reward);
  SafeSetSpriteAsync(image_, ItemManager::GetItemAssetBundleName(key), ItemManager::GetItemAssetName(key));
  quanity_->SetText(Localized("rewardVis_item_quantity", {reward.quantity}));
  if (ActiveAndEnabled()) countdown_ = Run(Count());  // otherwise `OnEnabled` asks the server again
}

engine::Routine Controller::Count() {
  for (UpdateData(); !canBeCollected_; UpdateData()) co_await engine::RealSeconds(1);
}

void Controller::UpdateData() {
  const TimeSpan left = curGroup_->nextCollectTime - ClientTime::CurrentTime();
  canBeCollected_ = left.ticks <= 0;
  SafeSetActive(shine_, canBeCollected_);
  time_->SetText(canBeCollected_ ? Localized("timed_reward_ready_to_collect")
                                 : TimeTools::GetPrettyStringForSeconds(left.TotalSeconds()));
}

void Controller::OnPressed() {
  if (!curGroup_) return;
  if (!canBeCollected_)
    return ScreenDirector::Director().PushDialogWithKey(
        "TimedRewardItemInfo", [group = *curGroup_](TimedRewardItemInfoController& dialog) {
          dialog.SetItem(group.rewards.front(), group.rewardDescription);
        });
  countdown_.Stop();
  canBeCollected_ = false;
  QxTimedRewards_CollectRewardRequest request;
  request.groupID = curGroup_->groupID;
  request.sequenceID = curGroup_->sequenceID;
  CommsManager::Instance().Request(request, {}, OnCollected);
}

void Controller::StartRewardGroup(const std::string& group, OnStarted callback, bool showDescriptiveErrors) {
  QxTimedRewards_StartRewardGroupRequest request;
  request.groupID = group;
  const auto take = [callback = std::move(callback), showDescriptiveErrors](
                        ResponseResult, const QxTimedRewards_StartRewardGroupResponse* response) {
    if (!response) return Dialogs::Current().PresentBasicConnectionErrorDialog("");
    if (response->success)
      EventManager::Fire(UpdatedTimedRewards(response->groups));
    else if (showDescriptiveErrors)
      TellWhyNot(response->failReasonStr);
    if (callback) callback(response->success, response->failReasonStr);
  };
  AskAcrossReconnects(LocalPlayer(), std::move(request), {}, take);
}

void TimedRewardItemInfoController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("rewardItem", rewardItem_, engine::Need::Optional);
  bind("description", description_);
}

void TimedRewardItemInfoController::SetItem(const QxItem_ItemDefinition& item, const std::string& description) {
  if (rewardItem_) rewardItem_->SetRewardByKey(ItemManager::GetKeyForItemDefinition(item), -1, item.quantity);
  NullSafeSetTextFromLoc(description_, description);
}

}  // namespace corvane
