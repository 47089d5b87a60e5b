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

/// The stars of a hero, an item or a jewel; from rank 2 on a badge stands in their place.
class StarWidget : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Those of a hero: the colour tells whether it can ascend, or has.
  void SetEntity(const BattleEntity& hero, SpecialStarRanks special = SpecialStarRanks::None);
  virtual void SetStars(int stars, int rank, StarRankWidgetColor color) = 0;
  void setRank(int rank);
  /// Any picture in the badge's place; its height is a part of the badge's own.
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

/// One image a star.
class StarRankWidget final : public StarWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  engine::Ref<engine::Image> normalTypeImage, lowRankTypeImage, highRankTypeImage;  // their sprites are taken
  std::vector<engine::Ref<engine::Image>> starImages;
};

/// One picture a row: those of 1 to 6 stars in each colour.
class StarRowWidget : public StarWidget {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  static constexpr std::size_t rows = 18;
  /// -1 when there is none.
  int RowOf(int stars, StarRankWidgetColor color) const;

 private:
  std::int32_t minStars = 1, maxStars = 6;
  std::int32_t lowRankStartIndex = 0, normalRankStartIndex = 6, highRankStartIndex = 12;
};

/// Rows that the template holds.
class StarRankWidget2 final : public StarRowWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  std::vector<engine::Ref<engine::Image>> starImages;
};

/// Rows that are loaded by name.
class StarRankWidget3 final : public StarRowWidget {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStars(int stars, int rank, StarRankWidgetColor color) override;

 private:
  std::vector<std::string> starImageNames;
};

}  // namespace corvane
