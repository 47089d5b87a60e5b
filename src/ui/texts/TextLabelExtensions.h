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

// Templates may leave parts out, so screens set their texts with these, which skip a part that is absent.

void NullSafeSetText(const engine::Ref<engine::Text>& label, std::string_view text);
/// What players typed, such as their names: marks in it show as they stand. Also as an argument of the texts below.
std::string AsTyped(std::string_view text);
/// The text of that key in the player's language.
void NullSafeSetTextFromLoc(const engine::Ref<engine::Text>& label, std::string_view key,
                            std::initializer_list<FormatArgument> arguments = {});
/// For a label whose template has a key of its own, which would come back otherwise.
void NullSafeSetTextFromLocOverride(const engine::Ref<engine::Text>& label, std::string_view key,
                                    std::initializer_list<FormatArgument> arguments = {});
/// Fills the bar, and the label beside it with {0} of {1}. Nothing happens without a bar.
void NullSafeSetWithText(const engine::Ref<engine::Slider>& slider, const engine::Ref<engine::Text>& label, int val,
                         int maxVal, std::string_view localizationKey);

/// The text on the button; null when there is none.
engine::Text* GetTextLabel(const engine::Ref<engine::Button>& button);

}  // namespace corvane
