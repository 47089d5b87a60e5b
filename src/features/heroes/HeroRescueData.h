#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/Keyed.h"

namespace corvane {

class GameData;
class Row;

/// Heroes who went missing: each quest of the rescue brings one back.
struct HeroRescueData {
  struct Part {
    std::string name;   ///< the hero's key
    std::string quest;  ///< that brings the hero back
    std::string header, description;
    std::string goText;  ///< for the way to this hero
    std::string heroSpriteOff() const { return name + "_off"; }
  };

  explicit HeroRescueData(const Row& row);

  std::string id;
  std::string header, blurb;  ///< keys of texts, as the label and those of the parts
  std::string icon, label;    ///< on the main screen
  std::vector<Part> parts;

  bool isCompleted() const;
  bool isStarted() const;
};

/// `FromGameData<HeroRescueDataManager>()->data("lost_crew")`
class HeroRescueDataManager {
 public:
  explicit HeroRescueDataManager(const GameData& data);
  /// Throws KeyError when there is no such rescue.
  const HeroRescueData& data(std::string_view id) const { return rescues_[id]; }
  const Keyed<HeroRescueData>& All() const { return rescues_; }

  /// Those that still miss somebody.
  std::vector<const HeroRescueData*> ActiveHeroRescues() const;
  /// Such quests need no icon of their own.
  bool ActiveHeroRescuesHasQuestKey(std::string_view questKey) const;

 private:
  Keyed<HeroRescueData> rescues_{"The table of rescues"};
};

}  // namespace corvane
