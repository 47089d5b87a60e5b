#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Routine.h"

struct Mix_Chunk;

namespace engine {

/// A sound file in the format Ogg Vorbis, MP3, FLAC or WAV.
class SoundClip {
 public:
  /// `owner` keeps the bytes valid.
  SoundClip(std::string name, std::span<const std::uint8_t> file, std::shared_ptr<const void> owner);
  const std::string& Name() const { return name_; }

 private:
  friend class Sound;
  std::string name_;
  std::span<const std::uint8_t> file_;
  std::shared_ptr<const void> owner_;
  std::shared_ptr<Mix_Chunk> effect_;  // decoded effect; music would be too large
};
using SoundClipPtr = std::shared_ptr<SoundClip>;

/// Plays one music track and short effects. Works silently without an audio device. Pauses in the background.
class Sound {
 public:
  /// `silent` is for programs without a window.
  explicit Sound(bool silent);
  ~Sound();
  static Sound& Current();

  /// Fades to this track and repeats it. If it cannot be played, logs that and continues the old one.
  void PlayMusic(SoundClipPtr track);
  void FadeOutMusic();
  /// Decodes an effect on a worker thread. Otherwise its first use takes up to 15 ms.
  Routine Prepare(SoundClipPtr clip);
  /// Returns false if too many effects are playing, the sound is damaged or the game is in the background.
  bool PlayEffect(const SoundClipPtr& clip);
  bool CanPlayEffect() const;

  // Volumes from 0 to 1. A new effect volume applies only to later effects.
  void SetMusicVolume(float volume);
  void SetEffectVolume(float volume) { effectVolume_ = volume; }

  /// The tracks that are currently heard, newest last, with the progress of their fade from 0 to 1.
  struct Track {
    SoundClipPtr clip;
    float level = 0;
  };
  std::vector<Track> Playing() const;

 private:
  struct Decoded {
    std::shared_ptr<Mix_Chunk> samples;
    std::string error;
  };
  struct Player : Track {
    Answer<Decoded> loaded;
    std::shared_ptr<Mix_Chunk> samples;
  };
  static Decoded Try(std::shared_ptr<Mix_Chunk> (*decode)(std::span<const std::uint8_t>), const SoundClip& clip);
  void OpenDevice();
  void AddWork(std::future<void> work);
  void Step(double seconds);
  void Fade();
  bool StartNext();
  void Stop(Player& player);
  void ApplyVolumes();
  void Pause(bool pause);

  static constexpr int musicPlayers = 2;
  static constexpr int voices = 8;

  bool silent_;
  bool open_ = false;
  bool paused_ = false;
  float musicVolume_ = 1;
  float effectVolume_ = 1;
  Player players_[musicPlayers];
  std::vector<std::future<void>> decoding_;  // work that uses the device
  int main_ = 0;                             // index of the current player; the other one takes the next track
  bool fadingOver_ = false;
  bool fadingOut_ = false;
  double sinceFade_ = 0;
  double busyFor_[voices] = {};
  std::vector<std::shared_ptr<void>> holds_;
};

}  // namespace engine
