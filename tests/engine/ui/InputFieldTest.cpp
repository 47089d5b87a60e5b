/*
 * Drives a text field with simulated taps and keys to check which characters it accepts, how the
 * caret edits, what a password shows and how editing ends. Every test gets its own box holding one
 * field with a text and a placeholder, so a limit or filter set in a test lasts until that test
 * ends.
 */
#include "engine/ui/InputField.h"

#include "engine/Prototype.h"
#include "engine/Templates.h"
#include "engine/input/Input.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"

namespace engine {
namespace {

class InputFieldTest : public Stage {
 protected:
  InputFieldTest() {
    box.SetSize({400, 64});
    SceneObject& label = Put(box, Place::Stretched(), "text");
    SceneObject& hint = Put(box, Place::Stretched(), "placeholder");
    field.SetParts(&label.Add<Text>(), &hint.Add<Text>());
  }
  // Empties the field before the tap, because one test calls this repeatedly on the same field and
  // old text would mix with the new.
  std::string Typed(InputField::Content content, std::string_view text) {
    field.SetContent(content);
    field.SetText("");
    Touch::ClickOn(box);
    Touch::Type(text);
    field.Deactivate();
    return field.GetText();
  }
  SceneObject& box = PutBox(root, {0, 0, 400, 64});
  InputField& field = box.Add<InputField>();
};

TEST_F(InputFieldTest, AcceptsOnlyCharactersOfItsContentType) {
  using enum InputField::Content;
  EXPECT_EQ(Typed(Standard, "a \n\u00FC<b>"), "a \u00FC<b>");
  // The letter, the second minus and the point are dropped, which leaves -1234.
  EXPECT_EQ(Typed(Integer, "-1x2-3.4"), "-1234");
  field.Activate();
  Touch::Press(Key::Home);
  Touch::Type("5");
  field.Deactivate();
  EXPECT_EQ(field.GetText(), "-1234") << "no digit may come before a minus";
  EXPECT_EQ(Typed(Decimal, "1.2.3"), "1.23");
  EXPECT_EQ(Typed(Alphanumeric, "ab 1_\u00FC"), "ab1\u00FC");
  EXPECT_EQ(Typed(Email, "a b@c.d,"), "ab@c.d");
  field.SetLimit(3);
  // The limit counts letters, not bytes: three of these take six bytes in UTF-8.
  EXPECT_EQ(Typed(Standard, "\u00FC\u00FC\u00FC\u00FC"), "\u00FC\u00FC\u00FC");
  // Returning 0 drops the letter, any other result replaces it: a and b vanish and each x becomes
  // y.
  field.filter = [](const std::string&, std::size_t, char32_t letter) { return letter == 'x' ? U'y' : char32_t{0}; };
  EXPECT_EQ(Typed(Standard, "axbx"), "yy");
}

TEST_F(InputFieldTest, EditsAtTheCaret) {
  std::string told;
  field.onSubmit.Add([&](const std::string& text) { told += "submit " + text; });
  field.onEditEnd.Add([&](const std::string&) { told += ", end"; });
  Touch::ClickOn(box);
  EXPECT_TRUE(field.IsFocused() && Input::Current().TextField());
  Touch::Type("a\u00FCc");
  // Left puts the caret between ü and c, and Backspace removes the two-byte ü whole. Typing b and
  // d then gives "abcd", and Delete at the start leaves "bcd".
  for (const Key key : {Key::Left, Key::Backspace}) Touch::Press(key);
  Touch::Type("b");
  Touch::Press(Key::End);
  Touch::Type("d");
  for (const Key key : {Key::Home, Key::Delete}) Touch::Press(key);
  EXPECT_EQ(field.GetText(), "bcd");
  Touch::Press(Key::Enter);
  EXPECT_EQ(told, "submit bcd, end");
  EXPECT_FALSE(field.IsFocused() || Input::Current().TextField());
}

TEST_F(InputFieldTest, APasswordIsNeverShown) {
  field.SetContent(InputField::Content::Password);
  field.SetText("s\u00FC\u00DF");
  EXPECT_EQ(box.Find("text")->Get<Text>()->GetText(), "\u2022\u2022\u2022");
  EXPECT_FALSE(box.Find("placeholder")->ActiveSelf());
}

TEST_F(InputFieldTest, ATapElsewhereOrTheBackKeyEndsEditing) {
  int back = 0;
  const StepHold hold = Touch::OnBackKey([&] { return ++back, true; });
  SceneObject& other = PutBox(root, {600, 0, 100, 100});
  Touch::ClickOn(box);
  Input::Current().Add({.kind = InputEvent::Kind::PointerDown, .position = {650, 50}});
  driver.Step();
  EXPECT_FALSE(field.IsFocused());
  EXPECT_FALSE(field.WasCancelled());
  other.Destroy();
  Touch::ClickOn(box);
  Touch::Press(Key::Back);
  EXPECT_TRUE(!field.IsFocused() && field.WasCancelled());
  // The focused field uses up the first Back press, so the handler hears only the second.
  EXPECT_EQ(back, 0);
  Touch::Press(Key::Back);
  EXPECT_EQ(back, 1);
}

}  // namespace
}  // namespace engine
