#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

class Character;

/// "RankHelp": what each rank of a hero takes.
class RankHelpDialog : public BasicDialogController {
 public:
  void SetHero(const Character& hero);
};

}  // namespace corvane
