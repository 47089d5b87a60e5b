#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "features/fusion/CurrencyFusionRecipes.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// A recipe of the material lab, with what it takes and gives. The conversion takes some time and can be cancelled
/// until then.
class CurrencyFusionActionElement2 : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Null hides it. Cancels a conversion in progress without a request.
  void SetData(const CurrencyFusionRecipe* recipe);
  /// Pass true while the other recipe is in progress.
  void SetBusy(bool isBusy);
  /// Updates the player's balances. Does not interrupt a conversion.
  void Refresh();
  /// Called when the server has answered.
  void OnActionResponse(bool success);

  engine::Callbacks<> onProgress, onCancel;
  std::function<void(const CurrencyFusionRecipe& recipe, std::int32_t operationCount)> onAction;

 private:
  enum class State : std::int32_t { READY, PROGRESS, ACTION };

  void AskForAmount();
  void BeginProgress(std::int32_t operationCount);
  void OnCancelButtonClicked();
  void OnUndeadButtonClicked();
  void ShowProgress(bool shown);
  void ShowOutcome(bool isComplete, bool isCanceled);
  bool CanPay() const;

  const CurrencyFusionRecipe* recipe_ = nullptr;  // owned by `share_`
  std::shared_ptr<const CurrencyFusionRecipes> share_;
  std::int32_t operationCount_ = 1;
  State state_{};
  bool isBusy_ = false;

  engine::Ref<engine::Image> sourceCurrencyImage_, destinationCurrencyImage_;
  engine::Ref<engine::SceneObject> sourceFragment_, destinationFragment_;
  engine::Ref<engine::Text> sourceText_, destinationText_, sourceCountText_, destinationCountText_, actionText_,
      undeadActionText_;
  engine::Ref<engine::Text> progressText_, progressValueText_, completeText_, resultsText_, canceledText_;
  engine::Ref<engine::Button> actionButton_, undeadActionButton_, cancelButton_;
  engine::Ref<engine::Slider> progressBar_;
};

}  // namespace corvane
