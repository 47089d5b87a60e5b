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

/// One entry of the list.
struct DropdownOption : engine::Component {
  void Bind(engine::Binding& bind) override;
  engine::Ref<engine::Text> caption;
  engine::Ref<engine::SceneObject> chosenMark;
};

/// The list of an open drop-down: over everything else of its screen, which it keeps from taps.
class DropdownList : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Below what opened it or, with less room there, above. A long list is scrolled to that entry.
  void PlaceAt(const engine::SceneObject& opener, int chosen);

  engine::Prototype<DropdownOption> option;
  engine::Ref<engine::SceneObject> options;

 private:
  engine::Ref<engine::ScrollView> window_;
};

/// Shows the chosen one of several texts. A tap lists them all; another one there chooses it, and one elsewhere or the
/// back key closes the list:
///
///   sortStyle->SetOptions({Localized("sort_by_name"), Localized("sort_by_stars")});
///   sortStyle->onChosen.Add([this](int index) { Sort(index); });
class Dropdown : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override { Close(); }

  void SetOptions(std::vector<std::string> options, int chosen = 0);
  /// The player chose another one.
  engine::Callbacks<int> onChosen;
  int Chosen() const { return chosen_; }
  /// Without telling anybody. An option that isn't there leaves the text empty.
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
