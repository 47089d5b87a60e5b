#pragma once

#include <deque>
#include <fstream>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/Binding.h"
#include "engine/scene/Component.h"
#include "foundation/LocalLog.h"

namespace engine {
class Text;
}

namespace corvane {

/// Shows or hides the console.
struct ToggleDebugConsoleMessage : EventManagerEvent {};

/// Writes all log lines to a file, which helps after crashes, and shows the latest ones over the game. F12 or the debug
/// menu opens it.
class DebugConsole : public engine::Component {
 public:
  static constexpr std::size_t MAXIMUM_MESSAGES = 100;
  static constexpr const char* FILE_NAME = "corvane_game_log.txt";  ///< in the data folder

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDestroyed() override;

 private:
  void Toggle();
  void TakeMessage(LogKind kind, std::string_view line);  // called on any thread
  std::string NewestFirst() const;

  engine::Ref<engine::SceneObject> panel_;
  engine::Ref<engine::Text> debugText_;

  std::mutex mutex_;  // guards the members below
  std::ofstream writer_;
  std::deque<std::string> logMessagesList_;
  bool textWaiting_ = false;  // for the file
  bool isShown_ = false;      // true if the panel shows all lines
  Subscription log_;
};

}  // namespace corvane
