#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
}

namespace corvane {

/// Signs the player in to the phone's service for players, or out. Who is another player there than here goes on as
/// that one.
class KestoGPGSignInButton final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override { Refresh(); }

 private:
  void OnClick();
  engine::Routine SignIn();
  void Refresh();

  engine::Ref<engine::Button> signInButton;
  engine::Ref<engine::Button> signOutButton;
};

}  // namespace corvane
