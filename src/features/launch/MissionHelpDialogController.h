#pragma once

#include <string>
#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class CharacterPortraitContainer;

/// "MissionHelp": what is special about a mission, and who does well there.
class MissionHelpDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  /// By the name of the mission's file. One without help changes nothing.
  void Init(const std::string& nodeMissionFilename);

 private:
  engine::Ref<engine::Text> missionSpecificsDescription_, recommendedHeroesDescription_;
  std::vector<engine::Ref<CharacterPortraitContainer>> recommendedHeroes_;
};

}  // namespace corvane
