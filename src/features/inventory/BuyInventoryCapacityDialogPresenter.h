#pragma once

#include <cstdint>
#include <functional>

#include "ui/screens/ScreenDirector.h"

namespace corvane {

enum class QxItem_InventoryType : std::uint8_t;

/// Checks for free space before the player gains items.
struct BuyInventoryCapacityDialogPresenter {
  /// Calls back if the items fit. Otherwise offers more space, or says that there is none for sale; the player must
  /// then repeat the action. `InventoryData` must count this type.
  static void ConsiderPresentBuyInventoryDialog(QxItem_InventoryType inventoryType, std::int32_t numNewItems,
                                                const std::function<void()>& sufficientCapacityCallback,
                                                OnScreenDialogLoaded callback = {});
};

}  // namespace corvane
