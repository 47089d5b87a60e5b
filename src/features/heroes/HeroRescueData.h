#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/Keyed.h"

namespace corvane {

class GameData;
class Row;

/// A rescue of missing heroes. Each of its quests brings one back.
struct HeroRescueData {
  struct Part {
    std::string name;   ///< key of the hero
    std::string quest;  ///< quest that brings the hero back
    std::string header, description;
    std::string goText;  ///< label of the button that leads to this hero
    std::string heroSpriteOff() const { return name + "_off"; }
  };

  explicit HeroRescueData(const Row& row);

  std::string id;
  std::string header, blurb;  ///< text keys, like the label and the texts of the parts
  std::string icon, label;    ///< shown on the main screen
  std::vector<Part> parts;

  bool isCompleted() const;
  bool isStarted() const;
};

/// `FromGameData<HeroRescueDataManager>()->data("lost_crew")`
class HeroRescueDataManager {
 public:
  explicit HeroRescueDataManager(const GameData& data);
  /// Throws KeyError if the rescue does not exist.
  const HeroRescueData& data(std::string_view id) const { return rescues_[id]; }
  const Keyed<HeroRescueData>& All() const { return rescues_; }

  /// Returns the rescues with heroes who are still missing.
  std::vector<const HeroRescueData*> ActiveHeroRescues() const;
  /// True if the quest belongs to an active rescue and needs no icon of its own.
  bool ActiveHeroRescuesHasQuestKey(std::string_view questKey) const;

 private:
  Keyed<HeroRescueData> rescues_{"The table of rescues"};
};

}  // namespace corvane
