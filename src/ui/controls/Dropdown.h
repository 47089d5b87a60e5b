#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/Driver.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace corvane {

/// An entry of the list.
struct DropdownOption : engine::Component {
  void Bind(engine::Binding& bind) override;
  engine::Ref<engine::Text> caption;
  engine::Ref<engine::SceneObject> chosenMark;
};

/// The open list of a dropdown. It covers the rest of the screen and blocks taps on it.
class DropdownList : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Places the list below its button, or above if there is more room. Scrolls to the chosen entry.
  void PlaceAt(const engine::SceneObject& opener, int chosen);

  engine::Prototype<DropdownOption> option;
  engine::Ref<engine::SceneObject> options;

 private:
  engine::Ref<engine::ScrollView> window_;
};

/// Shows the chosen text. A tap opens a list with all options. A tap outside of it or the back key closes it:
///
///   sortStyle->SetOptions({Localized("sort_by_name"), Localized("sort_by_stars")});
///   sortStyle->onChosen.Add([this](int index) { Sort(index); });
class Dropdown : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override { Close(); }

  void SetOptions(std::vector<std::string> options, int chosen = 0);
  /// Called when the player has chosen another option.
  engine::Callbacks<int> onChosen;
  int Chosen() const { return chosen_; }
  /// Does not call `onChosen`. An invalid index shows an empty text.
  void SetChosen(int index);

  bool IsOpen() const { return bool(list_); }
  void Open();
  void Close();

 private:
  void Choose(int index);

  std::vector<std::string> options_;
  int chosen_ = 0;
  engine::Ref<engine::Text> caption_;
  engine::Prototype<DropdownList> listTemplate_;
  engine::Ref<DropdownList> list_;
  engine::StepHold backKey_;
};

}  // namespace corvane
