#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class HeroViewer;

/// A speaker: the figure of a hero with a speech bubble.
class QuestConvoCharacter final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Shows the hero without a speech bubble. A hero or an animation that is already shown continues.
  void Show(const std::string& heroKey, const std::string& animID);
  void Speak(const std::string& textToShow);
  void Hide();

 private:
  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<engine::SceneObject> speechBubble_;
  engine::Ref<engine::Text> spokenText_;
  std::string characterName_, animID_;
};

/// "NPCDialog": a conversation between two heroes. Each line is a row of the table "quest_convos" and names the next
/// one.
class QuestConvoDialogController final : public ScreenDialogController {
 public:
  /// Shows a conversation only once per run of the program, unless `force` is set.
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
