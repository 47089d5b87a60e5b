#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/EventManager.h"

namespace engine {
class Text;
}

namespace corvane {

/// Keeps the text beside it in the player's language. Templates get one by writing "@key" as the text; code that later
/// writes another text calls `NullSafeSetTextFromLocOverride`.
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

/// Gives texts elsewhere in a template the keys "base_suffix"; the suffix is its object's name when none is given.
class TextLocalizationControllerRemote : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  std::string SuffixToAppend;
  std::vector<engine::Ref<engine::Text>> texts_;
  std::vector<std::string> keys_;  // one for each of the texts
};

}  // namespace corvane
