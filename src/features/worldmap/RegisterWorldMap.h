#pragma once

namespace corvane {

/// Screens and parts of the world map, and what it does about notifications.
void RegisterWorldMap();

}  // namespace corvane
