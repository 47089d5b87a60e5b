#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

class Character;

/// "NoEquipmentDialog": suggests equipment for a hero.
class NoEquipmentDialog : public BasicDialogController {
 public:
  void init(const Character& hero);
};

}  // namespace corvane
