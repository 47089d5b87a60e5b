/*
 * Posts a record, already turned into JSON text, to the tracking service and translates the reply
 * into the caller's optional callback.
 */
#include "services/TrackerClient.h"

#include "engine/web/Web.h"
#include "foundation/Logger.h"

namespace corvane {

void TrackerClient::Send(const char* method, std::string text, WhenDone whenDone) const {
  Logger::Log(std::string("Tracking ") + method);  // without data about the player
  engine::WebRequest request;
  request.method = engine::WebRequest::Method::Post;
  request.address = url_;
  // All reports share one address, so this header alone tells the service which kind it gets.
  request.headers = {{"server-method", method}};
  request.body = std::move(text);
  engine::Web::Send(std::move(request), [whenDone = std::move(whenDone)](const engine::WebReply& reply) {
    if (!whenDone) return;
    if (reply.Succeeded()) return whenDone(std::nullopt);
    // Without a network error the status is the only explanation, such as "status 503".
    whenDone(reply.NetworkError() ? reply.error : "status " + std::to_string(reply.status));
  });
}

}  // namespace corvane
