#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "engine/Routine.h"

namespace engine {

namespace detail {

/// Both run one after the other: the work on another thread, then `done` on the main thread.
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

/// Begins work that would hold up a frame on another thread. A routine awaits its result, or its error:
///
///   const auto read = [png] { return ReadImage(png.Bytes()); };
///   const Pixels pixels = co_await InBackground(read);
///
/// What the work uses must live as long as it runs, also when nobody awaits it any more: give it copies.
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

/// The system needs 20 ms to take back the memory of large pictures.
template <class T>
void FreeInBackground(T owned) {
  detail::RunInBackground([kept = std::make_shared<T>(std::move(owned))] { *kept = T(); }, [] {});
}

}  // namespace engine
