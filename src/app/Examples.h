#pragma once

namespace corvane {

class ScreenController;

/// Fills a screen or dialog that shows nothing until somebody gives it something, so that testers see it as players do.
/// What each class gets stands in one table.
void ShowExample(ScreenController& screen);

}  // namespace corvane
