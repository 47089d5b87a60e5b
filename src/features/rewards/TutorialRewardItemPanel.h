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

/// Shows a reward of the story with any picture. It is not an item of the account.
class TutorialRewardItemPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// `itemName` and `title` are text keys. Stars and level are hidden if they are 0.
  void setItemImage(std::string_view imageName, const std::string& itemName, int numStars, int levelNum,
                    const std::string& title);

 private:
  engine::Ref<engine::Image> itemImage_;
  engine::Ref<engine::SceneObject> levelBadgeImage_;
  engine::Ref<engine::Text> itemNameText_, title_, levelText_;
  engine::Ref<StarWidget> starRankWidget_, starRankWidget2_;
};

}  // namespace corvane
