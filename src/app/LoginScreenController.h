#pragma once

#include "ui/LoadScreenController.h"

namespace corvane {

/// The first screen of the game, and the one that every logout leads to: logs the player in and shows how far that is.
class LoginScreenController : public LoadScreenController {
 public:
  void BeginScreen() override;

 private:
  engine::Routine LogIn(LoadingJob& job);
};

}  // namespace corvane
