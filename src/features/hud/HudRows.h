#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

namespace corvane {

/// What a feature shows at the edge of the main screens: a button, or an icon for each of its quests, events or offers.
struct HudRow {
  enum class Column : std::uint8_t { Left, Right, Bottom };  ///< at the bottom lie the ways to the main screens

  Column column = Column::Left;
  std::int32_t order = 0;       ///< within the column; who has the same are sorted among each other, by `HudIcon::Rank`
  std::string unlockedBy = {};  ///< the tunables that name its place in the story; none: from the start
  std::string icon = {};        ///< its name, and without a sprite the key of its template
  std::string text = {};        ///< this and the next of a plain button
  std::string sprite = {};
  std::string badge = {};  ///< the template of what counts on its corner, if anything
  std::string opens = {};  ///< by a tap: the key of a screen or dialog. Nothing shows until there is one
  std::function<void()> onTap = {};  ///< in place of opening it by its key
  std::function<bool()> isShown = {};
  /// One icon for each, which is told its key. Without it there is one icon.
  std::function<std::vector<std::string>()> keys = {};
};

/// All of them. Features add theirs when the program starts, and the HUD asks them every other second:
///
///   HudRows::Add({.order = 50, .unlockedBy = "main_hud_sales_unlock", .icon = "StoreOfferHudIcon",
///                 .keys = [] { return OffersToShow(); }});
class HudRows {
 public:
  /// In place of an earlier one with that icon.
  static void Add(HudRow row);
  static const std::deque<HudRow>& All() { return Rows(); }
  static void Clear() { Rows().clear(); }

 private:
  static std::deque<HudRow>& Rows();
};

}  // namespace corvane
