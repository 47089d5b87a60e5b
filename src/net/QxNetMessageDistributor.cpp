#include "net/QxNetMessageDistributor.h"

#include "foundation/Logger.h"
#include "protocol/base.h"

namespace corvane {

bool QxNetMessageDistributor::Distribute(const QxNetMessageBase& message) {
  const auto found = listeners_.find(message.TypeId());
  return found != listeners_.end() && found->second.Call(message);
}

void QxNetMessageDistributor::ReportUnheard(const QxNetMessageBase& message) {
  std::string name(message.QualifiedName());
  name.erase(0, name.rfind('.') + 1);
  const auto* response = dynamic_cast<const QxServerResponse*>(&message);
  if (!response)
    Logger::Warning("Unhandled message from server: " + name + "\n" + message.ToString());
  else if (response->requestId == 0)
    Logger::Error("Got a QxServerResponse with a request id of 0. Need to fix server", Logger::LocalAndRemote,
                  {{"msg_type", name}});
  else
    Logger::Warning(
        "Unhandled response from server", Logger::LocalOnly,
        {{"type", name}, {"request_id", std::to_string(response->requestId)}, {"msg_body", message.ToString()}});
}

}  // namespace corvane
