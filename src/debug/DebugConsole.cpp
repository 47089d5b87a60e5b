/*
 * Writes log messages to a file and shows the newest ones in a panel that F12 or a message
 * toggles. TakeMessage only stores records and marks the text as outdated, while OnStep rebuilds
 * the text when the panel is open. Both use the mutex for the shared list, flags and file.
 */
#include "debug/DebugConsole.h"

#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "foundation/Clock.h"
#include "foundation/Culture.h"
#include "foundation/LocalTime.h"

namespace corvane {
namespace {

constexpr std::size_t mostLetters = 16000;

std::string Record(DateTime now, LogKind kind, std::string_view line) {
  // The code position comes before the message.
  const std::size_t place = std::min(line.find("  "), line.size());
  // "Main.cpp:12  Loaded" is split at the double space into position and message. Without one, the
  // whole line is the message.
  const std::string_view text = place < line.size() ? line.substr(place + 2) : line;
  return Culture::Current().Format("\n {0} {1} \n {2}\n {3}",
                                   {now, NameOf(kind), text, place < line.size() ? line.substr(0, place) : ""});
}

}  // namespace

void DebugConsole::Bind(engine::Binding& bind) {
  bind("panel", panel_);
  bind("debugText", debugText_);
  bind.Action("OnCloseClicked", [this] { panel_->SetActive(false); });
}

void DebugConsole::OnCreated() {
  const std::string path = engine::Files::DataFolder() / FILE_NAME;
  writer_.open(path);
  writer_ << "=============== Game started ================\n";
  log_ = ListenLocally([this](LogKind kind, std::string_view line) { TakeMessage(kind, line); });
  Logger::Log("Creating log file at " + path);
  Listen<ToggleDebugConsoleMessage>([this](const auto&) { Toggle(); });
}

void DebugConsole::OnDestroyed() {
  // Stops listening before the file is closed, so that later messages are not written to it.
  log_ = {};
  writer_ << "=============== Game Ends ================\n";
  writer_.close();
}

void DebugConsole::Toggle() { panel_->SetActive(!panel_->ActiveSelf()); }

void DebugConsole::TakeMessage(LogKind kind, std::string_view line) {
  std::string record = Record(LocalTime(Clock::UtcNow()), kind, line);
  const std::scoped_lock lock(mutex_);
  writer_ << record << '\n';
  // Ordinary messages wait for the next OnStep, so many of them share one flush.
  if (kind == LogKind::Log)
    textWaiting_ = true;
  else
    writer_.flush();  // the program may crash after it
  logMessagesList_.push_back(std::move(record));
  if (logMessagesList_.size() > MAXIMUM_MESSAGES) logMessagesList_.pop_front();
  isShown_ = false;
}

void DebugConsole::OnStep() {
  if (engine::Input::Current().WentDown(engine::Key::F12)) Toggle();
  std::unique_lock lock(mutex_);
  if (std::exchange(textWaiting_, false)) writer_.flush();
  // The flag is set only while the panel is open, so messages that arrive while it is hidden
  // appear once it opens.
  if (!panel_->ActiveSelf() || std::exchange(isShown_, true)) return;
  std::string text = NewestFirst();
  // Such a report would reach TakeMessage, which locks the same mutex.
  lock.unlock();  // showing the text may create new reports
  debugText_->SetText(std::move(text));
}

// The caller must hold the mutex.
std::string DebugConsole::NewestFirst() const {
  std::string text;
  for (auto record = logMessagesList_.rbegin(); record != logMessagesList_.rend(); ++record) {
    text += *record + '\n';
    // Checked after adding, so the newest record is included even if it exceeds the limit alone.
    if (text.size() > mostLetters) break;
  }
  return text;
}

}  // namespace corvane
