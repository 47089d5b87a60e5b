#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace corvane {

/// Lines for developers, each with the seconds since the first, below them a last one that changes. After half a minute
/// without a new one they fade.
///
///   progress.AddText("replay downloaded", true, "yellow");
class DOXText : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  void AddText(std::string_view text, bool timestamp, std::string_view color = "white");
  void SetLastText(std::string text);

 private:
  void Show();

  engine::Ref<engine::Text> text_;
  std::deque<std::string> previously_;
  std::string lastText_;
  double start_ = 0, shownAt_ = 0;
};

}  // namespace corvane
