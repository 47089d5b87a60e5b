#pragma once

#include "foundation/Logger.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

/// Returns false if the server refused a request or did not answer. The player is told why, and a refusal is logged
/// unless `whatFailed` is null.
template <class Reply>
bool IsGranted(const Reply& reply, const char* whatFailed) {
  if (!reply) {
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
    return false;
  }
  if (reply->success) return true;
  TellPlayer("refusal_title", reply->failReasonStr);
  if (whatFailed) Logger::Error(whatFailed, Logger::LocalAndRemote, {{"failReasonStr", reply->failReasonStr}});
  return false;
}

}  // namespace corvane
