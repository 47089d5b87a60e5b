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

/// Shows lines for developers with the seconds since the first one, and a changing last line. They fade half a minute
/// after the last change.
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
