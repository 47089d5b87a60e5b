#pragma once

#include <functional>
#include <memory>
#include <string>

#include "features/corvaneraids/CorvaneRaidBountySelectScrollViewContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class Character;
class CharacterPortraitContainer;
class CorvaneRaidBoard;
class SummonScreen_ItemsPanel;
class TabButtonGroup;

/// "CorvaneRaidBounties": the player's bounties for the guild's boss, offers for new ones, and the state of the raid.
class CorvaneRaidBountySelect final : public ScreenController,
                                      public CellsOf<CorvaneRaidBountySelectScrollViewContentCell> {
 public:
  using OnBountySelect = std::function<void(const QxItem_RaidBountyItem& bounty)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ScreenDidAppear() override;
  void Init(const QxCorvaneRaid_RaidBoss& boss, std::shared_ptr<Character> bossHero, OnBountySelect callbackBounty);

 private:
  // --- raid ---
  void Refresh();
  void OnStateUpdated();
  void ShowHunt(const QxCorvaneRaid_RaidBoss& boss);
  void ShowHealth(const QxCorvaneRaid_RaidBoss& boss);
  void ShowTimeElapsed(std::int32_t startedAt);
  engine::Routine CountUp(DateTime start);
  void ShowDeadBoss();

  // --- new bounties ---
  void ShowPrice();
  void OnBountyCoreSummonClick();
  void Summon(const std::string& offerID);
  void ShowSummoned(const QxGukey& uid);

  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(CorvaneRaidBountySelectScrollViewContentCell& cell, int index) override;

  engine::Ref<engine::Text> vipText_, bossHealthText_, timeElapsedText_, bountiesCount_;
  engine::Ref<CharacterPortraitContainer> characterPortraitContainer_;
  engine::Ref<SummonScreen_ItemsPanel> itemsPanel_;
  engine::Ref<engine::Button> summonButton_, contextualShop_;
  engine::Ref<TabButtonGroup> primaryTabGroup_;
  engine::Ref<ScrollViewContentController> bountyScrollView_;
  engine::Ref<CorvaneRaidBoard> corvaneBoard_, globalBoard_;

  QxCorvaneRaid_RaidBoss boss_;
  std::shared_ptr<Character> bossHero_;
  bool bossIsCurrent_ = true;
  OnBountySelect callbackBounty_;
  engine::RoutineHandle countingUp_;
};

}  // namespace corvane
