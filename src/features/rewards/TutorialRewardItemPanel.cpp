#include "features/rewards/TutorialRewardItemPanel.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "foundation/NumberText.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TutorialRewardItemPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("itemImage", itemImage_);
  bind("itemNameText", itemNameText_);
  bind("titleTMP", title_);
  bind("levelBadgeImage", levelBadgeImage_);
  bind("levelText", levelText_);
  bind("starRankWidget", starRankWidget_, Optional);
  bind("starRankWidget2", starRankWidget2_, Optional);
}

void TutorialRewardItemPanel::setItemImage(std::string_view imageName, const std::string& itemName, int numStars,
                                           int levelNum, const std::string& title) {
  SafeSetSpriteAsync(itemImage_, "atlas-items", Trim(imageName),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  NullSafeSetTextFromLoc(itemNameText_, itemName);
  levelBadgeImage_->SetActive(levelNum > 0);
  if (levelNum > 0) NullSafeSetText(levelText_, std::to_string(levelNum));
  for (const auto& stars : {starRankWidget_, starRankWidget2_}) {
    SafeSetActive(stars, numStars > 0);
    if (stars && numStars > 0) stars->SetStars(numStars, 1, StarRankWidgetColor::Normal);
  }
  if (!title.empty()) NullSafeSetTextFromLoc(title_, title);
}

}  // namespace corvane
