#pragma once

namespace corvane {

/// Registers small shared widgets for templates. Widgets that screens bind as parts need no registration.
void RegisterWidgets();

}  // namespace corvane
