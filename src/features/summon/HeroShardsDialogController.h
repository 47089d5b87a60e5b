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
  engine::Ref<engine::Button> helpButton_;  // for shards that bring one of several heroes, who change
};

/// "HeroShardsDialog": the shards of heroes that the player has, those first that suffice for a summon.
class HeroShardsDialogController : public ShardsDialogController, public ItemsOf<HeroShardsContentCell, Shards> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  /// A tab has a category of its own, and a mark that counts the summons which wait there.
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
