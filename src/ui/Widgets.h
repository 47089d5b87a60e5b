#pragma once

namespace corvane {

/// Makes the small shared widgets known to templates. Those that screens bind as their parts need it not.
void RegisterWidgets();

}  // namespace corvane
