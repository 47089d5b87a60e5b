#pragma once

#include <string>
#include <vector>

namespace corvane {
class JsonObject;
}

namespace corvane::content {

/// Samples of both ears, 44,100 a second.
struct Recording {
  static constexpr int rate = 44100;
  std::vector<float> left, right;
};

/// Plays notes on a few instruments made here:
/// ```
/// { "tempo": 66, "loops": true, "room": 0.3,
///   "voices": [ { "instrument": "harp", "volume": 0.4, "side": -0.3, "step": 0.5,
///                 "notes": [ "A3 E4 A4 C5", "F3+A3+C4:2 - G#3" ] } ] }
/// ```
/// Notes follow each other, one step long or as many beats as stand behind the colon; "+" joins a chord and "-" is a
/// rest. Line breaks mean nothing. What loops begins in the sounds of its end; what does not fades for as many seconds as
/// "ringsOut" says behind its last note. Throws FormatError.
Recording PlayScore(const JsonObject& score);

/// As the file of a player: Ogg Vorbis.
std::string WriteVorbis(const Recording& recording);

}  // namespace corvane::content
