#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Text;
}

namespace corvane {

class CharacterPortraitContainer;

/// A type of hero with a custom name.
class HeroCollectionPortraitContainer final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Takes the hero's key. The suffix "_a" shows the ascended form.
  void init(const std::string& heroKey, const std::string& nameKey);

 private:
  engine::Ref<CharacterPortraitContainer> portrait_;
  engine::Ref<engine::Text> heroName_;
};

}  // namespace corvane
