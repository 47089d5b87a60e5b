#pragma once

#include "features/worldmap/temples/RegionGroupController.h"
#include "features/worldmap/temples/events.h"

namespace corvane {

/// The place of a group of temples or dungeons. It opens as soon as one of them is unlocked.
class TempleRegionsController final : public RegionGroupController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnClick() override;

 private:
  void CheckUnlockState(bool isInit) override;
  LockedTexts GetUnlockMessageAndTitle() const override;
  std::vector<std::string> RegionKeys() const override { return regionKeys_; }
  void OpenNode(const std::string& regionKey, const std::string& nodeKey) override {
    OpenTemples(type_, regionKey, nodeKey);
  }
  void OpenRaids() override;
  void Signal() const;
  void ShowUnlocked(const std::vector<std::string>& templeKeys);

  TempleType type_ = TempleType::None;
  std::vector<std::string> regionKeys_;
};

}  // namespace corvane
