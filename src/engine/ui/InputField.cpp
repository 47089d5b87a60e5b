/*
 * Edits one line of UTF-8 text at a caret and shows it through a label. While the field is
 * focused, OnKey receives the input and passes changes to Insert and Erase, which end in Edited to
 * update the display and tell the listeners. The caret is stored as a byte position that must lie
 * at the start of a letter or at the end, whereas the label counts letters, so LetterCount and
 * ByteOf convert between them. Activate and Deactivate must stay paired, since they acquire and
 * release the focus, the key handler and the text input.
 */
#include "engine/ui/InputField.h"

#include <unicode/uchar.h>

#include "engine/Binding.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"

namespace engine {

namespace {

using Content = InputField::Content;

constexpr std::pair<Content, std::string_view> contents[] = {
    {Content::Standard, "standard"},         {Content::Integer, "integer"}, {Content::Decimal, "decimal"},
    {Content::Alphanumeric, "alphanumeric"}, {Content::Name, "name"},       {Content::Email, "email"},
    {Content::Password, "password"}};

// Judges a letter against the text before its insertion; `at` is the caret in bytes.
bool Allowed(Content content, const std::string& text, std::size_t at, char32_t letter) {
  const auto code = static_cast<UChar32>(letter);
  const bool digit = letter >= '0' && letter <= '9';
  const bool minus = letter == '-' && at == 0;
  // Nothing may go in front of a minus: in "-5", a 3 at the start is refused, and so is a second
  // minus.
  const bool beforeMinus = at == 0 && text.starts_with('-');
  switch (content) {
    case Content::Integer:
      return !beforeMinus && (digit || minus);
    case Content::Decimal:
      return !beforeMinus && (digit || minus || (letter == '.' && text.find('.') == std::string::npos));
    case Content::Alphanumeric:
      return u_isalnum(code);
    case Content::Name:
      return u_isalpha(code) || (at > 0 && (letter == ' ' || letter == '\'' || letter == '-'));
    case Content::Email:
      // The range check comes first, because the cast to char below would turn other letters into
      // wrong ones.
      return letter < 128 &&
             (u_isalnum(code) ||
              std::string_view("!#$%&'*+-/=?^_`{|}~.@").find(static_cast<char>(letter)) != std::string_view::npos);
    case Content::Standard:
    case Content::Password:
      break;
  }
  return true;
}

std::size_t LetterCount(std::string_view text) {
  std::size_t count = 0;
  for (std::size_t at = 0; at < text.size(); ++count) NextLetter(text, at);
  return count;
}

// Stops at the end of the text if `letter` is too large.
std::size_t ByteOf(std::string_view text, std::size_t letter) {
  std::size_t at = 0;
  while (letter-- > 0 && at < text.size()) NextLetter(text, at);
  return at;
}

}  // namespace

void InputField::Bind(Binding& bind) {
  Control::Bind(bind);
  bind("text", label_, Need::Optional);
  bind("placeholder", placeholder_, Need::Optional);
  bind.Value("content", content_, content_, contents);
  bind.Value("limit", limit_, limit_);
  bind.Value("readOnly", readOnly_, readOnly_);
  bind.Value("onChanged", action_, action_);
  // Comes last, because it updates the display from the values read above.
  SetParts(label_.Get(), placeholder_.Get());
}

void InputField::SetParts(Text* label, Text* placeholder) {
  label_ = label;
  placeholder_ = placeholder;
  if (label) {
    // Typed markup then appears as it is, and the line can run past its box, which scrolling in
    // PlaceCaret needs.
    label->SetRich(false);
    label->SetWrap(false);
    label->SetOverflow(Text::Overflow::Overflow);
  }
  Show();
}

void InputField::OnDisabled() {
  Deactivate();
  Control::OnDisabled();
}

// The content type, the filter and the limit apply only to typed text, not here.
void InputField::SetText(std::string text, bool tell) {
  if (text == text_) return;
  text_ = std::move(text);
  // The old position could lie beyond the new text or within a letter.
  at_ = text_.size();
  Edited(tell);
}

void InputField::SetPlaceholder(std::string text) {
  if (placeholder_) placeholder_->SetText(std::move(text));
}

void InputField::SetContent(Content content) {
  content_ = content;
  Show();
}

void InputField::SetLimit(std::int32_t letters) { limit_ = letters; }

void InputField::Activate() {
  if (focused_ || readOnly_ || !CanBeUsed()) return;
  // Called while focused_ is still false, so if it leads to OnFocusLost on this field, Deactivate
  // does nothing.
  Touch::Focus(&Object());
  focused_ = true;
  cancelled_ = false;
  at_ = text_.size();
  keys_ = Touch::OnKey([this](const InputEvent& event) { return OnKey(event); });
  const Rect rect = Object().CanvasRect();
  const Canvas* canvas = Canvas::Of(Object());
  const float scale = canvas ? canvas->PixelsPerUnit() : 1;
  // Converts canvas units to pixels: at 2 pixels per unit, x = 100 becomes 200.
  Input::Current().StartText({rect.x * scale, rect.y * scale, rect.width * scale, rect.height * scale});
  Show();
}

void InputField::Deactivate() {
  // Cleared before anything else, so that a nested call through OnFocusLost returns here and
  // onEditEnd is called just once.
  if (!std::exchange(focused_, false)) return;
  keys_ = nullptr;
  Input::Current().StopText();
  // If another object has the focus by now, it keeps it.
  if (Touch::Focused() == &Object()) Touch::Focus(nullptr);
  Show();
  onEditEnd(text_);
}

void InputField::OnPointerClick(const PointerEvent& event) {
  // Puts the caret at the end if the field was not active yet; the click then moves it. A field
  // that is read-only or cannot be used stays unfocused and stops below.
  Activate();
  if (!focused_ || !label_) return;
  const Rect rect = label_->Object().CanvasRect();
  at_ = ByteOf(text_, label_->LetterAt({event.position.x - rect.x, event.position.y - rect.y}));
  Show();
}

void InputField::OnFocusLost() { Deactivate(); }

bool InputField::OnKey(const InputEvent& event) {
  if (event.kind == InputEvent::Kind::Text) {
    Insert(event.text);
    return true;
  }
  if (event.kind != InputEvent::Kind::KeyDown) return false;
  // Needs at_ > 0, otherwise the subtraction wraps around and the result is the end of the text.
  // In "aé" with the caret at byte 3, two letters precede it, so the result is byte 1.
  const auto before = [this] { return ByteOf(text_, LetterCount(std::string_view(text_).substr(0, at_)) - 1); };
  const auto after = [this] {
    std::size_t next = at_;
    NextLetter(text_, next);
    return next;
  };
  switch (event.key) {
    case Key::Back:
      // Set before Deactivate, so that listeners of onEditEnd can ask WasCancelled. The typed text
      // stays.
      cancelled_ = true;
      Deactivate();
      return true;
    case Key::Enter:
      onSubmit(text_);
      Deactivate();
      return true;
    case Key::Backspace:
      if (at_ > 0) Erase(before(), at_);
      return true;
    case Key::Delete:
      if (at_ < text_.size()) Erase(at_, after());
      return true;
    case Key::Left:
      if (at_ > 0) at_ = before();
      break;
    case Key::Right:
      if (at_ < text_.size()) at_ = after();
      break;
    case Key::Home:
      at_ = 0;
      break;
    case Key::End:
      at_ = text_.size();
      break;
    default:
      return true;
  }
  // Only movements of the caret get here; Insert and Erase update the display through Edited.
  Show();
  return true;
}

void InputField::Insert(std::string_view typed) {
  // Kept for comparison, so that pasting many letters reports one change, and rejected input none.
  const std::string before = text_;
  for (std::size_t next = 0; next < typed.size();) {
    char32_t letter = NextLetter(typed, next);
    // Dropping control characters, including line breaks, keeps the text on one line.
    if (letter < ' ' || letter == 127 || !Allowed(content_, text_, at_, letter)) continue;
    // Runs after Allowed, so a letter that the filter substitutes is not checked again.
    if (filter) letter = filter(text_, at_, letter);
    // Checked for each letter, so a paste fills the remaining room: with a limit of 5, "xyz" after
    // "abcd" adds only the x.
    if (letter == 0 || (limit_ > 0 && LetterCount(text_) >= static_cast<std::size_t>(limit_))) continue;
    std::string bytes;
    AppendLetter(bytes, letter);
    text_.insert(at_, bytes);
    at_ += bytes.size();
  }
  if (text_ != before) Edited(true);
}

void InputField::Erase(std::size_t from, std::size_t to) {
  text_.erase(from, to - from);
  at_ = from;
  Edited(true);
}

void InputField::Edited(bool tell) {
  // Precedes the callbacks, so that they find the display up to date.
  Show();
  if (!tell) return;
  CallAction();
  onChanged(text_);
}

void InputField::OnStep() {
  if (!focused_ || !caret_) return;
  const double since = Driver::Current().UnscaledTime() - shownAt_;
  // Visible for 0.6 of each second: 2.7 seconds after the start, the remainder 0.7 hides it.
  // PlaceCaret restarts the cycle, so the caret is visible right after an edit or movement.
  caret_->SetActive(std::fmod(since, 1.0) < 0.6);
}

void InputField::Show() {
  if (placeholder_) placeholder_->Object().SetActive(text_.empty());
  if (!label_) return;
  std::string shown = text_;
  // One dot for each letter, so the caret's letter position is also valid in the hidden text.
  if (content_ == Content::Password) {
    shown.clear();
    for (std::size_t i = LetterCount(text_); i > 0; --i) shown += "\u2022";
  }
  // Must precede PlaceCaret, which asks the label for the position of a letter.
  label_->SetText(std::move(shown));
  if (caret_) caret_->SetActive(focused_);
  if (focused_) PlaceCaret();
  // Undoes the horizontal scrolling, so an inactive field shows the start of its text.
  if (!focused_) label_->Object().SetPosition({0, label_->Object().GetPlace().position.y});
}

void InputField::PlaceCaret() {
  SceneObject& label = label_->Object();
  if (!caret_) {
    // Created at the first use as a child of the label, so it scrolls with the text.
    caret_ = &SceneObject::Create("caret", &label);
    caret_->Add<Image>().SetColor(label_->GetColor());
  }
  shownAt_ = Driver::Current().UnscaledTime();
  const Rect caret = label_->CaretAt(LetterCount(std::string_view(text_).substr(0, at_)));
  caret_->SetPlace({.anchorMin = {0, 0},
                    .anchorMax = {0, 0},
                    .pivot = {0.5f, 0},
                    .position = {caret.x, caret.y},
                    .size = {3, caret.height}});
  // Scroll the text so that the caret stays visible.
  Place place = label.GetPlace();
  const float room = label.Size().x;
  // Moves the label only if the caret would leave the visible part. With a room of 200 and the
  // caret at 260, position 0 becomes -60; if the caret then goes to 40, it becomes -40.
  place.position.x = std::clamp(place.position.x, -caret.x, std::min(0.0f, room - caret.x));
  label.SetPlace(place);
}

}  // namespace engine
