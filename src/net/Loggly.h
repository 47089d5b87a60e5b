#pragma once

#include "foundation/Logger.h"
#include "net/ReliableRequestProcessor.h"

namespace corvane {

class JsonObject;

/// Sends the logger's remote records to the log service.
class Loggly : public ReliableRequestProcessor {
 public:
  /// Takes the address of the service, such as "https://logs.example/bulk/", and the customer's key.
  Loggly(const std::string& service, const std::string& customerToken);
  ~Loggly() override;

  /// Adds or replaces facts in every record before it is stored. Must not add secrets, because records stay on the
  /// device and many people read them.
  std::function<void(JsonObject& record)> addAdditionalLogglyData;

 private:
  engine::WebRequest MakeRequest(const std::string& data) const override;
  std::string ToRequestData(const Logger::RemoteRecord& record) const;

  const std::string url_;
};

}  // namespace corvane
