/*
 * Cuts a progress to whole percents before the culture formats it.
 */
#include "ui/texts/PercentText.h"

#include <algorithm>

#include "foundation/Culture.h"

namespace corvane {

std::string PercentText(float done) {
  // The cast rounds down, so 0.999 gives 99.
  const int percent = static_cast<int>(std::clamp(done, 0.0f, 1.0f) * 100);
  return Culture::Current().Format("{0:P0}", {percent / 100.0});
}

}  // namespace corvane
