#pragma once

#include <memory>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxRaidTask;

/// The heroes of a raid, and whether they have returned.
class RaidProgressPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

  /// Ignores null.
  void SetRaidTask(std::shared_ptr<QxRaidTask> raidTask);
  bool isInitialized() const { return raidTask_ != nullptr; }

 private:
  engine::Routine Follow();
  void ShowTexts() const;

  engine::Ref<engine::Text> raidHeader_, raidBtnText_;
  std::vector<engine::Ref<engine::Image>> raidHeroImages_;
  std::shared_ptr<QxRaidTask> raidTask_;
};

}  // namespace corvane
