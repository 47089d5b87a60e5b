/*
 * Holds the dialogs in use, and provides basic ones that write to the log instead of showing
 * anything.
 */
#include "session/Dialogs.h"

#include "foundation/Logger.h"

namespace corvane {
namespace {

// Created on first use, so it works even during the start of other static objects.
std::shared_ptr<Dialogs>& Shown() {
  static std::shared_ptr<Dialogs> shown = std::make_shared<Dialogs>();
  return shown;
}

}  // namespace

Dialogs& Dialogs::Current() { return *Shown(); }

// Null restores the basic dialogs, so Current always has an object to return. References obtained
// earlier may dangle after the exchange.
void Dialogs::SetCurrent(std::shared_ptr<Dialogs> dialogs) {
  Shown() = dialogs ? std::move(dialogs) : std::make_shared<Dialogs>();
}

void Dialogs::PresentBasicConnectionErrorDialog(const std::string& errorCode, bool) {
  Logger::Error("Connection error", Logger::LocalAndRemote, {{"errorCode", errorCode}});
}

void Dialogs::PresentMessage(const std::string& title, const std::string& message) {
  Logger::Log(title + ": " + message);
}

}  // namespace corvane
