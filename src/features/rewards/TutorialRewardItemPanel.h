#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class StarWidget;

/// Something that the story says the player has got. Any picture will do: the account knows nothing of it.
class TutorialRewardItemPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// Name and title are localisation keys. Without stars or a level none are shown.
  void setItemImage(std::string_view imageName, const std::string& itemName, int numStars, int levelNum,
                    const std::string& title);

 private:
  engine::Ref<engine::Image> itemImage_;
  engine::Ref<engine::SceneObject> levelBadgeImage_;
  engine::Ref<engine::Text> itemNameText_, title_, levelText_;
  engine::Ref<StarWidget> starRankWidget_, starRankWidget2_;
};

}  // namespace corvane
