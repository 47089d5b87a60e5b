#pragma once

#include <vector>

#include "engine/Binding.h"

namespace corvane {

class RadioGroup;

/// A member of a group in which at most one is selected. Members below the group's object join automatically.
class RadioGroupMember : public engine::Component {
 public:
  void OnCreated() override;

  /// Shows the new state.
  virtual void setSelected(bool /*selected*/) {}
  /// Must be called after a tap. Selects this member, or clears the selection if it was selected.
  void clicked();

  engine::Ref<RadioGroup> parentRadioGroup;
};

class RadioGroup : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  engine::Callbacks<> OnSelectionChanged;
  RadioGroupMember* SelectedMember() const { return selectedMember_.Get(); }
  /// Null or the selected member clears the selection.
  void selectMember(RadioGroupMember* member);
  void addMember(RadioGroupMember& member);

 private:
  std::vector<engine::Ref<RadioGroupMember>> members_;
  engine::Ref<RadioGroupMember> selectedMember_;
};

}  // namespace corvane
