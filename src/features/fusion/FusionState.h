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

/// The rules of one way to grow: who may be given, what it costs, what is asked of the server. Slots, button and the
/// list of heroes belong to the screen, and all states share them.
class FusionState {
 public:
  using Hero = std::shared_ptr<Character>;
  using Slot = CharacterPortraitContainer_Clickable_Rankup;

  explicit FusionState(FusionScreenController& screen) : screen_(screen) {}
  virtual ~FusionState() = default;
  virtual FusionStateEnum state() const = 0;

  void PreEnterState(Hero target);
  void PreLeaveState();
  /// Null while there is none, also when the hero has gone meanwhile.
  const Hero& targetCharacter() const { return targetCharacter_; }
  /// The button was tapped.
  void OnClick();
  virtual void OnSlotTapped(Slot& slot);
  virtual void OnWildcardTapped(Slot&) {}
  /// Puts the hero into the first free slot, or takes it out of its own.
  virtual void toggleMaterialCharacter(const Hero& hero, bool selected);
  /// Of those in the list: who cannot be picked.
  std::vector<QxGukey> GetBusyIDs() const;

 protected:
  virtual void EnterState() = 0;
  virtual void LeaveState() {}
  virtual bool Eligible() const { return false; }
  virtual void OnEligibleClick();
  /// Without one the button takes no taps before all is there.
  virtual void OnIneligibleClick() {}
  virtual bool ExplainsWhatIsMissing() const { return false; }
  virtual void SendRequest() = 0;
  /// False when the server will refuse, of which the player has been told.
  virtual bool CheckTrueEligibility();
  virtual std::int64_t GetCost() const { return 0; }  ///< in Marks
  /// Which heroes are listed at all.
  virtual Rules<CharacterFilter> GetChooserFilters() const { return {}; }
  virtual bool IsShownButBusy(const Character& hero) const = 0;
  virtual std::span<const CheckFusionMaterialTypes> ChecksToExclude() const { return {}; }

  struct Progress {
    float percent = 0;
    std::string text;
  };
  /// What the heroes in the slots would bring; nothing hides it.
  virtual std::optional<Progress> GetProgress() const;

  void MaterialsChanged();
  std::vector<QxGukey> MaterialIDs() const;
  /// Asks the server. After a success, `then` hears of it before the slots are cleared.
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
  /// What an offer of the store takes in Marks; 0 when there is none.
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

/// Marks for what the player cannot pay; false, and the player is told, when they are too few.
bool CheckTrueEligibility_Gold(std::int64_t goldCost);

}  // namespace corvane
