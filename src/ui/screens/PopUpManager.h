#pragma once

#include <memory>

namespace corvane {

/// Whether offers and the like may pop up by themselves. Whoever leads the player somewhere forbids it meanwhile:
///
///   const PopUpManager::Hold quiet = PopUpManager::Forbid();  // until the last copy goes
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
