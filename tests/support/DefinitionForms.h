#pragma once

#include <gtest/gtest.h>

#include <set>

#include "gamedata/StoredForms.h"

namespace corvane {

enum class Form { Xml, Json };

/// Gives every field a distinct value that differs from its initial one, and every list an item. Every kind of rule
/// that the form can hold is used somewhere.
class Filler final : public Fields {
 public:
  explicit Filler(Form form) : form_(form) {}

 private:
  void Value(const FieldName&, bool& value) override { value = !value; }
  void Value(const FieldName&, std::int32_t& value) override { value = ++last_; }
  void Value(const FieldName&, float& value) override { value = static_cast<float>(++last_) + 0.1f; }
  void Value(const FieldName&, std::string& value) override { value = "text " + std::to_string(++last_); }
  void Value(const FieldName&, std::int32_t& value, Members members) override {
    const std::int32_t initial = value;
    do value = members[static_cast<std::size_t>(++last_) % members.size()].first;
    while (value == initial && members.size() > 1);
  }
  void Value(const FieldName&, std::vector<std::int32_t>& values, Members members) override {
    for (std::int32_t& value : values = {0, 0}) Value("", value, members);
  }

  bool Open(const FieldName&, Shape, bool) override {
    if (items_.size() > 6) return false;  // stops rules that contain rules
    items_.push_back(0);
    return true;
  }
  bool OpenItem(const char*, bool) override { return items_.back()++ == 0 && Enter(); }
  bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) override {
    while (items_.back() < kinds.Rows().size()) {
      const bool isFirst = items_.back() == 0;
      const RuleKinds::Row& kind = kinds.Rows()[items_.back()++];
      if (form_ == Form::Xml ? kind.element.empty() : kind.id < 0) continue;
      if (!used_.insert(&kind).second && !isFirst) continue;
      rule = kind.make();
      return Enter();
    }
    return false;
  }
  void Close() override { items_.pop_back(); }
  bool Enter() {
    items_.push_back(0);
    return true;
  }

  Form form_;
  std::int32_t last_ = 0;
  std::vector<std::size_t> items_;  // position in each open list
  std::set<const RuleKinds::Row*> used_;
};

/// Fills every field and expects the definition to survive being written and read again.
template <Described T>
void ExpectKept(Form form) {
  T filled;
  Filler filler(form);
  filled.Describe(filler);
  const auto write = [&](const T& record) { return form == Form::Xml ? ToXml(record) : ToJson(record); };
  const std::string text = write(filled);
  EXPECT_EQ(write(form == Form::Xml ? FromXml<T>(text, "filled") : FromJson<T>(text, "filled")), text);
}

}  // namespace corvane
