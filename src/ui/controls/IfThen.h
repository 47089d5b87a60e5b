#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"

namespace corvane {

// Rules of templates: when the condition on an object holds as it is created, the action beside it is done.

class ITConditional : public engine::Component {
 public:
  virtual bool Evaluate() const = 0;
};

class ITAction : public engine::Component {
 public:
  void OnCreated() override;
  virtual void DoAction() = 0;
};

/// A tunable of the game data has that value, whatever the letter case.
class ITConditionalGameDef : public ITConditional {
 public:
  void Bind(engine::Binding& bind) override;
  bool Evaluate() const override;

 private:
  std::string gameDefKey_;
  std::string gameDefVal_;
};

/// Shows or hides other objects.
class ITActionActivateObjects : public ITAction {
 public:
  enum class ActiveStyle : std::int32_t { Enable, Disable };
  void Bind(engine::Binding& bind) override;
  void DoAction() override;

 private:
  std::vector<engine::Ref<engine::SceneObject>> objects_;
  ActiveStyle style_ = ActiveStyle::Enable;
};

}  // namespace corvane
