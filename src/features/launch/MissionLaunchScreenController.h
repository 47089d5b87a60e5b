#pragma once

#include <string>
#include <vector>

#include "features/launch/LaunchKinds.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"

namespace engine {
class Slider;
}

namespace corvane {

class CurrencyPairControl;
class CurrencyTimerToggle;
class PlayerInfoPanel;
class RequiredHeroesPanel;
class QxPVP_FullTeam;
struct ArenaLaunch;
struct PvpMission;

/// "MissionLaunch": chooses the team for most kinds of battles, raids, explorations and defences. `LaunchKind`
/// describes the differences.
class MissionLaunchScreenController : public MissionLaunchBaseScreenController, public ScreenWithQuestName {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Initialize(MissionLaunchSetup setup) override;
  /// Fights another player's team. Can be called again for the next opponent. The setup needs no mission.
  void InitializeFromArenaTeam(MissionLaunchSetup setup, ArenaLaunch arena);
  /// A friendly duel, which is not reported to the server.
  void InitializeFromFriendlyPVPTeam(const std::string& opponentID, const QxPVP_FullTeam& team);

  std::string QuestName() const override;

 protected:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  std::vector<QxGukey> GetBusyCharacterIDs() const override;
  void OnTeamChanged() override;
  /// Asks how many raids to start. Called when the requirements for one are met.
  virtual void CheckRaidRequirements(const QxGukey& airshipID);

 private:
  void ConfigureView();
  /// Returns an empty key if all airships are busy.
  QxGukey ChooseAirship() const;
  void CheckCurrency(std::function<void()> then) const;
  void StartRaid(const QxGukey& airshipID, std::int32_t amount);
  void OfferFriends();
  void FollowFriends();
  void ShowOpponent(const std::string& opponentID);
  void OfferOtherOpponent();
  void RateDefense();
  engine::Routine MoveRating(float rating);

  LaunchKind kind_;
  std::int32_t arenaRefreshCost_ = 0;
  engine::RoutineHandle movingRating_;

  engine::Ref<CharacterChooserScrollViewController> friendChooser_;
  engine::Ref<TabButton> friendsTab_;
  engine::Ref<engine::Text> friendsUsedText_, friendsUsedResetText_;
  engine::Ref<CurrencyTimerToggle> currencyToggle1_, currencyToggle2_;
  engine::Ref<CurrencyPairControl> confirmButtonCurrency_;
  engine::Ref<engine::Button> raidAllButton_, arenaRefreshButton_;
  engine::Ref<PlayerInfoPanel> opponentPlayerInfoPanel_;
  engine::Ref<RequiredHeroesPanel> requiredHeroesPanel_;
  engine::Ref<engine::SceneObject> defenseRatingContainer_;
  engine::Ref<engine::Text> defenseRatingTitle_, defenseRatingText_, defenseRatingInfo_;
  engine::Ref<engine::Slider> defenseRatingSlider_;
};

}  // namespace corvane
