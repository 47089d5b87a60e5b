#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Binding.h"
#include "ui/controls/VisibilityControl.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Building;
class ScreenController;

/// A building of the outpost, drawn for its level. It shows whether it can be built, and a tap opens its screen. A
/// building without a screen is only decoration.
class BuildingController : public engine::Component {
 public:
  using OnBuildingOpened = std::function<void(ScreenController& screen)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { RefreshDisplay(); }

  void RefreshDisplay();
  /// Opens the building like a tap. The callback receives its screen. It is not called for dialogs, the barracks and
  /// the store.
  void DoClick(OnBuildingOpened callback = nullptr);

  /// Returns true if the building is not built yet. The player is then told the requirements, or can build it.
  static bool HasToBeBuilt(const std::string& buildingKey);

  const std::string& BuildingKey() const { return buildingKey_; }
  std::int32_t GetBuildingLevel() const { return level_; }

 private:
  void ShowLevel(const Building& building);

  std::string buildingKey_;
  engine::Ref<engine::Text> nameText_;
  engine::Ref<engine::Image> levelImage_;
  engine::Ref<engine::SceneObject> lockIcon_, buildTooltip_, levelObject_;
  engine::Ref<engine::Button> button_;
  std::int32_t level_ = 0;
};

/// Shows a badge only while its building has a level in this range.
class BuildingVisibilityControl final : public VisibilityControl {
 public:
  void Bind(engine::Binding& bind) override;
  bool IsVisible() const override;

 private:
  engine::Ref<BuildingController> building_;
  std::int32_t minVisibleLevel_ = 0;
  std::int32_t maxVisibleLevel_ = -1;  // negative: no limit
};

}  // namespace corvane
