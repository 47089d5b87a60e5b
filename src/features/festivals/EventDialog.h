#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/Routine.h"
#include "foundation/DateTime.h"
#include "foundation/Table.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// What an event brings, as its row of the table "dynamic_events" tells: words, a picture, the time that is left, and
/// up to three buttons that lead on. It is the heart of a dialog, or a panel of some screen.
class EventDialog : public engine::Component {
 public:
  /// Opens the dialog of an event. False when it has none.
  static bool SpawnFromData(const std::string& eventKey, bool isActiveNow);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  /// The key of a row that there is. An event that does not run yet leads nowhere.
  void InitFromData(const std::string& eventKey, bool isActiveNow);

 protected:
  virtual void Fill(const Row& event);
  /// "atlas-items|gold", or the name alone for one of the bundle that all share.
  static void ShowImage(const engine::Ref<engine::Image>& image, const std::string& reference);

 private:
  void ShowDates(const Row& event);
  void ShowButtons(const Row& event) const;
  void OnTapped(int number) const;
  engine::Routine RefreshTimeDisplay();

  engine::Ref<engine::Text> titleText, eventNameText, dateText, countdownText;
  engine::Ref<engine::Text> descText1, descText2, descText3, descText4;
  engine::Ref<engine::Button> button1, button2, okButton;
  engine::Ref<engine::Button> helpButton;
  engine::Ref<engine::Image> background;

  std::string eventKey_;
  bool isActive_ = false;
  DateTime startTimespan_, endTimespan_;  // unset: nothing to count down to
  engine::RoutineHandle countdown_;
};

class EventDialogScreenDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<EventDialog> dialog;
};

}  // namespace corvane
