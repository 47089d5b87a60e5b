#pragma once

#include "foundation/Logger.h"
#include "net/ReliableRequestProcessor.h"

namespace corvane {

class JsonObject;

/// Sends the logger's remote records to the log service, from the day it is made.
class Loggly : public ReliableRequestProcessor {
 public:
  /// Both are settings: where the service takes records, "https://logs.example/bulk/", and the customer's key there.
  Loggly(const std::string& service, const std::string& customerToken);
  ~Loggly() override;

  /// May add facts to every record, or replace one of ours, before it is stored. No secrets: the records are kept on
  /// the device and read by many.
  std::function<void(JsonObject& record)> addAdditionalLogglyData;

 private:
  engine::WebRequest MakeRequest(const std::string& data) const override;
  std::string ToRequestData(const Logger::RemoteRecord& record) const;

  const std::string url_;
};

}  // namespace corvane
