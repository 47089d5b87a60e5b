#pragma once

#include <string>
#include <vector>

#include "foundation/EventManager.h"
#include "protocol/raid.h"
#include "protocol/reward.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class InventoryItem;
class RewardItemPanel;

enum class ItemRewardDialogStyle : std::int32_t { Default, Voucher, Mission, Story, Combat, NeverFloaty, AllFloaty };

/// "ItemRewardDialog": shows rewards that the server has granted. Large rewards get tiles, and some styles let the
/// player mark them for sale. Small ones float up as texts, and the dialog closes itself.
///
///   Director().PushDialogWithKey("ItemRewardDialog", [rewards](ItemRewardDialog& dialog) {
///     dialog.show(rewards, ItemRewardDialogStyle::Default);
///   });
class ItemRewardDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

  void show(const QxReward_RewardDefinition& rewards, ItemRewardDialogStyle style,
            bool disableAutoConfirmOnZeroRewards = false);
  struct Presentation {
    bool canSell = false;
    bool floaty = false;
    float postDelay = -1;  ///< seconds to wait after the floating texts; negative: close immediately
    bool disableAutoConfirmOnZeroRewards = false;
  };
  void show(const QxReward_RewardDefinition& rewards, const Presentation& how);

  QxWorldMap_RaidItemSellInfoRecord GetSellInfo() const;
  /// Sets the conversation that starts when the dialog has closed.
  void SetConvoToPlayAfterScreen(std::string key) { postScreenQuestConvoKey_ = std::move(key); }

  bool sellOnConfirm = true;

 protected:
  void addReward(std::shared_ptr<InventoryItem> item, std::size_t index, bool useRewardPanel);

 private:
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;
  bool canSell_ = true;
  bool confirmed_ = false;
  std::string postScreenQuestConvoKey_;
};

/// Fired to start a conversation of the story.
struct QuestConvoRequested : EventManagerEvent {
  explicit QuestConvoRequested(std::string key) : key(std::move(key)) {}
  std::string key;
};

}  // namespace corvane
