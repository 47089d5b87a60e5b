#pragma once

#include <curl/curl.h>

#include <atomic>

#include "engine/web/Web.h"

namespace engine {

/// The state of a request. The main thread reads its progress. Everything else belongs to the worker until the reply is
/// complete.
struct WebCall::State {
  WebRequest request;
  Answer<WebReply> answer;
  std::function<void(const WebReply&)> whenDone;
  std::optional<OutsideWork> outside;

  std::atomic<std::uint64_t> received = 0;
  std::atomic<std::uint64_t> expected = 0;     // 0 if unknown
  std::atomic<const char*> stopped = nullptr;  // reason for an early end

  WebReply reply;
  std::string formText;
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, &curl_slist_free_all};
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{nullptr, &curl_easy_cleanup};

  /// Main thread only. The reply contains the data received so far.
  void Stop(const char* reason);
  /// Prepares the request. Returns an empty text, or the reason why it cannot be sent.
  std::string Prepare();
};

}  // namespace engine
