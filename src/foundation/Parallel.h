#pragma once

#include <functional>
#include <span>

namespace corvane {

/// Runs all jobs on the available cores, including this thread, and returns after the last one. Jobs must handle their
/// own errors.
void RunParallel(std::span<const std::function<void()>> jobs);

}  // namespace corvane
