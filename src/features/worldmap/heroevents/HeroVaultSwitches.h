#pragma once

#include "engine/scene/Component.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {

// Hide their objects if the launch data disables a feature. Checked once.

/// For the hero vault.
class HeroVaultEnabledChecker : public engine::Component {
 public:
  void OnCreated() override { Object().SetActive(Session::Current().LaunchData().HeroVaultEnabled); }
};

/// For the hero in front of the vault.
class HeroVaultHeroAvatarEnabled : public engine::Component {
 public:
  void OnCreated() override { Object().SetActive(Session::Current().LaunchData().HeroVaultHeroAvatarEnabled); }
};

}  // namespace corvane
