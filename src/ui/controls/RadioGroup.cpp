/*
 * Keeps at most one member of a group selected. On creation a member without a group joins one
 * found among its parents, and its clicks then go through that group, which updates the members
 * before it calls the listeners.
 */
#include "ui/controls/RadioGroup.h"

#include "foundation/Logger.h"

namespace corvane {

void RadioGroupMember::OnCreated() {
  if (RadioGroup* group = parentRadioGroup ? nullptr : Object().GetInParents<RadioGroup>()) group->addMember(*this);
}

void RadioGroupMember::clicked() {
  if (parentRadioGroup) parentRadioGroup->selectMember(this);
}

void RadioGroup::Bind(engine::Binding& bind) { bind("OnSelectionChanged", OnSelectionChanged); }

void RadioGroup::addMember(RadioGroupMember& member) {
  if (std::find(members_.begin(), members_.end(), &member) != members_.end())
    return Logger::Warning("Tried to add IRadioGroupMember " + member.Object().Name() +
                           " but it was already in the member list");
  members_.emplace_back(&member);
  member.parentRadioGroup = this;
}

void RadioGroup::selectMember(RadioGroupMember* member) {
  // Passing null while nothing is selected changes nothing, but the listeners are still called.
  selectedMember_ = selectedMember_ == member ? nullptr : member;
  for (const auto& each : members_)
    if (each) each->setSelected(each == selectedMember_);
  OnSelectionChanged();
}

}  // namespace corvane
