#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace corvane {

class BattleEntity;

enum class StarRankWidgetColor : std::int32_t { Normal, LowRank, HighRank };
enum class SpecialStarRanks : std::int32_t { None, BronzeRank2 };

/// The stars of a hero, piece of equipment or jewel. From rank 2 on, a badge replaces them.
class StarWidget : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// For heroes: the colour shows whether the hero can ascend or has ascended.
  void SetEntity(const BattleEntity& hero, SpecialStarRanks special = SpecialStarRanks::None);
  virtual void SetStars(int stars, int rank, StarRankWidgetColor color) = 0;
  void setRank(int rank);
  /// Shows any picture instead of the badge. Its height is relative to that of the badge.
  void setRankImage(bool visible, std::string_view bundleName = {}, std::string_view assetName = {},
                    float heightPercent = 1);

 protected:
  void HideRankImage();

 private:
  void TakeHeight();

  engine::Ref<engine::Image> rankImage;
  bool setImage_ = false;
  float originalHeight_ = 0;
};

/// Uses one image per star.
class StarRankWidget final : public StarWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  engine::Ref<engine::Image> normalTypeImage, lowRankTypeImage, highRankTypeImage;  // provide the sprites
  std::vector<engine::Ref<engine::Image>> starImages;
};

/// Uses one image for 1 to 6 stars of a colour.
class StarRowWidget : public StarWidget {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  static constexpr std::size_t rows = 18;
  /// Returns -1 if there is none.
  int RowOf(int stars, StarRankWidgetColor color) const;

 private:
  std::int32_t minStars = 1, maxStars = 6;
  std::int32_t lowRankStartIndex = 0, normalRankStartIndex = 6, highRankStartIndex = 12;
};

/// Uses images that are part of the template.
class StarRankWidget2 final : public StarRowWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  std::vector<engine::Ref<engine::Image>> starImages;
};

/// Loads the images by name.
class StarRankWidget3 final : public StarRowWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  std::vector<std::string> starImageNames;
};

}  // namespace corvane
