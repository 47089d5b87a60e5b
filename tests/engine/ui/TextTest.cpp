/*
 * Checks the path from marked-up words to letters on screen: parsing into letters, styles and
 * pictures, breaking these into lines, then measuring and fitting them in a box. The parser tests
 * need no stage. The others compare a text's preferred size with its box, at several display
 * scales, because letters are measured anew when the scale of their canvas changes.
 */
#include "engine/ui/Text.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Stage.h"
#include "engine/ui/TextLayout.h"

namespace engine {
namespace {

/// Returns the letters, with (p) for pictures and (g) for gaps.
std::string Shown(const RichText& text) {
  std::string shown;
  // A code of 0 marks something that is not a letter: a picture if it has an index of 0 or more,
  // otherwise a gap.
  for (const RichText::Letter& letter : text.letters)
    if (letter.code)
      AppendLetter(shown, letter.code);
    else
      shown += letter.picture >= 0 ? "(p)" : "(g)";
  return shown;
}

TEST(RichTextTest, RemovesMarkupAndKeepsEverythingElse) {
  // Only tags that are known and make sense disappear. An unknown name, a bad colour or a closing
  // tag without its opening one stays as text, <lt> yields a plain "<", and an invalid byte
  // becomes U+FFFD.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"a <b>bold</b> word", "a bold word"},
      {"1 < 2 > 0 <none> </b> <", "1 < 2 > 0 <none> </b> <"},
      {"<color=#F00>red</color><color=nocolour>x", "red<color=nocolour>x"},
      {"one<br>two<space=5em>three", "one\ntwo(g)three"},
      {R"(<sprite="InlineSprites" name="gold"> 5)", "(p) 5"},
      {"<sprite name=bullet>a", "(p)a"},
      {"<b></i>", "</i>"},
      {"<u>tap</u> <lt>b>", "tap <b>"},
      {"\xC3\xBC\xFF", "\u00FC\uFFFD"},
  };
  for (const auto& [text, shown] : cases) EXPECT_EQ(Shown(RichText::Parse(text, true)), shown);
  for (const char* typed : {"<b>typed</b>", "<size=90>Huge", "<lt>"}) {
    EXPECT_EQ(Shown(RichText::Parse(typed, false)), typed);
    // Verbatim text has to survive a parse with markup on, even inside an open tag, and "<lt>"
    // must come out as typed instead of as "<".
    EXPECT_EQ(Shown(RichText::Parse("<b>" + RichText::Verbatim(typed), true)), typed);
  }
}

TEST(RichTextTest, StylesNestAndPicturesAreTinted) {
  // Bold closes before the size that was opened inside it, so y has both styles and z keeps just
  // the size.
  const RichText text = RichText::Parse(
      "<b>x<size=40>y</b>z</size>"
      "<sprite color=#7F7F7FFF=\"sheet\" name=\"gold\">",
      true);
  const auto style = [&](std::size_t letter) { return text.styles[text.letters[letter].style]; };
  EXPECT_TRUE(style(0).bold && style(1).bold && !style(2).bold);
  EXPECT_EQ(style(1).size, 40);
  EXPECT_EQ(text.pictures[0].sheet + "/" + text.pictures[0].name, "sheet/gold");
  EXPECT_EQ(text.pictures[0].color, (Color{127, 127, 127, 255}));
}

class TextTest : public Stage {
 protected:
  Text& Add(Rect at, std::string words) {
    Text& text = Put(root, {{0, 0}, {0, 0}, {0, 0}, {at.x, at.y}, {at.width, at.height}}).Add<Text>();
    text.SetText(std::move(words));
    return text;
  }
  /// Returns the lines at this width, separated by "|".
  static std::string Lines(std::string_view words, float width) {
    const RichText text = RichText::Parse(words, true);
    // The height is unlimited so that the width alone decides the breaks.
    const TextLayout layout = TextLayout::Make(text, {.font = "regular", .room = {width, TextLayout::Unlimited}});
    std::string lines;
    for (const TextLayout::Line& line : layout.lines) {
      if (!lines.empty()) lines += '|';
      for (std::size_t i = line.first; i < line.last; ++i) AppendLetter(lines, text.letters[i].code);
    }
    return lines;
  }
};

TEST_F(TextTest, LinesBreakBetweenWords) {
  const float width = Add({}, "several words").PreferredSize().x;
  // The space at the break stays on the first line although the width fits just the two words, so
  // trailing spaces do not count.
  EXPECT_EQ(Lines("several words here", width), "several words |here");
  EXPECT_EQ(Lines("several words", width), "several words");
  // A break at the very end still opens an empty last line.
  EXPECT_EQ(Lines("a\n\nb\n", width), "a||b|");
  EXPECT_EQ(Lines("well-known-name here", width), "well-known-|name here");
  // The width would hold "several 15", but a number is not parted from its percent sign, so both
  // move down.
  EXPECT_EQ(Lines("several 15 % here", Add({}, "several 15").PreferredSize().x), "several |15 % here");
  const std::string broken = Lines("Donaudampfschifffahrtsgesellschaft", width);  // a word wider than a line
  EXPECT_GT(std::count(broken.begin(), broken.end(), '|'), 1);
  // Scripts without spaces may break between any two letters, but not before a full stop.
  const float three = Add({}, "\u4F60\u597D\u4E16").PreferredSize().x;
  // Three letters would fit, but then the full stop would begin the second line, so the third
  // letter moves down with it.
  EXPECT_EQ(Lines("\u4F60\u597D\u4E16\u3002\u754C", three), "\u4F60\u597D|\u4E16\u3002\u754C");
}

TEST_F(TextTest, ABoxOfThePreferredSizeCutsNothingOff) {
  for (const float scale : {1.0f, 1.37f, 0.61f}) {
    // Width and height scale alike, so the canvas keeps its units while a unit becomes 1.37 or
    // 0.61 pixels and letters get other pixel sizes.
    driver.GetDisplay().SetSize({1280 * scale, 720 * scale});
    for (const char* words : {"Fits", "Several words in <b>one</b> line", "Two\nlines"}) {
      Text& text = Add({}, words);
      text.Object().SetSize(text.PreferredSize());
      EXPECT_FALSE(text.IsCutOff()) << words << " at " << scale;
      // Also guards against a preferred size that is too generous: with 6 units less and no
      // wrapping, something must be cut off.
      text.Object().SetSize(text.PreferredSize() - Vec2{6, 0});
      text.SetWrap(false);
      EXPECT_TRUE(text.IsCutOff()) << words << " at " << scale;
    }
  }
}

TEST_F(TextTest, IsMeasuredAgainWhenTheCanvasIsScaled) {
  SceneObject& row = Put(root, Place::Stretched());
  row.Add<HorizontalLayout>();
  Text& text = SceneObject::Create("text", &row).Add<Text>();
  text.SetText("Title text");
  for (const float scale : {1.0f, 1.37f, 0.61f, 1.1f}) {
    driver.GetDisplay().SetSize({1280 * scale, 720 * scale});
    // The row gives the text its preferred width, so it too must be laid out again when only the
    // display has changed.
    EXPECT_FLOAT_EQ(text.Object().Size().x, text.PreferredSize().x) << scale;
  }
}

TEST_F(TextTest, PaddingKeepsLettersFromTheEdges) {
  // The pair stands for 20 at the sides and 5 above and below, and paddingTop then replaces the
  // upper 5. That adds 20 + 20 = 40 to the width and 5 + 30 = 35 to the height.
  Text& text = Templates::Build(*Template::Parse("test", R"({"components": {"SizeFitter": {"horizontal": "preferred"},
      "Text": {"text": "abc", "align": "left", "padding": [20, 5], "paddingTop": 30}}})"),
                                &root)
                   .GetOrAdd<Text>();
  text.Object().SetActive(true);
  EXPECT_EQ(text.Object().Size(), text.PreferredSize() + Vec2(40, 35));
  // Carets are measured from the lower left corner of the box, so the first one shows the left and
  // the lower padding.
  EXPECT_EQ(text.CaretAt(0).x, 20);
  EXPECT_EQ(text.CaretAt(0).y, 5);
  EXPECT_FALSE(text.IsCutOff());
}

TEST_F(TextTest, IsMeasuredAgainOnAnotherCanvas) {
  driver.GetDisplay().SetSize({1950, 1080});
  SceneObject& row = SceneObject::Create("row");
  row.SetPlace(Place::Stretched());
  row.Add<HorizontalLayout>();
  Text& text = SceneObject::Create("text", &row).Add<Text>();
  text.SetText("Letters are drawn at the size they are shown");
  // Called for its effect: the text is measured while the row has no canvas. Without this the
  // first measurement would come after the move, and the test would prove nothing.
  text.Object().Size();
  row.SetParent(&root);
  EXPECT_FALSE(text.IsCutOff());
}

TEST_F(TextTest, TakesTheLargestSizeThatFits) {
  Text& text = Add({0, 0, 300, 60}, "A title that is far too long for its box");
  EXPECT_TRUE(text.IsCutOff());
  text.SetAutoSize(10, 40);
  EXPECT_FALSE(text.IsCutOff());
  // Too narrow even for the smallest size allowed, 10, so the text is cut off instead of shrinking
  // further.
  text.Object().SetSize({30, 60});
  EXPECT_TRUE(text.IsCutOff());

  text.SetWrap(false);
  float height = 0;
  // The caret's height stands for the letter size, which may stay or grow as the box widens but
  // never fall.
  for (float width = 200; width < 700; width += 10) {
    text.Object().SetSize({width, 60});
    EXPECT_GE(text.CaretAt(0).height, height) << "letters shrink although there is more room: " << width;
    height = text.CaretAt(0).height;
  }
}

TEST_F(TextTest, CaretsLieBetweenTheLetters) {
  Text& text = Add({0, 0, 300, 60}, "abc");
  text.SetAlign(HorizontalAlign::Left);
  EXPECT_EQ(text.CaretAt(0).x, 0);
  EXPECT_LT(text.CaretAt(1).x, text.CaretAt(2).x);
  // Three letters have four caret places; the last lies after the final letter.
  EXPECT_NEAR(text.CaretAt(3).x, text.PreferredSize().x, 1);
  EXPECT_EQ(text.LetterAt({text.CaretAt(2).x + 1, 30}), 2u);
  // A point far to the right gives the place after the last letter, not an error.
  EXPECT_EQ(text.LetterAt({900, 30}), 3u);
}

}  // namespace
}  // namespace engine
