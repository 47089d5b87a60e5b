#pragma once

#include "gamedata/Fields.h"

namespace corvane {

struct TutorialInstance;

/// An option that is on if the script gives any value, even "false".
struct TutorialFlag : std::string {
  using std::string::string;
  explicit operator bool() const { return !empty(); }
};

/// One command of a script. Its state during execution is in `TutorialInstance`.
struct TutorialCommandBase : Rule {
  enum class Outcome {
    Done,    ///< continue with the next command
    Blocks,  ///< wait until the command is released
    Again,   ///< something is missing; execute the command again in the next step
  };
  virtual Outcome Execute(TutorialInstance& run) const = 0;
  /// Called in every step while the command blocks. Returns true to continue. Time limits and releases from outside are
  /// handled elsewhere.
  virtual bool IsOver(TutorialInstance& /*run*/) const { return false; }
};
extern const Kinds<TutorialCommandBase> tutorialCommandKinds;

/// A script that guides the player through real screens and battles.
struct TutorialXML {
  static constexpr const char* XmlRoot = "tutorial";
  Rules<TutorialCommandBase> commands;
  void Describe(Fields& f) { f.List("commands", commands, tutorialCommandKinds); }
};

}  // namespace corvane
