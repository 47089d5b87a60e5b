#pragma once

#include <functional>
#include <vector>

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// A button with the number of a floor.
class CoopDifficultyButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetAvailable(bool available);
  void SetSelected(bool selected);
  engine::Button& button() const;

  std::int32_t floorIndex = 0;

 private:
  engine::Ref<engine::SceneObject> onImg_, offImg_, selectedImg_, lockImg_;
  engine::Ref<engine::Text> floorNumberTMP_;
};

/// "CoopDifficultySelectDialog": the choice of an unlocked floor.
class CoopDifficultySelectDialog final : public BasicDialogController {
 public:
  enum class Type : std::int32_t { ViewCombatStats, ViewReplay, CreateRoom };

  void Bind(engine::Binding& bind) override;
  /// Selects the last open floor. Indices start at 0.
  void Init(Type type, std::int32_t floors, std::int32_t lastOpen, std::function<void(std::int32_t floor)> onSelected,
            std::int32_t firstOpen = 0);
  void DialogDidConfirm() override;

 private:
  void SetSelectedDifficulty(std::int32_t floor);

  std::vector<engine::Ref<CoopDifficultyButton>> floorButtons_;
  std::function<void(std::int32_t)> onSelected_;
  std::int32_t selectedIndex_ = 0;
};

}  // namespace corvane
