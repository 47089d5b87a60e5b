#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/units/CharacterFilter.h"
#include "features/heroes/BarracksManager.h"
#include "features/launch/MissionLaunch.h"
#include "features/launch/StageEnemies.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class CharacterChooserScrollViewController;
class CharacterPortraitContainer;
class CharacterPortraitContainer_Clickable_MissionLaunch;
class LeaderAbilityTabControl;
class TabButton;
class TabButtonGroup;
class Team;
class TeamChooser;
class TeamSlots;

/// Base class of the screens on which a team is chosen. Shows the player's heroes, saved teams, the team's slots and
/// the enemies. The result goes to `onResult` of the setup. This class never closes the screen.
///
/// Derived classes check the requirements and override what is different:
///
///   void MissionLaunchCoop::CheckRequirements(OnRequirementsMet then, std::function<void()>) {
///     if (HasHeroes()) CheckCurrencyAndGo("coop_dungeon_energy", cost, [then] { then({}); });
///   }
class MissionLaunchBaseScreenController : public ScreenController, public MissionLaunchScreen, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void EndScreen() override;

  /// Can be called again for another opponent.
  void Initialize(MissionLaunchSetup setup) override;

  MissionType GetMissionType() const { return setup_.type; }
  bool IsRaidable() const { return setup_.isRaidable; }
  std::vector<QxGukey> currentTeam() const;
  bool FocusOnCharacter(std::string_view baseXMLName) override;
  /// Shows either the player's heroes or the saved teams.
  void setActiveChooser(bool isCharacterChooser);

 protected:
  using Hero = std::shared_ptr<Character>;
  using Heroes = std::vector<Hero>;
  /// Receives the team's airship, or an empty key if none is needed.
  using OnRequirementsMet = std::function<void(const QxGukey& airshipID)>;

  // --- differences between kinds of launches ---
  /// Continues if the requirements are met, possibly after a refill. Otherwise tells the player what is missing.
  virtual void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) = 0;
  virtual Rules<CharacterFilter> CharacterFilters() const;
  virtual std::vector<QxGukey> GetBusyCharacterIDs() const;
  virtual void ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const;
  /// Fills the list of heroes. Called again when another tab is selected.
  virtual void UpdateCharacterChooser();
  /// Called when the player adds a hero to the team or removes one.
  virtual void toggleCharacter(const Hero& hero, bool selected);
  /// Called after each change of the team, and again when the equipment of its heroes is loaded.
  virtual void OnTeamChanged();
  virtual void OnTabSelected(const TabButton& tab);
  /// Preference that stores the last selected tab of heroes.
  virtual const char* TabPreference() const { return "BaseMissionLaunchTab"; }

  /// Key for the stored order of heroes. Both co-op screens use the order of other battles.
  std::string SortingContext() const;

  // --- steps ---
  /// Starts the battle by calling `onResult`, after the player has confirmed empty slots.
  void LaunchMission(const QxGukey& airshipID);
  virtual void ConfirmEmptyPlaces(std::function<void()> then);
  void HandOverTeam(const QxGukey& airshipID);
  /// Returns the team, the airship and the attack orders.
  MissionLaunchScreenResult MakeResult(const QxGukey& airshipID) const;
  /// Fills the team with the heroes that the mission allows, as long as there are free slots.
  void FillTeam(Heroes heroes);
  /// Creates the enemies and shows those of the last stage.
  void LoadEnemyData();
  /// Call when the player has changed the team, which then differs from the saved one.
  void ForgetSavedTeam();
  /// Returns false if the leader has no ability for the team.
  static bool ShowLeader(LeaderAbilityTabControl& panel, const Heroes& team);
  static void OnlyInform(const char* title, const char* message, std::function<void()> then = {});

  MissionLaunchSetup setup_;
  Rules<CharacterFilter> characterFilters_;
  StageEnemies stageEnemies_;
  AttackOrders stageAttackOrders_;
  HeroBarracksType selectedHeroType_ = HeroBarracksType::RGBOC;

  engine::Ref<engine::Text> titleText, confirmButtonText;
  engine::Ref<engine::Button> confirmButton;
  engine::Ref<CharacterChooserScrollViewController> characterChooser;
  engine::Ref<TeamSlots> teamSlots;
  engine::Ref<engine::SceneObject> enemyContainer;
  std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>> enemyContainers;
  engine::Ref<TabButtonGroup> chooserTabButtonGroup;
  engine::Ref<engine::SceneObject> attackOrderPanel;

 private:
  /// Shows changes of the player's heroes. Removes those from the team who are gone or no longer allowed.
  void RefreshHeroes();
  void ChooseInitialHeroes();
  void TellWhyBusy(const Character& hero) const;
  void OnTeamChosen(const std::shared_ptr<Team>& team);
  /// Takes over changes of the chosen team.
  void OnTeamUpdated(const std::shared_ptr<Team>& team);
  void SaveTeam();
  void NameTeam();
  void ChangeAttackOrder();
  void ShowAttackOrder();
  void ShowItemDrops();
  void displayMissionHelp();

  engine::Ref<engine::SceneObject> emptyTeamHint_;
  engine::Ref<TeamChooser> teamChooser_;
  engine::Ref<engine::Text> selectedTeamLabel_;
  engine::Ref<engine::Button> saveTeamsButton_, itemDropsButton_, tipsButton_, changeAttackOrderButton_;
  engine::Ref<LeaderAbilityTabControl> leaderPanel_, enemyLeaderPanel_;
};

}  // namespace corvane
