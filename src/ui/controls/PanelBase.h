#pragma once

#include <memory>

#include "engine/Binding.h"

namespace corvane {

class Character;

/// One side of a hero behind a tab: what it wears, what it can do. The screen or dialog around it asks every panel
/// whether it can show the hero, and gives the hero to that of the chosen tab.
class PanelBase : public engine::Component {
 public:
  virtual void setCharacter(std::shared_ptr<Character> hero) { currentCharacter_ = std::move(hero); }
  virtual bool CanDisplayHero(const Character& hero) const = 0;
  virtual void ParentScreenDidPresentDialog() {}
  virtual void ParentScreenDidHideDialog() {}

 protected:
  std::shared_ptr<Character> currentCharacter_;
};

/// A panel that another template holds, which is built when it first shows.
class TemplatePanelBase : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override { bind("panelTemplate", panelTemplate_); }
  void OnEnabled() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return true; }
  void ParentScreenDidPresentDialog() override;
  void ParentScreenDidHideDialog() override;

 private:
  engine::Prototype<PanelBase> panelTemplate_;
  engine::Ref<PanelBase> instance_;
};

}  // namespace corvane
