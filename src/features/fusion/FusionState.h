#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/units/CharacterFilter.h"
#include "features/fusion/FusionScreenController.h"
#include "net/CommsManager.h"

namespace corvane {

class Character;
class CharacterPortraitContainer_Clickable_Rankup;
class QxServerResponse;
enum class CheckFusionMaterialTypes : std::int32_t;

/// The rules for one way to improve a hero: usable heroes, price and request. All states share the slots, the button
/// and the list of the screen.
class FusionState {
 public:
  using Hero = std::shared_ptr<Character>;
  using Slot = CharacterPortraitContainer_Clickable_Rankup;

  explicit FusionState(FusionScreenController& screen) : screen_(screen) {}
  virtual ~FusionState() = default;
  virtual FusionStateEnum state() const = 0;

  void PreEnterState(Hero target);
  void PreLeaveState();
  /// Null if there is none or the hero no longer exists.
  const Hero& targetCharacter() const { return targetCharacter_; }
  /// Called when the button is tapped.
  void OnClick();
  virtual void OnSlotTapped(Slot& slot);
  virtual void OnWildcardTapped(Slot&) {}
  /// Puts the hero into the first free slot, or removes it from its slot.
  virtual void toggleMaterialCharacter(const Hero& hero, bool selected);
  /// Writes the price on the button. The store's prices can arrive late.
  virtual void ShowPrice() const {}
  /// Returns the heroes in the list that cannot be selected.
  std::vector<QxGukey> GetBusyIDs() const;

 protected:
  virtual void EnterState() = 0;
  virtual void LeaveState() {}
  virtual bool Eligible() const { return false; }
  virtual void OnEligibleClick();
  /// Override this together with `ExplainsWhatIsMissing`. Otherwise the button is disabled until everything is ready.
  virtual void OnIneligibleClick() {}
  virtual bool ExplainsWhatIsMissing() const { return false; }
  virtual void SendRequest() = 0;
  /// Returns false if the server would refuse. The player has then been told why.
  virtual bool CheckTrueEligibility();
  virtual std::int64_t GetCost() const { return 0; }  ///< in Marks
  /// Filters the heroes in the list.
  virtual Rules<CharacterFilter> GetChooserFilters() const { return {}; }
  virtual bool IsShownButBusy(const Character& hero) const = 0;
  virtual std::span<const CheckFusionMaterialTypes> ChecksToExclude() const { return {}; }

  struct Progress {
    float percent = 0;
    std::string text;
  };
  /// Returns the expected progress with the selected heroes, or nothing to hide it.
  virtual std::optional<Progress> GetProgress() const;

  void MaterialsChanged();
  std::vector<QxGukey> MaterialIDs() const;
  /// Sends the request. After a success, `then` is called before the slots are cleared.
  template <class Request>
  void Send(Request request, std::function<void(typename Request::Response& response)> then) {
    const bool isExplained = BeforeSending();
    using Response = typename Request::Response;
    CommsManager::Instance().Request(
        std::move(request), {},
        Bound(&screen_, [this, isExplained, then = std::move(then)](ResponseResult result, Response* response) {
          if (WasGranted(result, response, isExplained)) then(*response);
        }));
  }
  void OnRequestSuccess(const char* floatyLocKey = nullptr, float bonusXPMultiplier = 0);
  /// Returns the price of a store offer in Marks, or 0 if there is none.
  static std::int64_t PriceOf(const std::string& offerID);

  FusionScreenController& screen_;
  Hero targetCharacter_;

 private:
  bool BeforeSending();
  bool WasGranted(ResponseResult result, const QxServerResponse* response, bool isExplained);
  bool IsBusy(const Character& hero) const;
  std::vector<QxGukey> GetSkillUpIDsForFusionTarget() const;
  void RefreshXPInfo();

  std::vector<std::int32_t> oldUpgradeCounts_;
};

/// Returns true if the hero can no longer be improved here.
bool IsFullyGrown(const Character& hero);
/// Returns true if the player has enough Marks. Otherwise offers to buy some.
bool CheckTrueEligibility_Gold(std::int64_t goldCost);

}  // namespace corvane
