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

/// Base of the screens on which a team is chosen before it leaves: the player's heroes and saved teams, the places of
/// the team, the enemies, and the last step, which tells who opened the screen. It never closes itself.
///
/// A kind of launch says what must be met (`CheckRequirements`) and changes what it does differently:
///
///   void MissionLaunchCoop::CheckRequirements(OnRequirementsMet then, std::function<void()>) {
///     if (HasHeroes()) CheckCurrencyAndGo(LaunchCurrency::Of("coop_dungeon_energy"), cost, [then] { then({}); });
///   }
class MissionLaunchBaseScreenController : public ScreenController, public MissionLaunchScreen, public IGuidedScreen {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override;

  /// Again for another opponent, too.
  void Initialize(MissionLaunchSetup setup) override;

  MissionType GetMissionType() const { return setup_.type; }
  std::vector<QxGukey> currentTeam() const;
  bool FocusOnCharacter(std::string_view baseXMLName) override;
  /// Brings the player's heroes to the front, or the saved teams.
  void setActiveChooser(bool isCharacterChooser);

 protected:
  using Hero = std::shared_ptr<Character>;
  using Heroes = std::vector<Hero>;
  /// Gets the airship that carries the team; an empty key when it needs none.
  using OnRequirementsMet = std::function<void(const QxGukey& airshipID)>;

  // --- what kinds of launches differ in ---
  /// Tells the player what is missing, or goes on, maybe after a refill.
  virtual void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) = 0;
  virtual Rules<CharacterFilter> CharacterFilters() const;
  virtual std::vector<QxGukey> GetBusyCharacterIDs() const;
  virtual void ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const;
  /// Fills the list of heroes, as for another tab.
  virtual void UpdateCharacterChooser();
  /// The player puts a hero into the team or out of it.
  virtual void toggleCharacter(const Hero& hero, bool selected);
  /// After every change of the team; again when somebody's equipment has arrived.
  virtual void OnTeamChanged();
  virtual void OnTabSelected(const TabButton& tab);
  /// Under which the device remembers the tab of heroes that was chosen last.
  virtual const char* TabPreference() const { return "BaseMissionLaunchTab"; }

  // --- its steps ---
  /// To the caller, once the player has confirmed empty places. Starts a battle.
  void LaunchMission(const QxGukey& airshipID);
  void ConfirmEmptyPlaces(std::function<void()> then);
  void HandOverTeam(const QxGukey& airshipID);
  /// The result so far: the team, the airship and the orders of attack.
  MissionLaunchScreenResult MakeResult(const QxGukey& airshipID) const;
  /// Those of them for whom there is a place and whom the mission lets in; afterwards they are the selected ones.
  void FillTeam(Heroes heroes);
  /// Builds the enemies and shows those of the last stage.
  void LoadEnemyData();
  /// The player changed the team by hand: it is no longer the saved one.
  void ForgetSavedTeam();
  /// False when its leader does nothing for the team.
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
  void ChooseInitialHeroes();
  void OnTeamChosen(const std::shared_ptr<Team>& team);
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
