#pragma once

#include <array>
#include <map>

#include "features/summon/Shards.h"

namespace corvane {

class TabButtonGroup;

class HeroShardsContentCell : public ShardsContentCell {
 public:
  HeroShardsContentCell() : ShardsContentCell("heroImage") {}
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(const Shards& shards, IShardsDialog::OnSelected callback);

 private:
  static void ShowHeroVaultSchedule();
  engine::Ref<engine::Button> helpButton_;  // for shards that give one of several heroes
};

/// "HeroShardsDialog": the player's hero shards. Shards that suffice for a summon come first.
class HeroShardsDialogController : public ShardsDialogController, public ItemsOf<HeroShardsContentCell, Shards> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  /// Each tab has its own category and shows the number of possible summons.
  struct TabInfo {
    const char* name;
    engine::Ref<engine::SceneObject> badgeRoot = {};
    engine::Ref<engine::Text> badgeText = {};
  };

  void ShowShards() override;
  void ShowTab(const TabInfo& tab);
  void OnTabSelected(const std::string& category);
  void Show(HeroShardsContentCell& cell, const Shards& shards) override;

  std::array<TabInfo, 3> tabs_{{{"all"}, {"ready"}, {"shards"}}};
  std::map<std::string, std::vector<Shards>> shardsByCategory_;
  std::string currentTab_;

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane
