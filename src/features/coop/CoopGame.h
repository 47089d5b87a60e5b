#pragma once

#include "account/FeatureManager.h"
#include "features/coop/CoopLaunchScreenResult.h"
#include "net/CommsManager.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

class CoopRegion;

/// Two members of a guild play together. What leads there runs through several screens, and so belongs to none.
class CoopGame final : public FeatureManager {
 public:
  explicit CoopGame(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// A battle is over whose rewards the player has not collected: shows the result. False when there is none.
  static bool CheckForReplay();
  /// Only members of a guild find partners: others are shown the way into one.
  static bool CheckForGuild();

  using Region = std::shared_ptr<CoopRegion>;
  /// An ally's team comes along, which the player does not see at work.
  static void BeginRaid(const Region& region, const CoopLaunchScreenResult& launch);

  /// Tells the answer, or null when there was none: then the game goes on after the next login, which comes by itself
  /// when the line is gone.
  template <class Request, class Then>
  static void Ask(Request request, TapShieldType shield, Then then) {
    CommsManager::Instance().Request(
        std::move(request), {.shield = shield},
        [then = std::move(then)](ResponseResult result, const auto* response) mutable {
          if (result == ResponseResult::FAILURE)
            CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
          then(response);
        });
  }
};

}  // namespace corvane
