/*
 * Shares one entry among equal definition texts and reads effect types from it on first demand.
 * The constructor finds or creates the entry, and queries and joins go through the handle's
 * pointer to it. Entries are never erased and map nodes don't move, so copied handles stay valid.
 */
#include "battle/effects/EffectText.h"

#include <map>

#include "foundation/EnumTable.h"
#include "foundation/Logger.h"

namespace corvane {

struct EffectText::Entry {
  std::string text;
  std::vector<EffectType> types;
  EffectTypes typeSet;
  bool typesAreRead = false;
  std::map<const Entry*, EffectText> with;  // results of joining it with other texts
};

EffectText::EffectText(std::string_view text) {
  if (text.empty()) return;
  static std::map<std::string, Entry, std::less<>> entries;
  auto found = entries.find(text);
  if (found == entries.end()) {
    found = entries.emplace(text, Entry()).first;
    found->second.text = text;
  }
  entry_ = &found->second;
}

const std::string& EffectText::Text() const {
  static const std::string none;
  return entry_ ? entry_->text : none;
}

const EffectText::Entry& EffectText::WithTypes() const {
  static const Entry none;
  if (!entry_) return none;
  // The flag, not an empty list, marks a finished read, so a text without valid names isn't parsed
  // and reported again.
  if (!entry_->typesAreRead) {
    entry_->typesAreRead = true;
    for (const std::string_view name : Split(entry_->text, ',')) {
      if (const auto type = FindEnum(name, effectTypeNames)) {
        entry_->types.push_back(*type);
        entry_->typeSet.Add(*type);
      } else {
        Logger::Error("'" + entry_->text + "' refers to the unknown effect '" + std::string(name) + "'");
      }
    }
  }
  return *entry_;
}

const std::vector<EffectType>& EffectText::Types() const { return WithTypes().types; }
const EffectTypes& EffectText::TypeSet() const { return WithTypes().typeSet; }

EffectText EffectText::With(EffectText further) const {
  // Caches joins whose left side is empty, since a null handle has no entry of its own.
  static Entry none;
  EffectText& both = (entry_ ? *entry_ : none).with[further.entry_];
  // Even two empty sides give ",", so a stored join is never empty and this test means "not joined
  // yet".
  if (both.IsEmpty()) both = EffectText(Text() + ',' + further.Text());
  return both;
}

void DescribeText(Fields& f, const FieldName& name, EffectText& text) {
  std::string plain = text.Text();
  f(name, plain);
  text = EffectText(plain);
}

}  // namespace corvane
