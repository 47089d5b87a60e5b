#pragma once

#include "gamedata/Fields.h"

namespace corvane {

struct TutorialInstance;

/// An option that is on as soon as a script writes anything there, also "false".
struct TutorialFlag : std::string {
  using std::string::string;
  explicit operator bool() const { return !empty(); }
};

/// One line of a script. What it needs while it runs lives in `TutorialInstance`.
struct TutorialCommandBase : Rule {
  enum class Outcome {
    Done,    ///< the next one follows
    Blocks,  ///< the script stays with it until it is released
    Again,   ///< something is not there yet: it is executed again in the next step
  };
  virtual Outcome Execute(TutorialInstance& run) const = 0;
  /// Asked in each step while it blocks. Time limits and what releases it from outside need no answer here.
  virtual bool IsOver(TutorialInstance& /*run*/) const { return false; }
};
extern const Kinds<TutorialCommandBase> tutorialCommandKinds;

/// A script that leads the player through the game's real screens and battles.
struct TutorialXML {
  static constexpr const char* XmlRoot = "tutorial";
  Rules<TutorialCommandBase> commands;
  void Describe(Fields& f) { f.List("commands", commands, tutorialCommandKinds); }
};

}  // namespace corvane
