#include "battle/units/CharacterAIHints.h"

#include <unordered_map>

namespace corvane {

CharacterAIHints& CharacterAIHints::Of(const QxGukey& hero) {
  static std::unordered_map<QxGukey, CharacterAIHints> hints;
  return hints[hero];
}

}  // namespace corvane
