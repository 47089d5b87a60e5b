#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/effects/EffectType.h"
#include "gamedata/Fields.h"

namespace corvane {

/// A text by which definitions fine-tune an effect: "stun,sleep", "exclusive=false", a stat. Equal texts are one
/// object, and what rules read out of one is worked out once. Main thread only.
class EffectText {
 public:
  EffectText() = default;  ///< empty
  explicit EffectText(std::string_view text);

  bool IsEmpty() const { return !entry_; }
  const std::string& Text() const;
  bool operator==(const EffectText&) const = default;
  bool operator==(std::string_view text) const { return Text() == text; }
  bool Contains(std::string_view part) const { return Text().find(part) != std::string::npos; }

  /// The effects that it names, with commas between them. A name that there is not is reported once and left out.
  const std::vector<EffectType>& Types() const;
  const EffectTypes& TypeSet() const;

  /// Both, with a comma between them.
  EffectText With(EffectText further) const;

 private:
  struct Entry;
  const Entry& WithTypes() const;

  Entry* entry_ = nullptr;
};

/// A definition's field of this kind:   DescribeText(f, "str1", str1);
void DescribeText(Fields& f, const FieldName& name, EffectText& text);

/// What an effect is made from.
struct EffectRequest {
  EffectType type = EffectType::None;
  std::int32_t duration = 1;
  float data1 = 0;
  float data2 = 0;
  EffectText str1 = {};
  EffectText str2 = {};
  bool caresAboutDisenchant = false;
  bool forceCrit = false;
  bool dispellable = true;
};

}  // namespace corvane
