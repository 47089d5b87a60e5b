#pragma once

#include <curl/curl.h>

#include <atomic>

#include "engine/web/Web.h"

namespace engine {

/// One request with all that belongs to it. The main thread asks for its progress; the rest is the worker's until the
/// reply has been handed over.
struct WebCall::State {
  WebRequest request;
  Answer<WebReply> answer;
  std::function<void(const WebReply&)> whenDone;
  std::optional<OutsideWork> outside;

  std::atomic<std::uint64_t> received = 0;
  std::atomic<std::uint64_t> expected = 0;     // 0 while unknown
  std::atomic<const char*> stopped = nullptr;  // why it shall end early

  WebReply reply;
  std::string formText;
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, &curl_slist_free_all};
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{nullptr, &curl_easy_cleanup};

  /// Main thread. The worker hands over what there is so far.
  void Stop(const char* reason);
  /// Makes the handle ready. An empty text, or why the request cannot be sent.
  std::string Prepare();
};

}  // namespace engine
