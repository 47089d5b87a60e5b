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

/// Shows a row of the table "dynamic_events": texts, a picture, the remaining time and up to three buttons. Part of a
/// dialog or a screen.
class EventDialog : public engine::Component {
 public:
  /// Opens the dialog of an event. Returns false if the event does not exist.
  static bool SpawnFromData(const std::string& eventKey, bool isActiveNow);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  /// The event must exist. Events that have not started only get a button to close the dialog.
  void InitFromData(const std::string& eventKey, bool isActiveNow);

 protected:
  virtual void Fill(const Row& event);
  /// Takes "atlas-items|gold", or only a name for pictures in the common bundle.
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
  DateTime startTimespan_, endTimespan_;  // unset if there is no countdown
  engine::RoutineHandle countdown_;
};

class EventDialogScreenDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<EventDialog> dialog;
};

}  // namespace corvane
