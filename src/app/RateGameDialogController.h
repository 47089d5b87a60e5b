#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// Asks the player to rate the game and opens its store page.
class RateGameDialogController final : public BasicDialogController {
 public:
  void BeginScreen() override;
  void DialogDidConfirm() override;
};

}  // namespace corvane
