#pragma once

#include <string>
#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class HeroCollectionPortraitContainer;

/// "MissionHelp": explains the special rules of a mission and recommends heroes.
class MissionHelpDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  /// Takes the name of the mission's file. Does nothing if the mission has no help.
  void Init(const std::string& nodeMissionFilename);

 private:
  engine::Ref<engine::Text> missionSpecificsDescription_, recommendedHeroesDescription_;
  std::vector<engine::Ref<HeroCollectionPortraitContainer>> recommendedHeroes_;
};

}  // namespace corvane
