#pragma once

#include "engine/scene/Component.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {

// Put on what the server can switch off with the client variables of the launch. They decide once.

/// The hero vault as a whole.
class HeroVaultEnabledChecker : public engine::Component {
 public:
  void OnCreated() override { Object().SetActive(Session::Current().LaunchData().HeroVaultEnabled); }
};

/// The hero that stands at the vault.
class HeroVaultHeroAvatarEnabled : public engine::Component {
 public:
  void OnCreated() override { Object().SetActive(Session::Current().LaunchData().HeroVaultHeroAvatarEnabled); }
};

}  // namespace corvane
