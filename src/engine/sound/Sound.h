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

/// A sound as its file holds it: Ogg Vorbis, MP3, FLAC, WAV.
class SoundClip {
 public:
  /// `owner` keeps the bytes readable.
  SoundClip(std::string name, std::span<const std::uint8_t> file, std::shared_ptr<const void> owner);
  const std::string& Name() const { return name_; }

 private:
  friend class Sound;
  std::string name_;
  std::span<const std::uint8_t> file_;
  std::shared_ptr<const void> owner_;
  std::shared_ptr<Mix_Chunk> effect_;  // ready to play; music would be too large to keep
};
using SoundClipPtr = std::shared_ptr<SoundClip>;

/// Plays one track of music and short effects over it. Without an audio device all goes on silently. Pauses while the
/// player looks elsewhere.
class Sound {
 public:
  /// Off screen nothing is heard.
  explicit Sound(bool silent);
  ~Sound();
  static Sound& Current();

  /// Fades over to this track, which then repeats. What cannot be played is logged, and the old track goes on.
  void PlayMusic(SoundClipPtr track);
  void FadeOutMusic();
  /// Lets a worker decode an effect, which else happens when it is first played and takes up to 15 ms.
  Routine Prepare(SoundClipPtr clip);
  /// False when too many play already, or the sound is broken.
  bool PlayEffect(const SoundClipPtr& clip);
  bool CanPlayEffect() const;

  // From 0 to 1. The one of the effects holds for those that begin later.
  void SetMusicVolume(float volume);
  void SetEffectVolume(float volume) { effectVolume_ = volume; }

  /// What is heard of the music, the newest last, and how loud each track is on its way between 0 and 1.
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
  std::vector<std::future<void>> decoding_;
  int main_ = 0;  // the player that the other one takes over from
  bool fadingOver_ = false;
  bool fadingOut_ = false;
  double sinceFade_ = 0;
  double busyFor_[voices] = {};
  std::vector<std::shared_ptr<void>> holds_;
};

}  // namespace engine
