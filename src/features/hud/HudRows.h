#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

namespace corvane {

/// Icons of a feature at the edge of the main screens: a single button, or an icon for each quest, event or offer.
struct HudRow {
  enum class Column : std::uint8_t { Left, Right, Bottom };  ///< the bottom row leads to the main screens

  Column column = Column::Left;
  std::int32_t order = 0;       ///< position in the column; `HudIcon::Rank` sorts icons with the same order
  std::string unlockedBy = {};  ///< settings that name the place in the story that unlocks it; empty: always available
  std::string icon = {};        ///< the icon's name, and its template unless `sprite` is set
  std::string text = {};        ///< `text` and `sprite` define a plain button
  std::string sprite = {};
  std::string badge = {};            ///< template of the count at its corner, or empty
  std::string opens = {};            ///< key of the screen or dialog that a tap opens; hidden if it does not exist
  std::function<void()> onTap = {};  ///< called by a tap instead of `opens`
  std::function<bool()> isShown = {};
  /// Returns a key for each icon. Without this function there is one icon.
  std::function<std::vector<std::string>()> keys = {};
};

/// All rows. Features add their rows when the program starts. The HUD evaluates them every two seconds:
///
///   HudRows::Add({.order = 50, .unlockedBy = "main_hud_sales_unlock", .icon = "StoreOfferHudIcon",
///                 .keys = [] { return OffersToShow(); }});
class HudRows {
 public:
  /// Replaces an earlier row with the same icon.
  static void Add(HudRow row);
  static const std::deque<HudRow>& All() { return Rows(); }
  static void Clear() { Rows().clear(); }

 private:
  static std::deque<HudRow>& Rows();
};

}  // namespace corvane
