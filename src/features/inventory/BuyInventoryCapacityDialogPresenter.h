#pragma once

#include <cstdint>
#include <functional>

#include "ui/screens/ScreenDirector.h"

namespace corvane {

enum class QxItem_InventoryType : std::uint8_t;

/// Asked before the player gains items.
struct BuyInventoryCapacityDialogPresenter {
  /// Goes on when they fit. Otherwise the player may buy more room, or learns that there is no more, and has to begin
  /// anew. The type is one that `InventoryData` counts.
  static void ConsiderPresentBuyInventoryDialog(QxItem_InventoryType inventoryType, std::int32_t numNewItems,
                                                const std::function<void()>& sufficientCapacityCallback,
                                                OnScreenDialogLoaded callback = {});
};

}  // namespace corvane
