#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class TabButtonGroup;

/// A tab of a group. Its content is visible while it is selected.
class TabButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override;

  engine::Ref<engine::Text> tabText;
  std::string tabData;  ///< identifies the tab in code; defaults to the object's name
  engine::Ref<engine::SceneObject> tabContentObject;
  engine::Callbacks<> onSelected;
  engine::Callbacks<> onUnselected;

  bool Interactable() const;
  /// Shows the tab as not selected. The group selects one afterwards.
  void SetInteractable(bool interactable);
  void ConfigureVisibleButtonImage(bool selected);

 private:
  friend class TabButtonGroup;
  void OnSelected();
  void OnUnSelected();
  void ShowContent(bool shown);
  void OnTapped();
  engine::Routine Highlight();
  bool IsSelected() const;
  engine::Button& Button() const;

  engine::Ref<TabButtonGroup> parentGroup_;
  engine::Ref<engine::SceneObject> selectedImage_;
  engine::Ref<engine::SceneObject> unselectedImage_;
  engine::Ref<engine::SceneObject> highlightedImage_;
  engine::Ref<engine::SceneObject> disabledImage_;
  std::vector<engine::Ref<engine::SceneObject>> additionalContentObjects_;
  bool enableReselection_ = false;
  bool highlighted_ = false;
};

class TabButton_HeroCrafting : public TabButton {
 public:
  enum class TabData : std::int32_t { Limited, Mortal, Shadow, Ethereal };
  TabData TabDataEnum() const;  ///< the enum value named by the tab's data, otherwise the first one
};

class TabButton_MortalShadowEthereal : public TabButton {
 public:
  enum class TabData : std::int32_t { Mortal, ShadowEthereal };
  TabData TabDataEnum() const;
};

}  // namespace corvane
