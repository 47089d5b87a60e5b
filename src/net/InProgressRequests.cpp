#include "net/InProgressRequests.h"

#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "protocol/MessageClass.h"

namespace corvane {
namespace {

bool IsOrDerives(const MessageClass* type, const MessageClass* from) {
  while (type && type != from) type = type->base;
  return type != nullptr;
}

void Finish(CommsManagerRequest& request, ResponseResult result, QxServerResponse* response = nullptr) {
  request.awaited.reset();
  try {
    if (const auto finish = std::exchange(request.finish, nullptr)) finish(result, response);
  } catch (const std::exception& error) {
    const std::string type(response ? response->QualifiedName() : request.expected->qualifiedName);
    if (response)
      Logger::Exception(error, "Exception in Message Response: " + type, Logger::LocalAndRemote,
                        {{"responseExceptionMessageType", type}});
    else
      Logger::Exception(error, "Exception in Message Timeout: ", Logger::LocalAndRemote,
                        {{"timeoutResponseType", type}});
  }
  request.shield.reset();
}

}  // namespace

void InProgressRequests::Add(std::shared_ptr<CommsManagerRequest> request) {
  while (nextRequestId_ == 0 || requests_.contains(nextRequestId_)) ++nextRequestId_;
  request->message->requestId = nextRequestId_;
  requests_.emplace(nextRequestId_++, std::move(request));
}

bool InProgressRequests::Answer(QxServerResponse& response) {
  const auto found = requests_.find(response.requestId);
  if (found == requests_.end()) return false;
  const auto request = std::move(found->second);
  requests_.erase(found);

  if (!request->expected || IsOrDerives(&response.GetClass(), request->expected)) {
    Finish(*request, ResponseResult::SUCCESS, &response);
  } else {
    Logger::Error("Exception in Message Response: " + std::string(response.QualifiedName()), Logger::LocalAndRemote,
                  {{"expected", std::string(request->expected->qualifiedName)}});
    Finish(*request, ResponseResult::FAILURE);
  }
  return true;
}

void InProgressRequests::Tick(double seconds) {
  for (const auto& request : All()) {
    if (!request->sent) continue;
    request->elapsed += seconds;
    if (request->elapsed < request->timeout) continue;
    requests_.erase(request->message->requestId);
    if (request->expected)
      Logger::Warning("Request timed out after " + ToText(request->timeout) + " seconds: Expected - { " +
                      std::string(request->expected->qualifiedName) + "}");
    Finish(*request, ResponseResult::FAILURE);
  }
}

void InProgressRequests::Cancel(bool sent) {
  for (const auto& request : All()) {
    if (request->sent != sent || requests_.erase(request->message->requestId) == 0) continue;
    Finish(*request, ResponseResult::CANCELLED);
  }
}

std::vector<std::shared_ptr<CommsManagerRequest>> InProgressRequests::All() const {
  std::vector<std::shared_ptr<CommsManagerRequest>> all;
  all.reserve(requests_.size());
  for (const auto& [id, request] : requests_) all.push_back(request);
  return all;
}

}  // namespace corvane
