#pragma once

#include "engine/Binding.h"
#include "protocol/account.h"

namespace engine {
class Text;
}

namespace corvane {

/// A bonus that the player's guild can buy for an hour of the war, with the time left.
class GuildWarBuffVis final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

 private:
  std::int64_t SecondsLeft() const;

  QxAccount_PerkType perkType = {};
  engine::Ref<engine::Text> timerText_;
  engine::Ref<engine::SceneObject> button_, undeadButton_;  // `undeadButton_` shows while the bonus is active
  std::int64_t shownSeconds_ = -1;
};

}  // namespace corvane
