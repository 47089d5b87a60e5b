/*
 * Walks the object tree of a screen and collects a line of text for each fault in its controls,
 * texts, pictures and lists. On the way down, Visit narrows the window through which children can
 * be seen, and the Check overloads judge each part against it. Texts that are sufficiently visible
 * are remembered and compared with each other once the walk is over. The results depend on the
 * current layout and state, so the screen must be laid out before Of is called.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "account/ClientAccountData.h"
#include "engine/ColorText.h"
#include "engine/Templates.h"
#include "engine/drawing/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "session/Session.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/texts/TextMarqueeComponent.h"

namespace corvane {

/// Finds what a player could not read or use on a screen in its present state. Each line names the part and the fault.
class ScreenFaults {
 public:
  static std::vector<std::string> Of(engine::SceneObject& screen) {
    ScreenFaults faults(screen);
    const engine::Vec2 size = faults.canvas_.Size();
    faults.Visit(screen, {screen.Path(), {0, 0, size.x, size.y}});
    // Needs the complete list of texts, so it has to follow the walk.
    faults.CompareTexts();
    return faults.lines_;
  }

 private:
  using Rect = engine::Rect;
  using SceneObject = engine::SceneObject;

  /// The visible area of an object's children.
  struct Window {
    std::string of;  ///< the object that hides the rest
    Rect rect;
    // Along these axes a part may lie outside the rectangle without a fault, since the player can
    // scroll to it.
    bool scrollsX = false, scrollsY = false;
  };
  // A text that passed CheckPlace, with only the visible part of its letters. The object is
  // borrowed and must outlive the walk.
  struct ShownText {
    SceneObject* object;
    std::string words;
    Rect letters;
  };

  // The screen must already be on a canvas, because the result of Of is dereferenced at once.
  explicit ScreenFaults(SceneObject& screen) : screen_(screen), canvas_(*engine::Canvas::Of(screen)) {}

  // The window is passed by value, so narrowing it affects the children of this object but not its
  // siblings. One object can be checked as control, text and image in turn.
  void Visit(SceneObject& object, Window window) {
    const auto* group = object.Get<engine::CanvasGroup>();
    // Skips the children as well, since nothing below an inactive or fully transparent object can
    // be seen.
    if (!object.ActiveSelf() || (group && group->Opacity() == 0)) return;
    if (const auto* marquee = object.Get<TextMarqueeComponent>(); marquee && marquee->Velocity != engine::Vec2())
      return;  // long texts scroll through it
    if (auto* control = object.Get<engine::Control>(); control && control->HearsPointers()) Check(*control, window);
    if (auto* text = object.Get<engine::Text>(); text && text->Enabled() && !text->GetText().empty())
      Check(*text, window);
    if (auto* image = object.Get<engine::Image>(); image && image->Enabled()) Check(*image);
    const auto* scroll = object.Get<engine::ScrollView>();
    if (scroll) CheckRows(*scroll);
    Rect box = object.CanvasRect();
    // Such a view limits its rows only from above and below, so the sides are taken from the
    // window around it.
    if (scroll && !scroll->CutsSides()) box = {window.rect.x, box.y, window.rect.width, box.height};
    if (scroll || object.Get<engine::Mask>())
      window = {object.Path(), window.rect.Intersected(box), window.scrollsX || (scroll && scroll->Horizontal()),
                window.scrollsY || (scroll && scroll->Vertical())};
    for (SceneObject* child : object.Children()) Visit(*child, window);
  }

  void Check(engine::Control& control, const Window& window) {
    SceneObject& object = control.Object();
    if (const std::string& action = control.Action(); !action.empty() && !engine::Templates::HasAction(object, action))
      Add(object, "calls '" + action + "', which nobody bound");
    const auto* button = dynamic_cast<engine::Button*>(&control);
    const auto listens = [&](engine::Component* part) {
      return part != button && dynamic_cast<engine::ClickListener*>(part);
    };
    // A tap can be handled by a named action, by an onClick handler or by another component of the
    // same object. Only a button with none of the three is reported.
    if (button && button->Action().empty() && button->onClick.Empty() &&
        std::ranges::none_of(object.Components(), listens))
      Add(object, "has no effect when it is tapped");
    CheckPlace(object, object.CanvasRect(), window);
    const auto* face = object.Get<engine::Image>();
    if (!button || !face || face->GetColor() != gold_) return;
    if (!IsShop() && SpendsStarglass(object)) Add(object, "is golden and spends Starglass");
    if (window.scrollsX || window.scrollsY) return;  // each row may have its own golden button
    // Reached only outside scrolling areas. Each further golden button is reported together with
    // the one found before it.
    if (golden_) Add(object, "is as golden as " + golden_->Name());
    golden_ = &object;
  }

  void Check(engine::Text& text, const Window& window) {
    Rect letters = LettersOf(text);
    if (text.IsCutOff()) {
      Add(text.Object(), "is cut off: '" + text.GetText() + "'");
      // Limits the box to the object, so that letters beyond its edge don't also count as covered
      // or overlapping.
      letters = letters.Intersected(text.Object().CanvasRect());
    }
    if (!CheckPlace(text.Object(), letters, window)) return;
    texts_.push_back({&text.Object(), text.GetText(), letters.Intersected(window.rect)});
    const std::u32string words = LettersIn(text);
    // Two neighbouring letters whose carets differ in height lie on different lines, so the break
    // falls inside a word. One report per text is enough.
    for (std::size_t i = 1; i < words.size(); ++i) {
      if (!IsLetter(words[i - 1]) || !IsLetter(words[i]) || text.CaretAt(i).y == text.CaretAt(i - 1).y) continue;
      Add(text.Object(), "breaks a word of '" + text.GetText() + "'");
      break;
    }
    if (HasBareAmount(words) && !NamesThePlayer(text.GetText()))
      Add(text.Object(), "has an amount without separators: '" + text.GetText() + "'");
    // Looks for the nearest image behind the text that is at least half opaque and compares only
    // with that one. An image with a sprite has no single colour, so it ends the search without a
    // comparison.
    for (const SceneObject* ground = text.Object().Parent(); ground; ground = ground->Parent()) {
      const auto* image = ground->Get<engine::Image>();
      if (!image || !image->Enabled() || image->GetColor().a < 128) continue;
      if (!image->GetSprite() && text.GetColor() == image->GetColor())
        Add(text.Object(), "has the colour of " + ground->Name());
      break;
    }
  }

  /// Pictures must keep their shape, except those made to be stretched.
  void Check(engine::Image& image) {
    // Must come before GetSprite, which may otherwise have nothing to return yet.
    const engine::Mesh& mesh = image.GetMesh(image.Object().Size(), 1, 1);  // also loads the sprite
    const engine::SpritePtr& sprite = image.GetSprite();
    if (!sprite || sprite->IsSliced() || !sprite->shape.empty()) return;
    Rect box, part;
    for (const auto& run : mesh.runs) {
      if (run.texture != sprite->texture.get()) continue;
      const auto corners = std::span(mesh.vertices).subspan(run.firstVertex, run.vertexCount);
      // The distance between the lowest and the highest value among the corners, used for
      // positions and for texture coordinates.
      const auto reach = [&](auto value) {
        const auto [low, high] = std::ranges::minmax(corners, {}, value);
        return value(high) - value(low);
      };
      box = {0, 0, reach([](const auto& c) { return c.position.x; }),
             reach([](const auto& c) { return c.position.y; })};
      part = {0, 0, reach([](const auto& c) { return c.uv.x; }), reach([](const auto& c) { return c.uv.y; })};
    }
    // Texture coordinates are fractions, so multiplying by the texture size gives the pixels of
    // the part in use. For a part of 200 by 100 pixels, a box of 100 by 50 gives a shape of 1,
    // while 110 by 50 gives 1.1 and is reported.
    const engine::Vec2 size = part.Size() * sprite->texture->Size();
    const float shape = box.width * size.y / (box.height * size.x);
    if (shape < 0.94f || shape > 1.06f) Add(image.Object(), "distorts its picture");
  }

  /// Lists must show at least two and a half rows (grids one and a half), unless a row fills a quarter of the screen.
  void CheckRows(const engine::ScrollView& list) {
    // A list that hides nothing shows all its rows, however few fit.
    if (!list.Vertical() || list.Hidden().y <= 0 || !list.Object().Get<ScrollViewContentController>()) return;
    const float enough = list.Content()->Get<engine::GridLayout>() ? 1.5f : 2.5f;
    for (SceneObject* row : list.Content()->Children())
      if (row->ActiveSelf() && row->Size().y > 0) {
        // The first active row with a height stands for all. With rows 100 high a list needs a
        // height of 250, or 150 as a grid; 240 is reported for a plain list, unless the canvas is
        // at most 400 high.
        if (list.Object().Size().y < enough * row->Size().y && row->Size().y < canvas_.Size().y / 4)
          Add(list.Object(), "shows too few of its rows");
        return;
      }
  }

  /// Returns false if the object is scrolled out of sight, so that nothing can be said about it.
  bool CheckPlace(SceneObject& object, Rect box, const Window& window) {
    const Rect shown = box.Intersected(window.rect);
    // One unit of tolerance keeps rounding from being reported.
    const bool cutX = !window.scrollsX && shown.width < box.width - 1;
    const bool cutY = !window.scrollsY && shown.height < box.height - 1;
    if (cutX || cutY) Add(object, "lies partly outside " + (window.of == screen_.Path() ? "the screen" : window.of));
    // Less than half visible in either direction counts as out of sight, even if a cut was
    // reported just before.
    if (shown.width < box.width / 2 || shown.height < box.height / 2) return false;
    // Samples the middle and four points nearer the corners of the visible part, so that a cover
    // over one side is noticed too. The first cover found ends the search.
    for (const engine::Vec2 part : {engine::Vec2{0.5f, 0.5f}, {0.2f, 0.3f}, {0.8f, 0.3f}, {0.2f, 0.7f}, {0.8f, 0.7f}}) {
      const engine::Vec2 point = engine::Vec2{shown.x, shown.y} + shown.Size() * part;
      const SceneObject* there = engine::Canvas::ObjectAt(canvas_.ToPixels(point));
      // The object's own children and whatever is drawn behind it don't cover it.
      if (!there || there->IsInside(object) || !LiesInFront(*there, object)) continue;
      Add(object, "is covered by " + there->Path());
      break;
    }
    return true;
  }

  void CompareTexts() {
    for (std::size_t i = 0; i < texts_.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const Rect both = texts_[i].letters.Intersected(texts_[j].letters);
        const float lower = std::min(texts_[i].letters.height, texts_[j].letters.height);
        // Slight contact is normal between lines. For heights of 20 and 32 the shared area must be
        // higher than 5 and wider than 2 to be reported.
        if (both.width > 2 && both.height > lower / 4)
          Add(*texts_[i].object, "'" + texts_[i].words + "' overlaps '" + texts_[j].words + "'");
      }
  }

  /// Buttons of shops may be golden even though they spend Starglass.
  bool IsShop() const { return screen_.Name().starts_with("Buy") || screen_.Name().starts_with("Store"); }
  static bool SpendsStarglass(const SceneObject& button) {
    // Recognises the price by the currency icon in the markup, on the button or on an active
    // object at any depth below it.
    const auto* text = button.Get<engine::Text>();
    return (text && text->GetText().find("icon_hard_currency") != std::string::npos) ||
           std::ranges::any_of(button.Children(),
                               [](SceneObject* child) { return child->ActiveSelf() && SpendsStarglass(*child); });
  }
  static std::u32string LettersIn(const engine::Text& text) {
    std::u32string words;
    // Works on parsed letters, so that digits and words inside markup tags are not mistaken for
    // text.
    for (const auto& letter : engine::RichText::Parse(text.GetText(), true).letters) words += letter.code;
    return words;
  }
  /// Letters of scripts that separate words by spaces, and digits.
  static bool IsLetter(char32_t code) {
    // The type is unsigned, so codes below the start of a range wrap to huge numbers and one
    // comparison covers both ends. Setting bit 32 maps capitals to small letters.
    return (code | 32) - U'a' < 26 || (code >= 0xC0 && code < 0x0E00) || code - U'0' < 10;
  }
  /// Initial names of players end with a number.
  static bool NamesThePlayer(const std::string& words) {
    return Session::Current().HasLocalPlayer() && words.find(LocalPlayer().AccountName()) != std::string::npos;
  }
  /// Four digits or more, except years.
  static bool HasBareAmount(const std::u32string& words) {
    std::u32string digits;
    // Runs one step past the end, so that digits at the very end are judged too.
    for (std::size_t i = 0; i <= words.size(); ++i) {
      if (i < words.size() && words[i] - U'0' < 10) {
        digits += words[i];
        continue;
      }
      // "12500" and "1500" are reported and "2024" is not. "12,500" passes, since the separator
      // splits it into runs of two and three digits.
      if (digits.size() > 4 || (digits.size() == 4 && !digits.starts_with(U"20"))) return true;
      digits.clear();
    }
    return false;
  }

  /// The box around the letters, in canvas coordinates.
  static Rect LettersOf(engine::Text& text) {
    const Rect box = text.Object().CanvasRect();
    const engine::Vec2 size = text.Object().Size();
    // Carets are in the object's own units, so they are scaled to its box on the canvas. An empty
    // side gets scale 1 to avoid dividing by zero.
    const engine::Vec2 scale{size.x > 0 ? box.width / size.x : 1, size.y > 0 ? box.height / size.y : 1};
    Rect letters = text.CaretAt(0);
    for (std::size_t i = 1; i <= text.GetText().size(); ++i) {
      const Rect caret = text.CaretAt(i);
      // The far edges must be taken before x and y move, because they are measured from the old
      // origin.
      const float right = std::max(letters.Right(), caret.x), top = std::max(letters.Top(), caret.Top());
      letters.x = std::min(letters.x, caret.x);
      letters.y = std::min(letters.y, caret.y);
      letters.width = right - letters.x;
      letters.height = top - letters.y;
    }
    return {box.x + letters.x * scale.x, box.y + letters.y * scale.y, letters.width * scale.x,
            letters.height * scale.y};
  }

  /// Whether the first object is drawn after the other. Parents are drawn before their children.
  static bool LiesInFront(const SceneObject& one, const SceneObject& other) {
    if (engine::Canvas::Of(one) != engine::Canvas::Of(other)) return false;  // maps are behind their screens
    const auto way = [](const SceneObject* object) {
      std::vector<std::size_t> indices;
      // Lists the sibling positions from the root down. Compared as vectors, {0, 3} is in front of
      // {0, 2, 5}, and a child's {0, 2, 1} is in front of its parent's {0, 2}.
      for (; object->Parent(); object = object->Parent()) indices.insert(indices.begin(), object->SiblingIndex());
      return indices;
    };
    return way(&one) > way(&other);
  }

  void Add(const SceneObject& part, const std::string& what) {
    std::string path = part.Path();
    // Shortens the path to the part below the screen, including the separator. The screen itself
    // and objects outside it keep their full path.
    if (part.IsInside(screen_) && &part != &screen_) path.erase(0, screen_.Path().size() + 1);
    lines_.push_back(path + ' ' + what);
  }

  SceneObject& screen_;
  engine::Canvas& canvas_;
  // Read from the current look for each run. The look must define "Accent" as a text that is a
  // valid colour, since nothing here handles its absence.
  const engine::Color gold_ = *engine::ColorFromText(*engine::Templates::Look().Find("Accent")->AsString());
  const SceneObject* golden_ = nullptr;  ///< the golden button of the screen
  std::vector<ShownText> texts_;
  std::vector<std::string> lines_;
};

}  // namespace corvane
