#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/task.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class CharacterPortraitContainer_CharacterChooser;

/// Shows a hero's health in the second war.
void ShowWounds(CharacterPortraitContainer& portrait, const QxGukey& heroID);

/// A team whose airship has arrived at a territory, and how long it stays.
class DeployedAirshipPortrait final : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;
  void SetTask(const QxGuildWar2_DeployedAirshipTask& task, bool isSelected);
  void UpdateTimeSensitiveContent() override;

 private:
  std::vector<engine::Ref<CharacterPortraitContainer_CharacterChooser>> characterPortraits_;
  engine::Ref<engine::Text> timerLabel_;
  engine::Ref<engine::SceneObject> selectedFrame_;
  DateTime end_;
  double nextRefresh_ = 0;
};

/// The player's airships at one territory of the second war. The first to leave comes first.
class DeployedAirshipChooser final : public engine::Component,
                                     public ItemsOf<DeployedAirshipPortrait, QxGuildWar2_DeployedAirshipTask> {
 public:
  using DeployedTaskSelectFunc = std::function<void(const QxGukey& airshipID)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }
  void Init(DeployedTaskSelectFunc func, std::string territoryID);
  void Refresh();

 private:
  void Show(DeployedAirshipPortrait& cell, const QxGuildWar2_DeployedAirshipTask& task) override {
    cell.SetTask(task, task.airshipID == selectedID_);
  }
  void Selected(const QxGuildWar2_DeployedAirshipTask& task) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
  DeployedTaskSelectFunc onSelected_;
  std::string territoryID_;
  QxGukey selectedID_;
  bool isAscending_ = true;
};

}  // namespace corvane
