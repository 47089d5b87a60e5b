#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
}

namespace corvane {

/// Signs in to the phone's player service or out of it. If another account is linked there, the game continues with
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
