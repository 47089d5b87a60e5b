/*
 * Draws the stars of a hero or item in three ways: one image per star, one prepared image per row
 * of stars, or one sprite loaded by name. Each SetStars first hides what was shown before, then
 * hands ranks above 1 to setRank, and only otherwise draws stars in the wanted colour. Badges and
 * named sprites share one rank image, whose first measured height is the base for every later
 * resize.
 */
#include "ui/heroes/StarWidget.h"

#include "battle/units/BattleEntity.h"
#include "engine/Binding.h"
#include "engine/ui/Image.h"

namespace corvane {

using engine::Need;

namespace {
constexpr std::string_view badges = "shared-dynamic";
// A factor on the measured height: an image 40 high shows its badge 50 high.
constexpr float badgeHeight = 1.25f;
constexpr std::size_t mostStars = 6;
}  // namespace

void StarWidget::Bind(engine::Binding& bind) { bind("rankImage", rankImage, Need::Optional); }

void StarWidget::OnCreated() {
  // setRankImage may run before this, and its picture must then stay visible.
  if (!setImage_) HideRankImage();
  TakeHeight();
}

void StarWidget::TakeHeight() {
  // Measured only until it is not 0. Measuring again after a resize would enlarge the badge each
  // time, for example from 40 to 50 and then to 62.5.
  if (originalHeight_ == 0 && rankImage) originalHeight_ = rankImage->Object().Size().y;
}

void StarWidget::HideRankImage() {
  if (rankImage) rankImage->Object().SetActive(false);
}

void StarWidget::SetEntity(const BattleEntity& hero, SpecialStarRanks special) {
  if (special == SpecialStarRanks::BronzeRank2) return setRankImage(true, badges, "bronzeRank2", badgeHeight);
  // The first test wins: a hero that is not ascendable gets LowRank, whatever IsAscended says.
  SetStars(hero.Stars, hero.Rank,
           !hero.IsAscendable() ? StarRankWidgetColor::LowRank
           : hero.IsAscended    ? StarRankWidgetColor::HighRank
                                : StarRankWidgetColor::Normal);
}

void StarWidget::setRank(int rank) {
  if (rank > 1 && rankImage) setRankImage(true, badges, "rank" + std::to_string(rank), badgeHeight);
}

void StarWidget::setRankImage(bool visible, std::string_view bundleName, std::string_view assetName,
                              float heightPercent) {
  // Must precede SetSize below, since this call may come before OnCreated has taken the height.
  TakeHeight();
  setImage_ = true;
  if (!rankImage) return;
  engine::SceneObject& object = rankImage->Object();
  object.SetActive(visible);
  if (!visible) return;
  object.SetSize({object.GetPlace().size.x, originalHeight_ * heightPercent});
  rankImage->SetSprite(std::string(bundleName) + '/' + std::string(assetName));
  rankImage->SetKeepAspect(true);
}

// --- one image per star ---

void StarRankWidget::Bind(engine::Binding& bind) {
  StarWidget::Bind(bind);
  bind("normalTypeImage", normalTypeImage, Need::Optional);
  bind("lowRankTypeImage", lowRankTypeImage, Need::Optional);
  bind("highRankTypeImage", highRankTypeImage, Need::Optional);
  bind("starImages", starImages, Need::Required, mostStars);
}

void StarRankWidget::SetStars(int stars, int rank, StarRankWidgetColor color) {
  for (const auto& star : starImages) star->Object().SetActive(false);
  HideRankImage();
  if (rank > 1) return setRank(rank);
  // Values outside 0 to 6 leave all stars hidden, as they were switched off above.
  if (stars < 0 || stars > int(mostStars) || starImages.size() != mostStars) return;
  const auto& own = color == StarRankWidgetColor::HighRank  ? highRankTypeImage
                    : color == StarRankWidgetColor::LowRank ? lowRankTypeImage
                                                            : normalTypeImage;
  // A missing image for the colour falls back to the normal one. If that is missing too, the stars
  // keep the sprites they have.
  const auto& look = own ? own : normalTypeImage;
  for (std::size_t i = 0; i < std::size_t(stars); ++i) {
    if (look) {
      starImages[i]->SetSpriteOf(*look);
      starImages[i]->SetColor(look->GetColor());
    }
    starImages[i]->Object().SetActive(true);
  }
}

// --- one image for all stars ---

void StarRowWidget::Bind(engine::Binding& bind) {
  StarWidget::Bind(bind);
  bind.Value("minStars", minStars, minStars);
  bind.Value("maxStars", maxStars, maxStars);
  bind.Value("lowRankStartIndex", lowRankStartIndex, lowRankStartIndex);
  bind.Value("normalRankStartIndex", normalRankStartIndex, normalRankStartIndex);
  bind.Value("highRankStartIndex", highRankStartIndex, highRankStartIndex);
}

int StarRowWidget::RowOf(int stars, StarRankWidgetColor color) const {
  if (stars < minStars || stars > maxStars) return -1;
  const int start = color == StarRankWidgetColor::HighRank  ? highRankStartIndex
                    : color == StarRankWidgetColor::LowRank ? lowRankStartIndex
                                                            : normalRankStartIndex;
  // Rows count from 0 and stars from 1. With the default start indices, 3 normal stars give 3 + 6
  // - 1 = 8, and 6 stars of HighRank give 17, the last of the 18 rows.
  const int row = stars + start - 1;
  // The start indices can be set through the binding, so a row beyond the images is possible and
  // is reported as -1.
  return row < int(rows) ? row : -1;
}

void StarRankWidget2::Bind(engine::Binding& bind) {
  StarRowWidget::Bind(bind);
  bind("starImages", starImages, Need::Required, rows);
}

void StarRankWidget2::SetStars(int stars, int rank, StarRankWidgetColor color) {
  HideRankImage();
  for (const auto& row : starImages) row->Object().SetActive(false);
  if (rank > 1) return setRank(rank);
  const int row = RowOf(stars, color);
  if (row >= 0 && starImages.size() == rows) starImages[std::size_t(row)]->Object().SetActive(true);
}

void StarRankWidget3::Bind(engine::Binding& bind) {
  StarRowWidget::Bind(bind);
  // The order must match the default start indices: StarFood fills 0 to 5, Star 6 to 11 and
  // StarAwakened 12 to 17, so index 8 is "3Star". These names are the default for the bound value.
  for (const char* look : {"StarFood", "Star", "StarAwakened"})
    for (std::size_t stars = 1; stars <= mostStars; ++stars) starImageNames.push_back(std::to_string(stars) + look);
  bind.Value("starImageNames", starImageNames);
}

void StarRankWidget3::SetStars(int stars, int rank, StarRankWidgetColor color) {
  HideRankImage();
  if (rank > 1) return setRank(rank);
  const int row = RowOf(stars, color);
  // Uses the default height factor of 1, so rows of stars keep the measured height while badges
  // are enlarged.
  if (row >= 0 && starImageNames.size() == rows) setRankImage(true, badges, starImageNames[std::size_t(row)]);
}

}  // namespace corvane
