#pragma once

#include <string>

#include "engine/Binding.h"

namespace corvane {

/// Lets a button of a template fire an event. The button calls the action "FireEvent".
class FireEventController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void FireEvent() const;

 private:
  std::string eventName_;
};

}  // namespace corvane
