#include "content/packer/Score.h"

#include <random>

#include "foundation/Errors.h"
#include "foundation/Json.h"
#include "foundation/TextTools.h"

namespace corvane::content {
namespace {

constexpr float rate = Recording::rate;

/// Exact enough for sounds and much faster than the standard function. 1 is a full turn.
float Sine(float turns) {
  if (turns > 0.5f) turns -= 1;
  const float bow = 8 * turns - 16 * turns * std::abs(turns);
  return 0.225f * (bow * std::abs(bow) - bow) + bow;
}

/// An overtone and the seconds until it has faded to a third; 0 lasts as long as the note.
struct Partial {
  float ratio = 1, level = 0, fade = 0;
};

struct Instrument {
  std::string_view name;
  std::vector<Partial> partials;
  float attack = 0.004f, release = 0.1f;  // seconds for the start and the end of a note
  float vibrato = 0;                      // fraction of the pitch
  float fall = 0;                         // factor for the initial pitch
  Partial noise = {};                     // its ratio is the brightness from 0 to 1
};

const Instrument instruments[] = {
    {"harp", {{1, 0.6f, 0.9f}, {2, 0.3f, 0.6f}, {3, 0.14f, 0.4f}, {4, 0.07f, 0.25f}, {6, 0.03f, 0.12f}}, 0.004f, 4},
    {"bell",
     {{1, 0.5f, 0.9f}, {2, 0.22f, 0.7f}, {2.76f, 0.2f, 0.4f}, {5.4f, 0.1f, 0.2f}, {8.9f, 0.04f, 0.1f}},
     0.002f,
     4},
    {"wood", {{1, 0.7f, 0.02f}, {2.6f, 0.3f, 0.01f}}, 0.001f, 0.05f, 0, 0.3f, {0.5f, 0.12f, 0.004f}},
    {"strings", {{0.997f, 0.3f}, {1.003f, 0.3f}, {2.002f, 0.16f}, {2.996f, 0.1f}, {4.01f, 0.05f}}, 0.7f, 1.1f},
    {"viola", {{1, 0.4f, 0.5f}, {2, 0.3f, 0.4f}, {3, 0.2f, 0.3f}, {4, 0.12f, 0.2f}, {5, 0.06f, 0.2f}}, 0.012f, 0.08f},
    {"flute", {{1, 0.6f}, {2, 0.12f}, {3, 0.05f}}, 0.09f, 0.25f, 0.004f, 0, {0.35f, 0.02f}},
    {"horn", {{1, 0.5f}, {2, 0.34f}, {3, 0.2f}, {4, 0.1f}, {5, 0.05f}}, 0.05f, 0.2f, 0.002f},
    {"bass", {{1, 0.8f, 1.6f}, {2, 0.2f, 0.7f}, {3, 0.05f, 0.3f}}, 0.02f, 0.3f},
    {"drum", {{1, 0.9f, 0.16f}, {1.6f, 0.3f, 0.07f}}, 0.001f, 1, 0, 1.2f, {0.25f, 0.25f, 0.02f}},
    {"breath", {}, 0.05f, 0.2f, 0, 0, {0.3f, 0.8f, 0.07f}},
};

const Instrument& Named(const std::string& name) {
  for (const Instrument& instrument : instruments)
    if (instrument.name == name) return instrument;
  throw FormatError("There is no instrument '" + name + "'");
}

void Advance(float& phase, float step) {
  phase += step;
  if (phase >= 1) phase -= 1;
}

/// Returns the frequency of a note such as "A4" (440 Hz), "G#3" or "Bb3".
float PitchOf(std::string_view note) {
  constexpr std::string_view letters = "C D EF G A B";
  const std::size_t letter = note.empty() ? letters.npos : letters.find(note[0]);
  const bool shifted = note.size() == 3 && (note[1] == '#' || note[1] == 'b');
  const int octave = note.empty() ? -1 : note.back() - '0';
  if (letter == letters.npos || note[0] == ' ' || (note.size() != 2 && !shifted) || octave < 0 || octave > 9)
    throw FormatError("'" + std::string(note) + "' is not a note");
  const int halfTones = static_cast<int>(letter) + (shifted ? (note[1] == '#' ? 1 : -1) : 0) + 12 * octave - 57;
  return 440 * std::exp2(static_cast<float>(halfTones) / 12);
}

struct Note {
  float pitch, start, length;  // in Hz and seconds
};

class Player {
 public:
  Player(float seconds, float ringsOut, bool loops)
      : length_(static_cast<std::size_t>((seconds + ringsOut) * rate)),
        fading_(static_cast<std::size_t>(std::max(ringsOut, 0.03f) * rate)),
        loops_(loops) {
    left_.resize(length_);
    right_.resize(length_);
  }

  void Play(const Instrument& instrument, const Note& note, float volume, float side) {
    sound_.clear();
    for (const Partial& partial : instrument.partials) AddTone(instrument, note, partial);
    if (instrument.noise.level > 0) AddNoise(instrument, note);
    const auto start = static_cast<std::size_t>(note.start * rate);
    for (std::size_t i = 0; i < sound_.size(); ++i) {
      std::size_t at = start + i;
      if (loops_) at %= length_;
      if (at >= length_) break;
      left_[at] += sound_[i] * volume * std::min(1.0f, 1 - side);
      right_[at] += sound_[i] * volume * std::min(1.0f, 1 + side);
    }
  }

  /// Adds the echo of a room. In loops, the echo of the end also sounds at the start.
  Recording Finish(float room) {
    Recording result{left_, right_};
    if (room > 0) {
      AddEcho(left_, result.left, room, 0);
      AddEcho(right_, result.right, room, 23);  // a different delay for the right ear
    }
    float peak = 0.001f;
    for (const auto* ear : {&result.left, &result.right})
      for (const float sample : *ear) peak = std::max(peak, std::abs(sample));
    for (auto* ear : {&result.left, &result.right})
      for (std::size_t i = 0; i < ear->size(); ++i) {
        const std::size_t left = loops_ ? fading_ : std::min(fading_, ear->size() - i);  // an abrupt end would click
        (*ear)[i] *= 0.8f / peak * static_cast<float>(left) / static_cast<float>(fading_);
      }
    return result;
  }

 private:
  /// The volume of a note, sample by sample.
  class Loudness {
   public:
    Loudness(const Instrument& instrument, const Note& note, const Partial& partial)
        : level_(partial.level),
          fading_(partial.fade > 0 ? std::exp(-1 / (partial.fade * rate)) : 1),
          attack_(instrument.attack * rate),
          hold_(note.length * rate),
          release_(instrument.release * rate),
          length_(std::min(hold_ + release_, partial.fade > 0 ? partial.fade * 7 * rate : 1e9f)) {}
    std::size_t Length() const { return static_cast<std::size_t>(length_); }
    float Next() {
      level_ *= fading_;
      const float at = at_++;
      return level_ * std::min({1.0f, at / attack_, 1 - (at - hold_) / release_});
    }

   private:
    float level_, fading_, attack_, hold_, release_, length_;
    float at_ = 0;
  };

  void AddTone(const Instrument& instrument, const Note& note, const Partial& partial) {
    Loudness loudness(instrument, note, partial);
    if (sound_.size() < loudness.Length()) sound_.resize(loudness.Length());
    const float step = note.pitch * partial.ratio / rate;
    if (step > 0.45f) return;  // above the highest frequency of the file
    float phase = 0, swayed = 0, higher = instrument.fall;
    for (std::size_t i = 0; i < loudness.Length(); ++i) {
      Advance(swayed, 5 / rate);
      Advance(phase, step * (1 + higher + instrument.vibrato * Sine(swayed)));
      higher *= 0.9985f;
      sound_[i] += loudness.Next() * Sine(phase);
    }
  }

  void AddNoise(const Instrument& instrument, const Note& note) {
    Loudness loudness(instrument, note, instrument.noise);
    if (sound_.size() < loudness.Length()) sound_.resize(loudness.Length());
    float smooth = 0;
    for (std::size_t i = 0; i < loudness.Length(); ++i) {
      const float white = static_cast<float>(random_()) / static_cast<float>(random_.max()) * 2 - 1;
      smooth += (white - smooth) * instrument.noise.ratio;
      sound_[i] += loudness.Next() * smooth;
    }
  }

  /// A reverb of several feedback loops with different lengths and two filters.
  void AddEcho(const std::vector<float>& dry, std::vector<float>& wet, float room, std::size_t apart) const {
    struct Ring {
      std::vector<float> samples;
      float dull = 0;
      std::size_t at = 0;
    };
    std::vector<Ring> rings, blurs;
    for (const std::size_t length : {1557, 1617, 1491, 1422, 1277, 1356})
      rings.push_back({std::vector<float>(length + apart)});
    for (const std::size_t length : {225, 556}) blurs.push_back({std::vector<float>(length + apart)});
    for (int round = loops_ ? 0 : 1; round < 2; ++round)
      for (std::size_t i = 0; i < dry.size(); ++i) {
        float echo = 0;
        for (Ring& ring : rings) {
          float& sample = ring.samples[ring.at];
          echo += sample;
          ring.dull += (sample - ring.dull) * 0.6f;
          sample = dry[i] + ring.dull * 0.84f;
          if (++ring.at == ring.samples.size()) ring.at = 0;
        }
        for (Ring& blur : blurs) {
          float& sample = blur.samples[blur.at];
          const float before = sample;
          sample = echo + before * 0.5f;
          echo = before - echo * 0.5f;
          if (++blur.at == blur.samples.size()) blur.at = 0;
        }
        if (round == 1) wet[i] += echo * room / 6;
      }
  }

  std::size_t length_, fading_;
  bool loops_;
  std::vector<float> left_, right_, sound_;
  std::minstd_rand random_;
};

struct Voice {
  const Instrument* instrument;
  float volume, side;
  std::vector<Note> notes;
  float length = 0;  // seconds
};

Voice ReadVoice(const JsonObject& data, float beat) {
  Voice voice{&Named(data.Get<std::string>("instrument")), data.Get("volume", 0.5f), data.Get("side", 0.0f), {}};
  const float step = data.Get("step", 1.0f);
  for (const std::string& line : data.GetList<std::string>("notes"))
    for (const std::string_view token : Split(line, ' ')) {
      const std::size_t colon = std::min(token.find(':'), token.size());
      const float beats = colon < token.size() ? std::stof(std::string(token.substr(colon + 1))) : step;
      const std::string_view tones = token.substr(0, colon);
      if (tones != "-")
        for (const std::string_view tone : Split(tones, '+'))
          voice.notes.push_back({PitchOf(tone), voice.length, beats * beat});
      voice.length += beats * beat;
    }
  return voice;
}

}  // namespace

Recording PlayScore(const JsonObject& score) {
  const float beat = 60 / score.Get("tempo", 60.0f);
  const bool loops = score.Get("loops", false);
  std::vector<Voice> voices;
  float length = 0;
  for (const JsonValue& data : score.GetArray("voices")) {
    if (!data.AsObject()) throw FormatError("A voice must be an object");
    voices.push_back(ReadVoice(*data.AsObject(), beat));
    length = std::max(length, voices.back().length);
  }
  for (const Voice& voice : voices)
    if (loops && std::abs(voice.length - length) > beat / 100)
      throw FormatError("The " + std::string(voice.instrument->name) + " plays " + std::to_string(voice.length / beat) +
                        " of " + std::to_string(length / beat) + " beats");
  Player player(length, loops ? 0 : score.Get("ringsOut", 0.0f), loops);
  for (const Voice& voice : voices)
    for (const Note& note : voice.notes) player.Play(*voice.instrument, note, voice.volume, voice.side);
  return player.Finish(score.Get("room", 0.0f));
}

}  // namespace corvane::content
