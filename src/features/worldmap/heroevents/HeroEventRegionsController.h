#pragma once

#include "features/worldmap/heroevents/events.h"
#include "features/worldmap/temples/RegionGroupController.h"

namespace engine {
class CanvasGroup;
}

namespace corvane {

class HeroViewer;

/// The place of the hero events or hero vaults.
class HeroEventRegionsController final : public RegionGroupController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override {
    RegionGroupController::OnEnabled();
    RefreshHero();
  }
  void OnDisabled() override;
  void OnClick() override;

 private:
  LockedTexts GetUnlockMessageAndTitle() const override;
  std::vector<std::string> RegionKeys() const override;
  void OpenNode(const std::string& regionKey, const std::string& nodeKey) override {
    OpenHeroEvents(isVault_, regionKey, nodeKey);
  }
  void OpenRaids() override { OpenHeroEventRaids(isVault_); }
  void UpdateView() override;

  /// Returns the hero that can be won, or an empty text.
  std::string AwardedHero() const;
  /// Shows the hero at this place with occasional animations.
  engine::Routine ShowHero(std::string heroKey);
  void RefreshHero();

  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<engine::CanvasGroup> heroViewerImage_;
  engine::RoutineHandle show_;
  std::string shownHero_;
  float fadeSpeed_ = 0;  // per second
  float displayTimeInSecs_ = 0;
  bool isVault_ = false;
};

}  // namespace corvane
