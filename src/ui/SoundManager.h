#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

namespace corvane {

/// Plays music and effects by name with the player's volumes.
class SoundManager : public engine::Component {
 public:
  /// The bundle of interface sounds. Sounds of battles are in "sfx".
  static constexpr const char* UI_SFX_BUNDLE = "ui-downloadedsfx";
  static engine::Ref<SoundManager> instance;

  void OnCreated() override;

  /// Returns the stored volume.
  float getMusicVolume() const;
  float getSFXVolume() const;
  void changeMusicVolume(float vol, bool save);
  void changeSFXVolume(float vol, bool save);

  /// Fades to this track of the bundle "music", or to silence for an empty name.
  void changeMusicTrack(const std::string& assetName);

  // Effects are skipped if too many are playing or if they are loaded too late.
  void PlaySFX(const engine::SoundClipPtr& clip);
  void PlaySFX(std::string assetBundleName, std::string assetname);
  /// Takes "folder\name".
  void PlaySFX(std::string_view path);
  /// Plays a built-in effect: "tap", "confirm", "error", "page" or "reward".
  void PlayBuiltIn(const std::string& name);

 private:
  engine::Routine LoadTrack(std::string assetName);
  engine::Routine LoadEffect(std::string assetBundleName, std::string assetname);

  engine::RoutineHandle loadingTrack_;
  std::map<std::string, engine::SoundClipPtr> builtIn_;
};

/// Plays a built-in effect when its object is created or destroyed, or when its toggle changes to `playValue`.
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
