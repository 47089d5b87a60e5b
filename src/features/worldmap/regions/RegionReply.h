#pragma once

#include <string>

#include "foundation/Logger.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

/// Returns false if the server refused something in a region or did not answer. The player is told why. `what`
/// completes the log's text "The server refused ...".
template <class Reply>
bool IsAccepted(const Reply& reply, const std::string& what) {
  if (reply && reply->success) return true;
  const std::string reason = reply ? reply->failReasonStr : "";
  Logger::Warning("The server refused " + what + ": " + reason, Logger::LocalAndRemote);
  if (reply)
    TellPlayer("worldmap_error", reason);
  else
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
  return false;
}

}  // namespace corvane
