#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/scene/Ref.h"
#include "foundation/Culture.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

// Templates can omit parts. These functions ignore missing ones.

void NullSafeSetText(const engine::Ref<engine::Text>& label, std::string_view text);
/// Escapes tags in texts from players, such as names. Also usable for arguments of the texts below.
std::string AsTyped(std::string_view text);
/// Sets the localised text for a key.
void NullSafeSetTextFromLoc(const engine::Ref<engine::Text>& label, std::string_view key,
                            std::initializer_list<FormatArgument> arguments = {});
/// For labels whose template has its own key, which would otherwise return.
void NullSafeSetTextFromLocOverride(const engine::Ref<engine::Text>& label, std::string_view key,
                                    std::initializer_list<FormatArgument> arguments = {});
/// Sets the bar and a label with {0} of {1}. Does nothing without a bar.
void NullSafeSetWithText(const engine::Ref<engine::Slider>& slider, const engine::Ref<engine::Text>& label, int val,
                         int maxVal, std::string_view localizationKey);

/// Returns the text on the button, or null.
engine::Text* GetTextLabel(const engine::Ref<engine::Button>& button);

}  // namespace corvane
