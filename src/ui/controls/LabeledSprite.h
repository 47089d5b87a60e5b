#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A picture with a title and a description. Each part is optional.
class LabeledSprite : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  std::string alias;  ///< name used by screens
  /// Takes localisation keys.
  void Set(std::string_view titleText, std::string_view descText);
  void Set(std::string_view titleText, std::string_view descText, std::string_view spriteBundle,
           std::string_view spriteName);
  /// Takes a finished text.
  void SetLabel(std::string_view text);
  void SetActive(bool active);

 private:
  engine::Ref<engine::Image> sprite_;
  engine::Ref<engine::Text> title_;
  engine::Ref<engine::Text> label_;
};

}  // namespace corvane
