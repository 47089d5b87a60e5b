#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"

namespace corvane {

// Rules in templates: if the condition on an object is true when the object is created, its action runs.

class ITConditional : public engine::Component {
 public:
  virtual bool Evaluate() const = 0;
};

class ITAction : public engine::Component {
 public:
  void OnCreated() override;
  virtual void DoAction() = 0;
};

/// True if a setting of the game data has this value, ignoring case.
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
