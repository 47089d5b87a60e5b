#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

class Character;

/// "RankHelp": explains the requirements of each rank of a hero.
class RankHelpDialog : public BasicDialogController {
 public:
  void SetHero(const Character& hero);
};

}  // namespace corvane
