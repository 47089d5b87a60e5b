#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/EventManager.h"

namespace engine {
class Text;
}

namespace corvane {

/// Keeps the text on its object in the player's language. Templates use it for texts that begin with "@". Code that
/// sets another text later must call `NullSafeSetTextFromLocOverride`.
class TextLocalizationController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnDisabled() override;

  void Localize();

  std::string textId;

 private:
  engine::Routine LocalizeSoon();
  Subscription localeChanged_;
};

/// Sets other texts of a template to the keys "base_suffix". The default suffix is the name of the text's object.
class TextLocalizationControllerRemote : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  std::string SuffixToAppend;
  std::vector<engine::Ref<engine::Text>> texts_;
  std::vector<std::string> keys_;  // one per text
};

}  // namespace corvane
