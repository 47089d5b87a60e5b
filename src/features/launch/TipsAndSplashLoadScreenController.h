#pragma once

#include "ui/screens/LoadScreenController.h"

namespace corvane {

/// The loading screen before and after battles, with a picture and a tip for the player's progress.
class TipsAndSplashLoadScreenController : public LoadScreenController {
 public:
  void Bind(engine::Binding& bind) override;

  /// Shows a random picture whose condition is met. Calls back when it is loaded or if there is none.
  void Init(corvane::LoadingDestination destination, std::function<void()> onFinished = nullptr) {
    InitWithAssetNamed(destination, {}, std::move(onFinished));
  }
  /// Shows this picture regardless of its condition.
  void InitWithAssetNamed(corvane::LoadingDestination destination, const std::string& assetName,
                          std::function<void()> onFinished = nullptr);
  void CleanupLoadingScreen();
  /// Shows the text with this key, or a random tip whose condition is met.
  void SetLoadingTipText(std::string_view tipText = {});

 private:
  engine::Routine ShowSplash(std::string assetName, std::function<void()> onFinished);

  engine::Ref<engine::SceneObject> loadingScreenPrefab_;  // parent of the picture
  engine::Ref<engine::SceneObject> loadingScreen_;
};

}  // namespace corvane
