#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class HeroViewer;

/// Somebody who speaks: a hero, as it looks in battle, with a bubble for its words.
class QuestConvoCharacter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Silent. Who is there already stays, and an animation that runs already isn't begun again.
  void Show(const std::string& heroKey, const std::string& animID);
  void Speak(const std::string& textToShow);
  void Hide();

 private:
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<engine::SceneObject> speechBubble_;
  engine::Ref<engine::Text> spokenText_;
  std::string characterName_, animID_;
};

/// "NPCDialog": a talk between two heroes, line by line. Each is a row of the table "quest_convos" and names the next.
class QuestConvoDialogController final : public ScreenDialogController {
 public:
  /// Once each time that the program runs, unless it is forced.
  static void ShowNPCConvo(const std::string& convoID, bool force = false);
  void InitWithConvoID(const std::string& convoID) { playConvoWithID(convoID); }

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  bool OnBackButtonClicked() override;

 private:
  struct Side {
    engine::Ref<QuestConvoCharacter> character;
    engine::Ref<engine::SceneObject> namePlate;
    engine::Ref<engine::Text> name;
  };
  bool playConvoWithID(const std::string& convoID);
  void Advance();

  Side left_, right_;
  engine::Ref<engine::Button> nextSequenceButton_, nextSequenceBackgroundButton_;
  engine::Ref<engine::Text> nextSequenceButtonText_;
  std::string currentConvoPostClickEvent_, nextConvoID_;
  double convoStartTime_ = 0;
};

}  // namespace corvane
