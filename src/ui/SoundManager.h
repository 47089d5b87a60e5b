#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

namespace corvane {

/// Music and effects by name, as loud as the player wants them.
class SoundManager : public engine::Component {
 public:
  /// Of interface effects; those that battles play by path are in "sfx".
  static constexpr const char* UI_SFX_BUNDLE = "ui-downloadedsfx";
  static engine::Ref<SoundManager> instance;

  void OnCreated() override;

  /// As they are stored.
  float getMusicVolume() const;
  float getSFXVolume() const;
  void changeMusicVolume(float vol, bool save);
  void changeSFXVolume(float vol, bool save);

  /// Fades over to that track of the bundle "music"; an empty name fades to silence.
  void changeMusicTrack(const std::string& assetName);

  // Effects are dropped when too many play already, and when they arrive too late.
  void PlaySFX(const engine::SoundClipPtr& clip);
  void PlaySFX(std::string assetBundleName, std::string assetname);
  /// "folder\name"
  void PlaySFX(std::string_view path);
  /// One that ships with the program: "tap", "confirm", "error", "page", "reward".
  void PlayBuiltIn(const std::string& name);

 private:
  engine::Routine LoadTrack(std::string assetName);
  engine::Routine LoadEffect(std::string assetBundleName, std::string assetname);

  engine::RoutineHandle loadingTrack_;
  std::map<std::string, engine::SoundClipPtr> builtIn_;
};

/// Plays an effect that ships with the program when its object comes or goes, or when its toggle turns to `playValue`.
class PlaySoundEffect : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

  void play() const;
  void play(bool value) const;

 private:
  std::string clipToPlay;
  bool playOnStart = false;
  bool playOnDestroy = false;
  bool playValue = true;
};

}  // namespace corvane
