/*
 * Fills labels, bars and captions that a template may lack, checking the reference before each
 * use. The localised setters all pass through NullSafeSetTextFromLoc, which asks for the service
 * only if there is a label.
 */
#include "ui/texts/TextLabelExtensions.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "ui/texts/TextLocalizationController.h"

namespace corvane {

using engine::Ref;
using engine::Text;

void NullSafeSetText(const Ref<Text>& label, std::string_view text) {
  if (label) label->SetText(std::string(text));
}

std::string AsTyped(std::string_view text) { return engine::RichText::Verbatim(text); }

void NullSafeSetTextFromLoc(const Ref<Text>& label, std::string_view key,
                            std::initializer_list<FormatArgument> arguments) {
  if (label) label->SetText(Services::Get<LocalizationService>().GetLocalizedString(key, arguments));
}

void NullSafeSetTextFromLocOverride(const Ref<Text>& label, std::string_view key,
                                    std::initializer_list<FormatArgument> arguments) {
  NullSafeSetTextFromLoc(label, key, arguments);
  auto* controller = label ? label->Object().Get<TextLocalizationController>() : nullptr;
  if (!controller) return;
  Logger::Log("Squashing textLocalizationController on " + label->Object().Name() +
              " because we're setting it from code. \nprevious id: {" + controller->textId + "}\nnew id: {" +
              std::string(key) + "}");
  // The controller would write its own text again when it is enabled or the language changes.
  // Without it, the label keeps the text set here until code sets another. The log message reads
  // textId, so it has to come first.
  label->Object().Remove(*controller);
}

void NullSafeSetWithText(const Ref<engine::Slider>& slider, const Ref<Text>& label, int val, int maxVal,
                         std::string_view localizationKey) {
  if (!slider) return;
  // Keeps the divisor positive when maxVal is 0 or less.
  const float whole = std::max(0.1f, static_cast<float>(maxVal));
  const float part = static_cast<float>(val) / whole;
  // For example, 1 of 5000 is 0.0002 and becomes 0.001, while 0 stays 0. The label still gets the
  // true val.
  slider->SetValue(part > 0 ? std::max(part, 0.001f) : part);  // keeps small values visible
  NullSafeSetTextFromLoc(label, localizationKey, {std::int64_t{val}, whole});
}

Text* GetTextLabel(const Ref<engine::Button>& button) { return button ? button->Caption() : nullptr; }

}  // namespace corvane
