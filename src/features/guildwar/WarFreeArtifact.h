#pragma once

#include "engine/Binding.h"
#include "features/guildwar/Wars.h"

namespace engine {
class Text;
}

namespace corvane {

class MultiRadialFill;

/// The player's progress towards the next free artifact core of the war. A tap claims a core that is ready.
template <class War>
class WarFreeArtifact : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Refresh();
  void OnClaimClicked();

  engine::Ref<MultiRadialFill> radialFill_;
  engine::Ref<engine::SceneObject> badge_;  // shows the number of cores to claim
  engine::Ref<engine::Text> badgeCount_, progressText_;
};

class GuildWarFreeArtifact final : public WarFreeArtifact<FirstWar> {};
class GuildWar2FreeArtifact final : public WarFreeArtifact<SecondWar> {};

}  // namespace corvane
