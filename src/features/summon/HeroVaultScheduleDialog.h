#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/DateTime.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class Character;
class CharacterPortraitContainer;

/// The heroes of a period of the vault, rarest first.
class HeroVaultScheduleCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Shows the period that contains this time. Calls `onOver` when it ends.
  void Setup(DateTime timeFrame, const std::string& title, std::function<void()> onOver = {});

 private:
  using Portraits = std::vector<engine::Ref<CharacterPortraitContainer>>;
  void ShowTime(DateTime start, DateTime end, std::function<void()> onOver);
  /// Shows the heroes with this number of natural stars.
  static void Show(const Portraits& portraits, const std::vector<std::string>& heroes, std::int32_t natStars);

  Portraits mythicHeroes_, legendaryHeroes_, epicHeroes_;
  engine::Ref<engine::Text> title_, timeLeft_;
};

/// "HeroReuseSchedule": the heroes available for shards of the hero vault, now and next week.
class HeroVaultScheduleDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  void ShowWeeks();

  engine::Ref<HeroVaultScheduleCell> currentWeek_, nextWeek_;
  bool showNextWeek_ = false;
};

}  // namespace corvane
