#pragma once

#include <string>
#include <vector>

namespace corvane {
class JsonObject;
}

namespace corvane::content {

/// Stereo samples, 44,100 per second.
struct Recording {
  static constexpr int rate = 44100;
  std::vector<float> left, right;
};

/// Plays notes on a few synthesised instruments:
/// ```
/// { "tempo": 66, "loops": true, "room": 0.3,
///   "voices": [ { "instrument": "harp", "volume": 0.4, "side": -0.3, "step": 0.5,
///                 "notes": [ "A3 E4 A4 C5", "F3+A3+C4:2 - G#3" ] } ] }
/// ```
/// Notes follow one another. Each lasts one step, or the number of beats after the colon. "+" joins the notes of a
/// chord, and "-" is a rest. Line breaks have no meaning. Loops start with the echo of their end. Other scores fade for
/// "ringsOut" seconds after the last note. Throws FormatError if the score is invalid.
Recording PlayScore(const JsonObject& score);

/// Returns an Ogg Vorbis file.
std::string WriteVorbis(const Recording& recording);

}  // namespace corvane::content
