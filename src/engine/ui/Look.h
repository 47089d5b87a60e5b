#pragma once

#include "engine/Geometry.h"

namespace engine::look {

// The plain look of everything that no template dresses otherwise.

inline constexpr Color Ground{22, 27, 38, 255};
inline constexpr Color Panel{34, 41, 57, 255};
inline constexpr Color Raised{52, 62, 84, 255};  // buttons, fields, cells
inline constexpr Color Accent{255, 179, 71, 255};
inline constexpr Color OnAccent{32, 24, 10, 255};
inline constexpr Color Ink{236, 240, 247, 255};
inline constexpr Color Faint{160, 170, 190, 255};
inline constexpr Color Shade{8, 10, 16, 190};  // over what a dialog covers

inline constexpr float SmallText = 22;
inline constexpr float BodyText = 28;
inline constexpr float TitleText = 40;
inline constexpr float TouchSize = 64;  // nothing that is tapped is smaller
inline constexpr float Corner = 12;
inline constexpr float Gap = 16;

}  // namespace engine::look
