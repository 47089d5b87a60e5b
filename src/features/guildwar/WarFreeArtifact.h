#pragma once

#include "engine/Binding.h"
#include "features/guildwar/Wars.h"

namespace engine {
class Text;
}

namespace corvane {

class MultiRadialFill;

/// The player's way to the next free artifact core of the war. A tap takes one that is earned.
template <class War>
class WarFreeArtifact : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Refresh();
  void OnClaimClicked();

  engine::Ref<MultiRadialFill> radialFill_;
  engine::Ref<engine::SceneObject> badge_;  // how many cores wait
  engine::Ref<engine::Text> badgeCount_, progressText_;
};

class GuildWarFreeArtifact final : public WarFreeArtifact<FirstWar> {};
class GuildWar2FreeArtifact final : public WarFreeArtifact<SecondWar> {};

}  // namespace corvane
