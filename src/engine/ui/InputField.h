#pragma once

#include <functional>

#include "engine/Driver.h"
#include "engine/ui/Control.h"

namespace engine {

struct InputEvent;
class Text;

/// A text field with one line.
class InputField : public Control, public ClickListener, public FocusListener {
 public:
  enum class Content : std::uint8_t { Standard, Integer, Decimal, Alphanumeric, Name, Email, Password };

  void Bind(Binding& bind) override;
  void OnStep() override;
  void OnDisabled() override;

  const std::string& GetText() const { return text_; }
  void SetText(std::string text, bool tell = true);
  void SetPlaceholder(std::string text);
  void SetContent(Content content);
  void SetLimit(std::int32_t letters);  ///< 0 for no limit
  void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
  void SetParts(Text* label, Text* placeholder);

  /// Called for each typed or pasted letter. Returns the letter to insert, or 0.
  std::function<char32_t(const std::string& text, std::size_t at, char32_t letter)> filter;
  Callbacks<const std::string&> onChanged;
  Callbacks<const std::string&> onSubmit;   ///< called for Enter or the same key of a screen keyboard
  Callbacks<const std::string&> onEditEnd;  ///< called whenever the field loses the focus

  bool IsFocused() const { return focused_; }
  void Activate();
  void Deactivate();
  /// True if the back key ended the last editing.
  bool WasCancelled() const { return cancelled_; }

  void OnPointerClick(const PointerEvent& event) override;
  void OnFocusLost() override;

 private:
  bool OnKey(const InputEvent& event);
  void Insert(std::string_view typed);
  void Erase(std::size_t from, std::size_t to);
  void Edited(bool tell);
  void Show();
  void PlaceCaret();

  Ref<Text> label_;
  Ref<Text> placeholder_;
  Ref<SceneObject> caret_;
  std::string text_;
  Content content_ = Content::Standard;
  std::int32_t limit_ = 0;
  bool readOnly_ = false;
  bool focused_ = false;
  bool cancelled_ = false;
  std::size_t at_ = 0;  // position of the caret in bytes
  double shownAt_ = 0;  // start time of the caret's blinking
  StepHold keys_;
};

}  // namespace engine
