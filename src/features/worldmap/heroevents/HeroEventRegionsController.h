#pragma once

#include "features/worldmap/heroevents/events.h"
#include "features/worldmap/temples/RegionGroupController.h"

namespace corvane {

class HeroViewer;

/// The place of the hero events, or of the hero vaults.
class HeroEventRegionsController final : public RegionGroupController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnClick() override;

 private:
  LockedTexts GetUnlockMessageAndTitle() const override;
  std::vector<std::string> RegionKeys() const override;
  void OpenNode(const std::string& regionKey, const std::string& nodeKey) override {
    OpenHeroEvents(isVault_, regionKey, nodeKey);
  }
  void OpenRaids() override { OpenHeroEventRaids(isVault_); }
  void UpdateView() override;

  /// The hero to be won stands here, and is glad from time to time.
  engine::Routine ShowHero();

  engine::Ref<HeroViewer> heroViewer_;
  float displayTimeInSecs_ = 0;
  bool isVault_ = false;
};

}  // namespace corvane
