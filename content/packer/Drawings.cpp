/*
 * Reads the text language of drawings and turns a drawing into pixels, an area, a palette or the
 * text of all it depends on. Add stores the lines by name; the other public methods read them
 * again on each call and follow "use" lines into other drawings. DrawInto paints if its target is
 * a Painting and only collects the extent if it is a Measure, so both see the same shapes. The
 * field runs from 0 to 100, with y growing downwards.
 */
#include "content/packer/Drawings.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <numbers>

#include "engine/ColorText.h"
#include "foundation/Errors.h"

namespace corvane::content {

namespace {

using engine::Placing;
using engine::Vec2;

/// Reads the words of a line.
struct Words {
  std::string_view rest;

  std::string_view Next() {
    Skip();
    const std::string_view word = rest.substr(0, rest.find(' '));
    rest.remove_prefix(word.size());
    return word;
  }
  // Takes the word only as a whole, so "flat" does not match the start of "flatter". On failure
  // only leading spaces are gone, and the next test sees the same word.
  bool Take(std::string_view word) {
    Skip();
    if (!rest.starts_with(word) || (rest.size() > word.size() && rest[word.size()] != ' ')) return false;
    rest.remove_prefix(word.size());
    return true;
  }
  // Reads as far as the number goes: "1280x720" gives 1280 and leaves "x720". If there is no
  // number, the word stays for the next call.
  float NumberOr(float otherwise) {
    Skip();
    float number = 0;
    const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    if (error != std::errc()) return otherwise;
    rest.remove_prefix(std::size_t(end - rest.data()));
    return number;
  }
  void Skip() { rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size())); }
};

template <class Work>
void ForEachLine(std::string_view text, const Work& work) {
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    // The space in "# " tells a comment from a line that begins with a colour, such as #1D1729.
    if (!line.empty() && !line.starts_with("# ")) work(line);
  }
}

/// Adds the line to the messages of errors.
template <class Work>
void ForEachLine(std::string_view drawing, std::string_view lines, const Work& work) {
  ForEachLine(lines, [&](std::string_view line) {
    try {
      work(line);
    } catch (const FormatError& error) {
      // An error in a used drawing passes through here once for each level, so the message lists
      // the "use" lines from the outermost one down to the line that failed.
      throw FormatError("[" + std::string(drawing) + "] " + std::string(line) + ": " + error.what());
    }
  });
}

// Reads a colour with an optional step: "metal-2" looks up "metal" and lights it by -2 * 0.16 =
// -0.32. Names of colours therefore cannot contain + or -. Colours from "let" lines come before
// those known to the engine.
template <class Colors>
Paint ReadPaint(std::string_view word, const Colors& colors) {
  const std::size_t sign = word.find_first_of("+-");
  const std::string_view name = word.substr(0, sign);
  float steps = 0;
  if (sign != word.npos) {
    // from_chars accepts a minus but no plus, so only the plus is cut off.
    const std::string_view number = word.substr(sign + (word[sign] == '+' ? 1 : 0));
    std::from_chars(number.data(), number.data() + number.size(), steps);
  }
  if (const auto known = colors.find(name); known != colors.end()) return known->second.Lit(steps * 0.16f);
  const auto color = engine::ColorFromText(name);
  if (!color) throw FormatError("There is no colour '" + std::string(name) + "'");
  return Paint{float(color->r) / 255, float(color->g) / 255, float(color->b) / 255}.Lit(steps * 0.16f);
}

/// Moves all points of a path. Radii stay the same.
template <class Move>
std::string Moved(std::string_view path, const Move& move) {
  std::string moved;
  Words words{path};
  while (words.Skip(), !words.rest.empty()) {
    const char command = words.rest.front();
    // The letter is optional, since the second and third point of a curve follow without one and
    // are moved in later rounds.
    if (std::isalpha(static_cast<unsigned char>(command))) {
      moved += command;
      words.rest.remove_prefix(1);
      if (command == 'Z') continue;
    }
    const char* const start = words.rest.data();
    const float x = words.NumberOr(0);
    const Vec2 point = move(Vec2{x, words.NumberOr(0)});
    // Without this check, a character that is neither letter nor number would never be consumed
    // and the loop would not end.
    if (words.rest.data() == start) throw FormatError("An outline lacks a number");
    moved += std::to_string(point.x) + ' ' + std::to_string(point.y) + ' ';
    if (command == 'O') moved += std::to_string(words.NumberOr(1)) + ' ';
  }
  return moved;
}

/// Simulates the turn of a round head: points near its centre move most.
Vec2 Turned(Vec2 point, float by) {
  // With `by` 5, a point at x 50 moves by 5 and one at 63 by 5 * (1 - 0.25) = 3.75. Points up to
  // 24 and from 76 on stay where they are.
  const float side = (point.x - 50) / 26;
  return {point.x + by * std::max(0.0f, 1 - side * side), point.y};
}

/// Determines the extent of shapes.
struct Measure {
  // Inverted at first, so that right stays below left if nothing is included. Extent recognises an
  // empty drawing by this.
  float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;

  void Include(Vec2 point, float around) {
    left = std::min(left, point.x - around), right = std::max(right, point.x + around);
    top = std::min(top, point.y - around), bottom = std::max(bottom, point.y + around);
  }
  void Add(const Painting::Shape& shape, Paint) {
    if (shape.inside) return;
    const float scale = std::hypot(shape.placing.right.x, shape.placing.right.y);
    // Half of a line, or the outline of a shape, reaches beyond the points. A line of 3 at scale
    // 0.4 gives 1.5 * 0.4 + 0.5 = 1.1.
    const float around = (shape.line > 0 ? shape.line / 2 : shape.flat ? 0 : shape.edge) * scale + 0.5f;
    Words words{shape.path};
    Vec2 last;
    const auto point = [&] {
      const float x = words.NumberOr(0);
      return shape.placing({x, words.NumberOr(0)});
    };
    while (words.Skip(), !words.rest.empty()) {
      const char command = words.rest.front();
      words.rest.remove_prefix(1);
      if (command == 'O') {
        const Vec2 middle = point();
        Include(middle, words.NumberOr(1) * scale + around);
      } else if (command == 'C' || command == 'Q') {
        const Vec2 from = last, first = point(), second = command == 'C' ? point() : first;
        last = point();
        // Follows the curve itself at five places, since its control points can lie far outside
        // it.
        for (const float t : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f}) {
          const Vec2 a = Lerp(from, first, t), b = Lerp(first, second, t), c = Lerp(second, last, t);
          Include(command == 'C' ? Lerp(Lerp(a, b, t), Lerp(b, c, t), t) : Lerp(a, c, t), around);
        }
      } else if (command != 'Z') {
        Include(last = point(), around);
      }
    }
  }
  void AddGlow(Vec2 middle, float radius, Paint, float) { Include(middle, radius); }
};

Placing ReadPlacing(Words& words) {
  const Vec2 middle{words.NumberOr(50), words.NumberOr(50)};
  const float size = words.NumberOr(1), angle = words.NumberOr(0) * std::numbers::pi_v<float> / 180;
  Placing placing{Vec2{std::cos(angle), std::sin(angle)} * size, Vec2{-std::sin(angle), std::cos(angle)} * size, {}};
  if (words.Take("flip")) placing.right = placing.right * -1;
  // Brings the centre of the part to the given place. For "50 60 0.4" the scaled centre is at (20,
  // 20), so the origin becomes (30, 40).
  placing.origin = middle - placing({50, 50});
  return placing;
}

}  // namespace

// Comments and empty lines are not stored, so changing them does not change the result of Closure.
std::vector<std::string> Drawings::Add(std::string_view text, std::string_view folder) {
  std::vector<std::string> names;
  Drawing* drawing = nullptr;
  ForEachLine(text, [&](std::string_view line) {
    if (line.front() == '[') {
      Words words{line.substr(1, line.find(']') - 1)};
      names.push_back(std::string(folder) + std::string(words.Next()));
      const auto [place, added] = drawings_.try_emplace(names.back());
      if (!added) throw FormatError("There are two drawings '" + names.back() + "'");
      drawing = &place->second;
      drawing->height = drawing->width = static_cast<int>(words.NumberOr(128));
      if (words.rest.starts_with('x')) {
        words.rest.remove_prefix(1);
        drawing->height = static_cast<int>(words.NumberOr(128));
      }
    } else {
      if (!drawing) throw FormatError("A drawing begins with its name: [name]");
      (drawing->lines += line) += '\n';
    }
  });
  return names;
}

const Drawings::Drawing& Drawings::Find(std::string_view name) const {
  const auto drawing = drawings_.find(name);
  if (drawing == drawings_.end()) throw FormatError("There is no drawing '" + std::string(name) + "'");
  return drawing->second;
}

// `above` holds the names on the way down to this drawing. Each branch gets its own copy, so a
// drawing may use the same part twice, while a name found above itself means a circle.
std::string Drawings::Closure(std::string_view name, std::vector<std::string_view> above) const {
  const Drawing& drawing = Find(name);
  if (std::ranges::count(above, name) > 0) throw FormatError("It uses itself");
  above.push_back(name);
  std::string closure = std::to_string(drawing.width) + ' ' + std::to_string(drawing.height) + '\n' + drawing.lines;
  ForEachLine(name, drawing.lines, [&](std::string_view line) {
    Words words{line};
    if (words.Take("as")) words.Next();
    if (words.Take("use")) closure += Closure(words.Next(), above);
  });
  return closure;
}

engine::Pixels Drawings::Draw(std::string_view name) const {
  const Drawing& drawing = Find(name);
  // The painting is a square with the width of the drawing. For 1280x720 it has 1280 rows, of
  // which the first 720 are kept.
  Painting painting(drawing.width);
  DrawInto(painting, name, {}, {});
  engine::Pixels picture = painting.Picture();
  picture.height = std::min(drawing.height, drawing.width);
  picture.data.resize(std::size_t(picture.width) * std::size_t(picture.height) * 4);
  return picture;
}

engine::Rect Drawings::Extent(std::string_view name) const {
  Measure measure;
  DrawInto(measure, name, {}, {});
  if (measure.right <= measure.left) return {};
  return {measure.left, measure.top, measure.right - measure.left, measure.bottom - measure.top};
}

engine::Pixels Drawings::DrawPart(std::string_view name, engine::Rect field, float pixelsPerUnit) const {
  const float side = std::max(field.width, field.height);
  // Stretches the longer side of the area to the 100 units of a square painting. An area of 20 by
  // 50 at 3.5 pixels per unit gives a painting of 175 pixels, scale 2 and a part of 70 by 175. The
  // area must not be empty, since its side is a divisor below.
  Painting painting(std::max(1, static_cast<int>(std::ceil(side * pixelsPerUnit))));
  const float scale = 100 / side;
  DrawInto(painting, name, {.placing = {{scale, 0}, {0, scale}, Vec2{-field.x, -field.y} * scale}}, {});
  const engine::Pixels all = painting.Picture();
  const auto pixels = [&](float length) {
    return std::min(all.width, static_cast<int>(std::ceil(length * pixelsPerUnit)));
  };
  engine::Pixels part{pixels(field.width), pixels(field.height), {}};
  for (int y = 0; y < part.height; ++y) {
    const auto row = all.data.begin() + std::ptrdiff_t(y) * all.width * 4;
    part.data.insert(part.data.end(), row, row + std::ptrdiff_t(part.width) * 4);
  }
  return part;
}

std::string Drawings::Palette(std::string_view name) const {
  Colors colors;
  std::string lines;
  Collect(name, colors, lines);
  return lines;
}

void Drawings::Collect(std::string_view name, Colors& colors, std::string& lines) const {
  ForEachLine(name, Find(name).lines, [&](std::string_view line) {
    Words words{line};
    if (words.Take("as") && words.Next() == "held") return;
    if (words.Take("let")) {
      const std::string color(words.Next());
      const Paint paint = ReadPaint(words.Next(), colors);
      if (!colors.emplace(color, paint).second) return;
      char text[8];
      const auto byte = [](float part) {
        return static_cast<unsigned>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
      };
      // Writes the final colour, so the line does not depend on other names. The clamp keeps each
      // part at two digits, and # with six digits and the end mark fills the 8 characters.
      std::snprintf(text, sizeof text, "#%02X%02X%02X", byte(paint.red), byte(paint.green), byte(paint.blue));
      lines += "let " + color + ' ' + text + '\n';
    } else if (words.Take("use")) {
      Collect(words.Next(), colors, lines);
    }
  });
}

template <class Target>
void Drawings::DrawInto(Target& target, std::string_view name, const Use& use, Colors colors) const {
  ForEachLine(name, Find(name).lines, [&](std::string_view line) {
    Words words{line};
    if (words.Take("let")) {
      std::string color(words.Next());
      // emplace keeps an existing colour, which is how a drawing overrides those of its parts.
      // `colors` is a copy, so the colours of a part do not come back to its user.
      colors.emplace(std::move(color), ReadPaint(words.Next(), colors));
      return;
    }
    const std::string_view layer = words.Take("as") ? words.Next() : use.layer;
    if (words.Take("use")) {
      const std::string_view part = words.Next();
      Placing placing = ReadPlacing(words);
      Use inner{.only = use.only, .layer = layer, .turned = use.turned};
      // A part without a place of its own passes the turn on to its points. One that is placed
      // moves as a whole: with its centre at x 63 and a turn of 5, by 3.75.
      if (placing.origin != Vec2{} && use.turned != 0) {  // turn only the part's place
        const Vec2 middle = placing({50, 50});
        placing.origin += Turned(middle, use.turned) - middle;
        inner.turned = 0;
      }
      inner.placing = use.placing * placing;
      if (words.Take("turned")) inner.turned = words.NumberOr(5);
      // An empty `only` selects the lines without a layer. The layer is reset, or else the plain
      // lines of the part would count as lines of this layer and be skipped.
      if (words.Take("bare")) inner.only = "", inner.layer = {};
      if (words.Take("only")) inner.only = words.Next(), inner.layer = {};
      DrawInto(target, part, inner, colors);
      return;
    }
    // Comes after "use", because a part can contain lines of the selected layer even if the line
    // that uses it has none.
    if (use.only && *use.only != layer) return;
    const Placing& placing = use.placing;
    const Paint paint = ReadPaint(words.Next(), colors);
    if (words.Take("glow")) {
      const Vec2 middle = placing(Turned({words.NumberOr(50), words.NumberOr(50)}, use.turned));
      const float radius = words.NumberOr(50) * std::hypot(placing.right.x, placing.right.y);
      target.AddGlow(middle, radius, paint, words.NumberOr(1));
      return;
    }
    Painting::Shape shape;
    shape.placing = placing;
    // Goes round again after a match, so these words can stand in different orders before the
    // outline.
    for (bool more = true; more;) {
      more = false;
      if (words.Take("inside")) more = shape.inside = true;
      if (words.Take("flat")) more = shape.flat = true;
      if (words.Take("line")) more = (shape.line = words.NumberOr(2)) > 0;
      if (words.Take("edge")) more = true, shape.edge = words.NumberOr(1.6f);
      if (words.Take("faint")) more = true, shape.opacity = words.NumberOr(0.5f);
    }
    words.Skip();
    shape.path = words.rest;
    const std::string turned =
        use.turned != 0 ? Moved(words.rest, [&](Vec2 point) { return Turned(point, use.turned); }) : std::string();
    if (!turned.empty()) shape.path = turned;
    target.Add(shape, paint);
  });
}

}  // namespace corvane::content
