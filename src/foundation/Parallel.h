#pragma once

#include <functional>
#include <span>

namespace corvane {

/// Runs all jobs, on as many threads as the machine serves at once, this one among them; returns when the last has
/// ended. Errors are the jobs' own affair.
void RunParallel(std::span<const std::function<void()>> jobs);

}  // namespace corvane
