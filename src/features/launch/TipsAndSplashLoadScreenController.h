#pragma once

#include "ui/screens/LoadScreenController.h"

namespace corvane {

/// The load screen on the way into battles and out of them: with a picture and a tip that suit the player.
class TipsAndSplashLoadScreenController : public LoadScreenController {
 public:
  void Bind(engine::Binding& bind) override;

  /// Any picture whose condition is met. Calls back when it is there, or when there is none.
  void Init(corvane::LoadingDestination destination, std::function<void()> onFinished = nullptr) {
    InitWithAssetNamed(destination, {}, std::move(onFinished));
  }
  /// A certain one, whatever its condition.
  void InitWithAssetNamed(corvane::LoadingDestination destination, const std::string& assetName,
                          std::function<void()> onFinished = nullptr);
  void CleanupLoadingScreen();
  /// The text of that key, or any tip whose condition is met.
  void SetLoadingTipText(std::string_view tipText = {});

 private:
  engine::Routine ShowSplash(std::string assetName, std::function<void()> onFinished);

  engine::Ref<engine::SceneObject> loadingScreenPrefab_;  // where the picture goes
  engine::Ref<engine::SceneObject> loadingScreen_;
};

}  // namespace corvane
