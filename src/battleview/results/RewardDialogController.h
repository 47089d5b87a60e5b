#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "battleview/results/ResultDialogs.h"
#include "protocol/mission.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Ability;
class AbilityUnlockPanel;
class BattleEntity;
class Character;
class CharacterPortraitContainer;
class MissionInfo;
class PlayerInfoPanel;
class RewardWindowCharacterPanel;

/// Returns the player's heroes that gained experience, without duplicates.
std::vector<std::shared_ptr<Character>> TaughtHeroes(const QxReward_RewardDefinition& rewards);

/// The result of a battle. First it shows the experience of the heroes, after a tap the rewards, then new abilities.
class RewardDialogController : public ScreenDialogController, public BattleResultDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  bool OnBackButtonClicked() override;
  void DialogDidCancel() override { OnTapped(); }  ///< a tap next to the dialog also continues

  void Show(std::shared_ptr<MissionInfo> info, const QxMission_MissionResultsResponse& results,
            std::shared_ptr<MissionInstance> mission, bool showEnemyInfo, std::function<void()> onDone) override;

 private:
  void ShowOutcome(QxMission_MissionResult result);
  bool ShowEnemies();
  void ShowHeroes();
  void QueueUnlockedAbilities();
  void OnTapped();
  void TellOfMaximum() const;
  void showNextPanel();
  /// Returns the hero's state before the battle, or null if it did not take part.
  const BattleEntity* BeforeBattle(const Character& hero) const;

  engine::Ref<engine::Text> missionNameText_, missionResultText_, missionDefeatText_, softCurrencyText_;
  engine::Ref<engine::SceneObject> missionResultFlare_, missionDefeatFlare_;
  engine::Ref<engine::Button> rewardPanel_, showBattleDetailsButton_;
  engine::Ref<AbilityUnlockPanel> abilityUnlockPanel_;
  engine::Ref<PlayerInfoPanel> opponentPlayerInfoPanel_;
  std::vector<engine::Ref<CharacterPortraitContainer>> enemyContainers_;
  std::vector<engine::Ref<RewardWindowCharacterPanel>> characterRewardPanels_;

  std::shared_ptr<MissionInfo> info_;
  QxMission_MissionResultsResponse results_;
  std::vector<QxMission_MissionDamageSummary> battleDetails_;
  bool showsEnemies_ = false;
  bool wasTapped_ = false;
  struct Unlocked {
    std::shared_ptr<Character> hero;
    std::shared_ptr<Ability> ability;
  };
  std::deque<Unlocked> unlockQueue_;
};

}  // namespace corvane
