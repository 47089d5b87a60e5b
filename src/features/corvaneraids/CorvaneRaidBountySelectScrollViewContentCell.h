#pragma once

#include <functional>
#include <vector>

#include "protocol/corvaneraids.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Text;
}

namespace corvane {

class CharacterPortraitContainer_Clickable;
class CorvaneRaidBounty_RarityPicker;
class CorvaneRaidBounty_UI;

/// A row in the list of bounties: an unused one, one whose heroes are resting, or an empty slot.
class CorvaneRaidBountySelectScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(const QxItem_RaidBountyItem& bounty, bool isBossCurrent,
            std::function<void(const QxItem_RaidBountyItem&)> onBountySelect);
  void Init(const QxCorvaneRaid_RaidTask& task, bool isBossCurrent);
  void SetEmpty();

 private:
  void SetDefaultState();
  void ShowReturn();
  void ShowDone(bool done);
  void OnSpeedUpClick();

  engine::Ref<CorvaneRaidBounty_RarityPicker> rarityPicker_;
  engine::Ref<CorvaneRaidBounty_UI> bountyUI_;
  engine::Ref<engine::SceneObject> emptySlot_, filledSlot_, playerTeam_;
  engine::Ref<engine::Button> goButton_, speedUpButton_, claimButton_;
  engine::Ref<engine::Text> returnMaxText_, returnText_;
  std::vector<engine::Ref<CharacterPortraitContainer_Clickable>> playerContainers_;

  QxItem_RaidBountyItem bounty_;
  QxCorvaneRaid_RaidTask task_;
  std::function<void(const QxItem_RaidBountyItem&)> onBountySelect_;
};

/// Describes an offer of warrants, with the time until the next free one.
class CorvaneRaidBountySummonScrollViewContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

 private:
  engine::Routine CountDown();

  QxCorvaneRaid_BountyCoreQuality quality_{};
  engine::Ref<engine::Text> title_, desc_;
};

}  // namespace corvane
