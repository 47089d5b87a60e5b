#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

class Character;

/// "NoEquipmentDialog": a hero could wear more.
class NoEquipmentDialog : public BasicDialogController {
 public:
  void init(const Character& hero);
};

}  // namespace corvane
