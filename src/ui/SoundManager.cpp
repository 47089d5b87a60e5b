#include "ui/SoundManager.h"

#include <algorithm>

#include "assets/Assets.h"
#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Control.h"
#include "engine/ui/Toggle.h"
#include "foundation/Logger.h"

namespace corvane {

using engine::Preferences;
using engine::Sound;

namespace {

constexpr const char* musicVolume = "music_volume";
constexpr const char* effectVolume = "sfx_volume";
constexpr float volumeAtFirst = 0.5f;

}  // namespace

engine::Ref<SoundManager> SoundManager::instance;

void SoundManager::OnCreated() {
  instance = this;
  changeMusicVolume(getMusicVolume(), false);
  changeSFXVolume(getSFXVolume(), false);
  engine::Control::SetSoundPlayer(Bound(this, [this](const std::string& sound) { PlayBuiltIn(sound); }));
}

float SoundManager::getMusicVolume() const { return Preferences::GetFloat(musicVolume, volumeAtFirst); }
float SoundManager::getSFXVolume() const { return Preferences::GetFloat(effectVolume, volumeAtFirst); }

void SoundManager::changeMusicVolume(float vol, bool save) {
  Sound::Current().SetMusicVolume(vol);
  if (save) Preferences::SetFloat(musicVolume, vol);
}

void SoundManager::changeSFXVolume(float vol, bool save) {
  Sound::Current().SetEffectVolume(vol);
  if (save) Preferences::SetFloat(effectVolume, vol);
}

void SoundManager::changeMusicTrack(const std::string& assetName) {
  loadingTrack_.Stop();  // a track that is still loading must not replace this one
  if (assetName.empty())
    Sound::Current().FadeOutMusic();
  else
    loadingTrack_ = Run(LoadTrack(assetName));
}

engine::Routine SoundManager::LoadTrack(std::string assetName) {
  // The network may come back, but the track may not exist.
  for (double pause = 10;; pause = std::min(2 * pause, 300.0)) {
    const auto track = co_await Assets::Load<engine::SoundClipPtr>("music", assetName).Arrived();
    if (track) co_return Sound::Current().PlayMusic(track.asset);
    Logger::Error("missing audio clip", Logger::LocalAndRemote, {{"assetname", assetName}});
    co_await engine::RealSeconds(pause);
  }
}

void SoundManager::PlaySFX(const engine::SoundClipPtr& clip) {
  if (clip) Sound::Current().PlayEffect(clip);
}

void SoundManager::PlaySFX(std::string assetBundleName, std::string assetname) {
  if (Sound::Current().CanPlayEffect()) Run(LoadEffect(std::move(assetBundleName), std::move(assetname)));
}

void SoundManager::PlaySFX(std::string_view path) { PlaySFX("sfx", std::string(path.substr(path.rfind('\\') + 1))); }

engine::Routine SoundManager::LoadEffect(std::string assetBundleName, std::string assetname) {
  constexpr double patience = 0.1;
  const double asked = engine::Driver::Current().UnscaledTime();
  const auto effect = co_await Assets::Load<engine::SoundClipPtr>(assetBundleName, assetname).Arrived();
  if (effect) co_await Sound::Current().Prepare(effect.asset);
  if (!effect)
    Logger::Warning("Unable to play sfx with path: " + assetname);
  else if (engine::Driver::Current().UnscaledTime() - asked < patience)
    PlaySFX(effect.asset);
}

void SoundManager::PlayBuiltIn(const std::string& name) {
  const auto [known, isNew] = builtIn_.try_emplace(name);
  if (isNew) {
    const AssetData data = Assets::ReadBuiltIn("sounds/" + name);
    if (data)
      known->second = std::make_shared<engine::SoundClip>(name, data.Bytes(), data.Owner());
    else
      Logger::Warning("Unable to play sfx with path: " + name);
  }
  PlaySFX(known->second);
}

// --- for templates ---

void PlaySoundEffect::Bind(engine::Binding& bind) {
  bind.Value("clipToPlay", clipToPlay);
  bind.Value("playOnStart", playOnStart);
  bind.Value("playOnDestroy", playOnDestroy);
  bind.Value("playValue", playValue, true);
}

void PlaySoundEffect::OnCreated() {
  if (auto* toggle = Object().Get<engine::Toggle>()) toggle->onChanged.Add([this](bool value) { play(value); });
}

void PlaySoundEffect::OnStarted() {
  if (playOnStart) play();
}

void PlaySoundEffect::OnDestroyed() {
  if (playOnDestroy) play();
}

void PlaySoundEffect::play() const {
  if (SoundManager::instance && !clipToPlay.empty()) SoundManager::instance->PlayBuiltIn(clipToPlay);
}

void PlaySoundEffect::play(bool value) const {
  if (value == playValue) play();
}

}  // namespace corvane
