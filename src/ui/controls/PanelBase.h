#pragma once

#include <memory>

#include "engine/Binding.h"

namespace corvane {

class Character;

/// A tab with information about a hero, such as equipment or abilities. The screen asks each panel whether it supports
/// the hero and passes the hero to the selected one.
class PanelBase : public engine::Component {
 public:
  virtual void setCharacter(std::shared_ptr<Character> hero) { currentCharacter_ = std::move(hero); }
  virtual bool CanDisplayHero(const Character& hero) const = 0;
  virtual void ParentScreenDidPresentDialog() {}
  virtual void ParentScreenDidHideDialog() {}

 protected:
  std::shared_ptr<Character> currentCharacter_;
};

/// A panel from another template, which is built when it is first shown.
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
