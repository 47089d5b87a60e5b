#pragma once

namespace engine {

/// What is awaited from outside now will not come soon, as who answers knows: skipped time doesn't wait for it any more.
/// Any thread.
void StopAwaiting();

}  // namespace engine
