#include "content/packer/Drawings.h"

#include <charconv>
#include <cmath>
#include <numbers>

#include "engine/ColorText.h"
#include "foundation/Errors.h"

namespace corvane::content {

namespace {

using engine::Placing;
using engine::Vec2;

/// The words of a line.
struct Words {
  std::string_view rest;

  std::string_view Next() {
    Skip();
    const std::string_view word = rest.substr(0, rest.find(' '));
    rest.remove_prefix(word.size());
    return word;
  }
  bool Take(std::string_view word) {
    Skip();
    if (!rest.starts_with(word) || (rest.size() > word.size() && rest[word.size()] != ' ')) return false;
    rest.remove_prefix(word.size());
    return true;
  }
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
    if (!line.empty() && !line.starts_with("# ")) work(line);
  }
}

/// The same for the lines of a drawing: errors say which.
template <class Work>
void ForEachLine(std::string_view drawing, std::string_view lines, const Work& work) {
  ForEachLine(lines, [&](std::string_view line) {
    try {
      work(line);
    } catch (const FormatError& error) {
      throw FormatError("[" + std::string(drawing) + "] " + std::string(line) + ": " + error.what());
    }
  });
}

template <class Colors>
Paint ReadPaint(std::string_view word, const Colors& colors) {
  const std::size_t sign = word.find_first_of("+-");
  const std::string_view name = word.substr(0, sign);
  float steps = 0;
  if (sign != word.npos) {
    const std::string_view number = word.substr(sign + (word[sign] == '+' ? 1 : 0));
    std::from_chars(number.data(), number.data() + number.size(), steps);
  }
  if (const auto known = colors.find(name); known != colors.end()) return known->second.Lit(steps * 0.16f);
  const auto color = engine::ColorFromText(name);
  if (!color) throw FormatError("There is no colour '" + std::string(name) + "'");
  return Paint{float(color->r) / 255, float(color->g) / 255, float(color->b) / 255}.Lit(steps * 0.16f);
}

Placing ReadPlacing(Words& words) {
  const Vec2 middle{words.NumberOr(50), words.NumberOr(50)};
  const float size = words.NumberOr(1), angle = words.NumberOr(0) * std::numbers::pi_v<float> / 180;
  Placing placing{Vec2{std::cos(angle), std::sin(angle)} * size, Vec2{-std::sin(angle), std::cos(angle)} * size, {}};
  if (words.Take("flip")) placing.right = placing.right * -1;
  placing.origin = middle - placing({50, 50});
  return placing;
}

}  // namespace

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

std::string Drawings::Closure(std::string_view name, std::vector<std::string_view> above) const {
  const Drawing& drawing = Find(name);
  if (std::ranges::count(above, name) > 0) throw FormatError("It uses itself");
  above.push_back(name);
  std::string closure = std::to_string(drawing.width) + ' ' + std::to_string(drawing.height) + '\n' + drawing.lines;
  ForEachLine(name, drawing.lines, [&](std::string_view line) {
    if (Words words{line}; words.Take("use")) closure += Closure(words.Next(), above);
  });
  return closure;
}

engine::Pixels Drawings::Draw(std::string_view name) const {
  const Drawing& drawing = Find(name);
  Painting painting(drawing.width);
  DrawInto(painting, name, {}, {});
  engine::Pixels picture = painting.Picture();
  picture.height = std::min(drawing.height, drawing.width);
  picture.data.resize(std::size_t(picture.width) * std::size_t(picture.height) * 4);
  return picture;
}

void Drawings::DrawInto(Painting& painting, std::string_view name, const Placing& placing, Colors colors) const {
  ForEachLine(name, Find(name).lines, [&](std::string_view line) {
    Words words{line};
    if (words.Take("let")) {
      std::string color(words.Next());
      colors.emplace(std::move(color), ReadPaint(words.Next(), colors));
      return;
    }
    if (words.Take("use")) {
      const std::string_view part = words.Next();
      DrawInto(painting, part, placing * ReadPlacing(words), colors);
      return;
    }
    const Paint paint = ReadPaint(words.Next(), colors);
    if (words.Take("glow")) {
      const Vec2 middle = placing({words.NumberOr(50), words.NumberOr(50)});
      const float radius = words.NumberOr(50) * std::hypot(placing.right.x, placing.right.y);
      painting.AddGlow(middle, radius, paint, words.NumberOr(1));
      return;
    }
    Painting::Shape shape;
    shape.placing = placing;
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
    painting.Add(shape, paint);
  });
}

}  // namespace corvane::content
