#pragma once

#include <vector>

#include "engine/Binding.h"

namespace corvane {

class RadioGroup;

/// One of those of which at most one is selected. Members beneath their group's object join it by themselves.
class RadioGroupMember : public engine::Component {
 public:
  void OnCreated() override;

  /// Shows it.
  virtual void setSelected(bool /*selected*/) {}
  /// For what kinds bind to their taps: selects this one, or none when it is selected.
  void clicked();

  engine::Ref<RadioGroup> parentRadioGroup;
};

class RadioGroup : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  engine::Callbacks<> OnSelectionChanged;
  RadioGroupMember* SelectedMember() const { return selectedMember_.Get(); }
  /// Selecting the selected one, or null, clears the selection.
  void selectMember(RadioGroupMember* member);
  void addMember(RadioGroupMember& member);

 private:
  std::vector<engine::Ref<RadioGroupMember>> members_;
  engine::Ref<RadioGroupMember> selectedMember_;
};

}  // namespace corvane
