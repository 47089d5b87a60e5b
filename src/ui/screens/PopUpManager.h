#pragma once

#include <memory>

namespace corvane {

/// Decides whether offers and similar dialogs can open on their own. Forbid them while the player is being led
/// somewhere:
///
///   const PopUpManager::Hold quiet = PopUpManager::Forbid();  // until the last copy is destroyed
class PopUpManager {
 public:
  using Hold = std::shared_ptr<void>;

  static bool AllowPopups() { return forbidden_.expired(); }
  [[nodiscard]] static Hold Forbid() {
    Hold hold = forbidden_.lock();
    if (!hold) forbidden_ = hold = std::make_shared<char>();
    return hold;
  }

 private:
  static inline std::weak_ptr<void> forbidden_;
};

}  // namespace corvane
