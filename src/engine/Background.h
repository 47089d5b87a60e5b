#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "engine/Routine.h"

namespace engine {

namespace detail {

/// Runs `work` on another thread, then `done` on the main thread.
void RunInBackground(std::function<void()> work, std::function<void()> done);

template <class T>
struct WorkWait final : Wait {
  struct Outcome {
    std::optional<T> value;
    std::exception_ptr error;
    bool done = false;
  };
  bool Ready() override {
    if (outcome->done) error = outcome->error;
    return outcome->done;
  }
  bool AtOnce() override { return Ready(); }
  T Result() { return *std::move(outcome->value); }

  std::shared_ptr<Outcome> outcome = std::make_shared<Outcome>();
};

}  // namespace detail

/// Runs slow work on another thread. A routine can await the result or the error:
///
///   const auto read = [png] { return ReadImage(png.Bytes()); };
///   const Pixels pixels = co_await InBackground(read);
///
/// The work may continue after its caller is gone, so it must own its data.
template <class Work>
auto InBackground(const Work& work) {
  detail::WorkWait<std::invoke_result_t<Work>> wait;
  detail::RunInBackground(
      [outcome = wait.outcome, work] {
        try {
          outcome->value = work();
        } catch (...) {
          outcome->error = std::current_exception();
        }
      },
      [outcome = wait.outcome] { outcome->done = true; });
  return Awaited(std::move(wait));
}

/// Frees memory in the background, because large pictures take 20 ms.
template <class T>
void FreeInBackground(T owned) {
  detail::RunInBackground([kept = std::make_shared<T>(std::move(owned))] { *kept = T(); }, [] {});
}

}  // namespace engine
