#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <tuple>
#include <vector>

#include "features/heroes/BarracksManager.h"
#include "gamedata/StatType.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class CharacterChooserScrollViewController;
class FloatyTextManager;
class FusionState;
class HeroViewer;
class MaterialSlots;
class StarRankWidget;
class TabButton;
class TabButtonGroup;
class XPGainedInfoPanel;

/// The ways to improve a hero.
enum class FusionStateEnum : std::int32_t {
  Empty,
  Evolution,
  Training,
  Ranking,
  SkillUp,
  Fusion,
  EvolutionOrTraining,
  RankXpUp
};

/// "Fusion": improves a hero by using up others: training, evolution, abilities and ranks. One of the
/// states below is active, depending on what the hero needs next.
///
///   Director().ReplaceCurrentScreenWithKey("Fusion", [hero](auto&) { EventManager::Fire(ShowFusionMessage(hero)); });
class FusionScreenController : public ScreenController, public IGuidedScreen {
 public:
  using Hero = std::shared_ptr<Character>;

  FusionScreenController();
  ~FusionScreenController() override;
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void OnStep() override;
  void ScreenDidAppear() override;
  void ScreenDidHideDialog() override;
  bool FocusOnCharacter(std::string_view baseXMLName) override;

  /// Selects the hero and the state for its next improvement.
  void SetFusionTarget(Hero target);
  void EnterState(FusionStateEnum state);
  /// Called for each tap on a hero, in the list or in a slot.
  void toggleCharacter(const Hero& hero, bool selected);

  // --- used by the states ---
  engine::Ref<CharacterChooserScrollViewController> characterChooser;
  engine::Ref<MaterialSlots> materials;
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Text> buttonText;
  engine::Ref<XPGainedInfoPanel> xpGainedInfoPanel;
  engine::Ref<FloatyTextManager> floatyTextManager;
  bool isAsking = false;  ///< true while a request is in progress; changes of the roster then wait for the answer
  void RefreshBusyHeroes();
  void onPreRequestSend();
  void onRequestFailure();
  void onRequestSuccess();

 private:
  void FollowRoster();
  void UpdateChooser(bool wipePreviousSelections);
  void UpdateChooserHeroCounts();
  void OnTabSelected(const TabButton& tab);
  void Show(HeroBarracksType type);
  void ShowTarget();
  /// Enters the state and keeps those of the chosen heroes and `hero` that suit it.
  void SwitchTo(FusionStateEnum state, const Hero& hero, const std::function<bool(const Character&)>& suits);
  /// Everything about a hero that a fusion can change.
  using Growth = std::tuple<std::int64_t, std::int64_t, std::int32_t, std::int32_t, std::vector<std::int32_t>>;
  static Growth GrowthOf(const Character& hero);
  void CheckOldStats();
  void ShowGains();

  engine::Ref<engine::SceneObject> materialContainer_;
  engine::Ref<engine::Text> mainText_, evolutionHint_;
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<StarRankWidget> stars_;
  engine::Ref<engine::SceneObject> fusionVFXAnimator_;
  engine::Ref<TabButtonGroup> tabButtonGroup_;

  std::vector<std::unique_ptr<FusionState>> states_;
  FusionState* currentState_;
  Hero currentTargetCharacter_;
  BarracksManager::Heroes selectedCharacters_;
  HeroBarracksType selectedHeroType_ = HeroBarracksType::RGBOC;
  std::map<StatType, std::int32_t> oldStats_;
  Growth growth_;  // of the target as last shown
  bool rosterChanged_ = false;
};

}  // namespace corvane
