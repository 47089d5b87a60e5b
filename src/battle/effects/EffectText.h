#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/effects/EffectType.h"
#include "gamedata/Fields.h"

namespace corvane {

/// A text in definitions with details of an effect: "stun,sleep", "exclusive=false" or a stat. Equal texts share one
/// object, which caches what rules read from it. Main thread only.
class EffectText {
 public:
  EffectText() = default;  ///< creates an empty text
  explicit EffectText(std::string_view text);

  bool IsEmpty() const { return !entry_; }
  const std::string& Text() const;
  bool operator==(const EffectText&) const = default;
  bool operator==(std::string_view text) const { return Text() == text; }
  bool Contains(std::string_view part) const { return Text().find(part) != std::string::npos; }

  /// Returns the listed effects. Reports each unknown name once and skips it.
  const std::vector<EffectType>& Types() const;
  const EffectTypes& TypeSet() const;

  /// Joins both texts with a comma.
  EffectText With(EffectText further) const;

 private:
  struct Entry;
  const Entry& WithTypes() const;

  Entry* entry_ = nullptr;
};

/// Describes a field of this type:   DescribeText(f, "str1", str1);
void DescribeText(Fields& f, const FieldName& name, EffectText& text);

/// The data needed to create an effect.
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
