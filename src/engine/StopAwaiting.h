#pragma once

namespace engine {

/// Called by the other side if pending answers will take longer. Skipped time then no longer waits for them. Any
/// thread.
void StopAwaiting();

}  // namespace engine
