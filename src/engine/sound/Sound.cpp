#include "engine/sound/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/Background.h"
#include "engine/Driver.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace engine {

namespace {

Sound* current = nullptr;

using Samples = std::shared_ptr<Mix_Chunk>;

// A fade closes this fraction of the remaining distance every tenth of a second.
constexpr double fadeEvery = 0.1;
constexpr float fadeOver = 0.2f;
constexpr float fadeOut = 0.1f;
constexpr float closeEnough = 0.01f;

void Approach(float& level, float target, float part) {
  level = std::abs(target - level) <= closeEnough ? target : level + (target - level) * part;
}

Samples Decode(std::span<const std::uint8_t> file) {
  const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> source(
      SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), SDL_RWclose);
  Mix_Chunk* const samples = Mix_LoadWAV_RW(source.get(), 0);
  if (!samples) throw corvane::FormatError(Mix_GetError());
  return {samples, Mix_FreeChunk};
}

/// Without an audio device, decode only the first moment of a track, because all of it takes long.
Samples OpenOnly(std::span<const std::uint8_t> file) {
  const std::unique_ptr<Mix_Music, void (*)(Mix_Music*)> music(
      Mix_LoadMUS_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1), Mix_FreeMusic);
  if (!music) throw corvane::FormatError(Mix_GetError());
  static std::uint8_t silence[4096];
  return {Mix_QuickLoad_RAW(silence, sizeof silence), Mix_FreeChunk};
}

double Seconds(const Mix_Chunk& samples) {
  int frequency = 0, channels = 0;
  Uint16 format = 0;
  Mix_QuerySpec(&frequency, &format, &channels);
  return double(samples.alen) / (double(frequency) * channels * (SDL_AUDIO_BITSIZE(format) / 8));
}

bool IsDone(const std::future<void>& work) {
  return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void ReportBroken(const SoundClip& clip, const std::string& error) {
  corvane::Logger::Error("Cannot play the sound " + clip.Name() + ": " + error);
}

}  // namespace

SoundClip::SoundClip(std::string name, std::span<const std::uint8_t> file, std::shared_ptr<const void> owner)
    : name_(std::move(name)), file_(file), owner_(std::move(owner)) {}

Sound::Sound(bool silent) : silent_(silent) {
  Driver& driver = Driver::Current();
  holds_ = {driver.OnStep(Phase::Update, [this] { Step(Driver::StepSeconds); }),
            driver.OnFocus([this](bool focused) { Pause(!focused); })};
  current = this;
}

Sound::~Sound() {
  current = nullptr;
  for (Player& player : players_) Stop(player);
  for (const std::future<void>& work : decoding_) work.wait();  // it would block after the device is closed
  if (!open_) return;
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

Sound& Sound::Current() {
  if (!current) throw corvane::NullError("Sound requires a frame driver");
  return *current;
}

void Sound::OpenDevice() {
  if (open_) return;
  if (silent_) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // otherwise SDL turns signals into window events
  const auto open = [] {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
      Mix_Init(MIX_INIT_OGG | MIX_INIT_MP3 | MIX_INIT_FLAC);  // before the first thread decodes
      if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0) return true;
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    return false;
  };
  open_ = !silent_ && open();
  if (!open_) {
    if (!silent_) corvane::Logger::Warning(std::string("Cannot open the sound device: ") + SDL_GetError());
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    open_ = open();
    if (!open_) throw corvane::Error(std::string("Cannot mix sound: ") + SDL_GetError());
  }
  Mix_AllocateChannels(musicPlayers + voices);
}

void Sound::PlayMusic(SoundClipPtr track) {
  OpenDevice();
  Player& next = players_[1 - main_];
  Stop(next);
  next.clip = std::move(track);
  fadingOver_ = true;
  fadingOut_ = false;
  if (silent_) return next.loaded.Set(Try(OpenOnly, *next.clip));
  AddWork(std::async(std::launch::async, [clip = next.clip, loaded = next.loaded, work = OutsideWork()]() mutable {
    const OutsideWork untilPosted = std::move(work);  // ends after posting, because the future keeps the lambda's data
    const Decoded result = Try(Decode, *clip);
    SDL_TLSCleanup();
    // Move everything, otherwise the future would keep the samples until the next track.
    Driver::Post([loaded = std::move(loaded), result = std::move(result)]() mutable { loaded.Set(result); });
  }));
}

void Sound::AddWork(std::future<void> work) {
  std::erase_if(decoding_, IsDone);
  decoding_.push_back(std::move(work));
}

Sound::Decoded Sound::Try(std::shared_ptr<Mix_Chunk> (*decode)(std::span<const std::uint8_t>), const SoundClip& clip) {
  try {
    return {decode(clip.file_), {}};
  } catch (const std::exception& error) {
    return {nullptr, error.what()};
  }
}

void Sound::FadeOutMusic() { fadingOut_ = true; }

Routine Sound::Prepare(SoundClipPtr clip) {
  if (clip->effect_) co_return;
  OpenDevice();
  const auto done = std::make_shared<std::promise<void>>();
  AddWork(done->get_future());
  const auto decode = [clip, done] {
    const Decoded result = Try(Decode, *clip);  // an error is reported when the effect is played
    done->set_value();
    return result.samples;
  };
  clip->effect_ = co_await InBackground(decode);
}

bool Sound::CanPlayEffect() const {
  return std::any_of(std::begin(busyFor_), std::end(busyFor_), [](double seconds) { return seconds <= 0; });
}

bool Sound::PlayEffect(const SoundClipPtr& clip) {
  if (paused_) return false;
  double* const voice = std::find_if(std::begin(busyFor_), std::end(busyFor_), [](double left) { return left <= 0; });
  if (voice == std::end(busyFor_)) return false;
  OpenDevice();
  try {
    if (!clip->effect_) clip->effect_ = Decode(clip->file_);
  } catch (const std::exception& error) {
    ReportBroken(*clip, error.what());
    return false;
  }
  const int channel = musicPlayers + static_cast<int>(voice - busyFor_);
  Mix_Volume(channel, int(std::lround(effectVolume_ * MIX_MAX_VOLUME)));
  Mix_PlayChannel(channel, clip->effect_.get(), 0);
  *voice = Seconds(*clip->effect_);
  return true;
}

void Sound::SetMusicVolume(float volume) {
  musicVolume_ = volume;
  ApplyVolumes();
}

std::vector<Sound::Track> Sound::Playing() const {
  std::vector<Track> tracks;
  for (const int player : {main_, 1 - main_})
    if (players_[player].samples) tracks.push_back(players_[player]);
  return tracks;
}

void Sound::Step(double seconds) {
  if (paused_) return;
  for (double& left : busyFor_) left = std::max(0.0, left - seconds);
  sinceFade_ += seconds;
  if (sinceFade_ < fadeEvery - 1e-6) return;
  sinceFade_ = 0;
  Fade();
}

void Sound::Fade() {
  Player &old = players_[main_], &next = players_[1 - main_];
  if (fadingOut_) {
    for (Player& player : players_) Approach(player.level, 0, fadeOut);
  } else if (fadingOver_ && (next.samples || StartNext())) {
    Approach(old.level, 0, fadeOver);
    Approach(next.level, 1, fadeOver);
    if (next.level == 1) {
      Stop(old);
      main_ = 1 - main_;
      fadingOver_ = false;
    }
  }
  ApplyVolumes();
}

/// Returns false while the next track is not ready.
bool Sound::StartNext() {
  Player& next = players_[1 - main_];
  if (!next.loaded.IsSet()) return false;
  next.samples = next.loaded.Get().samples;
  if (!next.samples) {
    ReportBroken(*next.clip, next.loaded.Get().error);
    fadingOver_ = false;
    return false;
  }
  Mix_Volume(1 - main_, 0);
  Mix_PlayChannel(1 - main_, next.samples.get(), -1);
  return true;
}

void Sound::Stop(Player& player) {
  if (player.samples) Mix_HaltChannel(static_cast<int>(&player - players_));
  player = {};
}

void Sound::ApplyVolumes() {
  if (!open_) return;
  for (int i = 0; i < musicPlayers; ++i)
    Mix_Volume(i, int(std::lround(players_[i].level * musicVolume_ * MIX_MAX_VOLUME)));
}

void Sound::Pause(bool pause) {
  paused_ = pause;
  if (!open_) return;
  pause ? Mix_Pause(-1) : Mix_Resume(-1);
}

}  // namespace engine
