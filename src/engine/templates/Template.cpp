/*
 * Reads template data into a tree of nodes that copies are later built from. Apply does the work:
 * it starts from the included template, puts the members of the data over it, and calls itself for
 * changed objects and children. Names of the look are replaced while reading, so a finished tree
 * holds plain values. Errors travel up as exceptions and collect their path on the way, and
 * FromJson adds the name of the template.
 */
#include "engine/templates/Template.h"

#include <deque>

#include "engine/Templates.h"

namespace engine {
namespace {

using corvane::FormatError;
using corvane::JsonArray;
using corvane::JsonObject;
using corvane::JsonValue;

struct Anchors {
  std::string_view name;
  Vec2 min, max;
};
// Fractions of the parent, with y pointing up. An axis where min and max differ is stretched, and
// this difference decides below whether a size or margins apply to it.
constexpr Anchors anchorNames[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},
    {"topLeft", {0, 1}, {0, 1}},
    {"topRight", {1, 1}, {1, 1}},
    {"bottomLeft", {0, 0}, {0, 0}},
    {"bottomRight", {1, 0}, {1, 0}},
    {"stretch", {0, 0}, {1, 1}},
    {"stretchTop", {0, 1}, {1, 1}},
    {"stretchBottom", {0, 0}, {1, 0}},
    {"stretchLeft", {0, 0}, {0, 1}},
    {"stretchRight", {1, 0}, {1, 1}},
    {"stretchMiddle", {0, 0.5f}, {1, 0.5f}},
    {"stretchCenter", {0.5f, 0}, {0.5f, 1}},
};

/// Reads an array of numbers. A single number is used for all.
template <std::size_t N>
std::array<float, N> Numbers(const JsonValue& value) {
  std::array<float, N> numbers;
  const JsonArray* array = value.AsArray();
  if (array && array->Size() != N) throw FormatError("needs " + std::to_string(N) + " numbers");
  for (std::size_t i = 0; i < N; ++i) numbers[i] = (array ? array->At(i) : value).To<float>();
  return numbers;
}

void SetAnchors(Place& place, const JsonValue& value) {
  const std::string* name = value.AsString();
  // Four numbers set only the anchors. A name also moves the pivot to their middle and clears the
  // size on stretched axes, so "stretchTop" gives the pivot (0.5, 1) and a width of 0, which fills
  // the parent's width.
  if (!name) {
    const auto [left, low, right, high] = Numbers<4>(value);
    place.anchorMin = {left, low};
    place.anchorMax = {right, high};
    return;
  }
  for (const Anchors& anchors : anchorNames) {
    if (anchors.name != *name) continue;
    place.anchorMin = anchors.min;
    place.anchorMax = anchors.max;
    place.pivot = (anchors.min + anchors.max) * 0.5f;
    if (anchors.min.x != anchors.max.x) place.size.x = 0;
    if (anchors.min.y != anchors.max.y) place.size.y = 0;
    return;
  }
  throw FormatError("uses the unknown anchors '" + *name + "'");
}

/// Reads the distances from the anchored edges: left, right, top, bottom.
void SetMargins(Place& place, const JsonValue& value) {
  // On a stretched axis the size is relative to the anchored span. With "stretch", left 10 and
  // right 20 give the width -30 and x = 10 * 0.5 - 20 * 0.5 = -5. On other axes the size stays,
  // and the pivot decides which margin counts: with "topLeft" these are left and top.
  const auto [left, right, top, bottom] = Numbers<4>(value);
  if (place.anchorMin.x != place.anchorMax.x) place.size.x = -left - right;
  if (place.anchorMin.y != place.anchorMax.y) place.size.y = -top - bottom;
  place.position = {left * (1 - place.pivot.x) - right * place.pivot.x,
                    bottom * (1 - place.pivot.y) - top * place.pivot.y};
}

// In this order, because later ones depend on earlier ones.
constexpr std::pair<std::string_view, void (*)(Place&, const JsonValue&)> placeMembers[] = {
    {"anchors", SetAnchors},
    {"pivot", [](Place& place, const JsonValue& value) { place.pivot = Template::ToVec2(value); }},
    {"size", [](Place& place, const JsonValue& value) { place.size = Template::ToVec2(value); }},
    {"margins", SetMargins},
    {"position", [](Place& place, const JsonValue& value) { place.position = Template::ToVec2(value); }},
    {"scale", [](Place& place, const JsonValue& value) { place.scale = Template::ToVec2(value); }},
    {"rotation", [](Place& place, const JsonValue& value) { place.rotation = value.To<float>(); }},
};

/// Replaces names of the look by their values.
JsonValue Resolved(const JsonValue& value) {
  // The value from the look is returned as it is, without replacing names inside it again.
  if (const std::string* text = value.AsString(); text && text->starts_with('$')) {
    const JsonValue* found = Templates::Look().Find(std::string_view(*text).substr(1));
    if (!found) throw FormatError("uses '" + *text + "', which the look does not define");
    return *found;
  }
  if (const JsonArray* array = value.AsArray()) {
    JsonArray copy;
    for (const JsonValue& element : *array) copy.Add(Resolved(element));
    return copy;
  }
  if (const JsonObject* object = value.AsObject()) {
    JsonObject copy;
    for (const auto& [name, member] : *object) copy.Put(name, Resolved(member));
    return copy;
  }
  return value;
}

const JsonObject& ObjectOf(const JsonValue& value) {
  if (const JsonObject* object = value.AsObject()) return *object;
  throw FormatError("must be an object");
}

/// Searches the object itself, then level by level below it.
template <class Accepts>
TemplateNode* Nearest(TemplateNode& top, Accepts&& accepts) {
  std::deque<TemplateNode*> next{&top};
  while (!next.empty()) {
    TemplateNode* node = next.front();
    next.pop_front();
    if (accepts(*node)) return node;
    for (TemplateNode& child : node->children) next.push_back(&child);
  }
  return nullptr;
}

void Apply(const JsonObject& data, TemplateNode& node, int depth);

// Adds the path to the message of any error.
template <class Action>
void At(std::string_view where, Action&& action) {
  try {
    action();
  } catch (const std::exception& error) {
    const std::string_view what = error.what();
    // Nested calls join their parts: "needs 2 numbers" becomes "/size needs 2 numbers", then
    // "/place/size needs 2 numbers". A space is added only before the message itself.
    throw FormatError(std::string(where) + (what.starts_with('/') ? "" : " ") + std::string(what));
  }
}

void SetPlace(TemplateNode& node, const JsonObject& data) {
  std::size_t known = 0;
  // Follows the order of the table, not of the data, so margins see the final anchors and pivot
  // wherever they are written.
  for (const auto& [name, set] : placeMembers) {
    const JsonValue* value = data.Find(name);
    if (!value) continue;
    ++known;
    At("/" + std::string(name), [&, set = set] { set(node.place, Resolved(*value)); });
  }
  // Each known member was counted once, so a higher number in the data means that something else
  // is there.
  if (known != data.Size()) throw FormatError("has an unknown member in its place");
}

void SetComponents(TemplateNode& node, const JsonObject& data) {
  for (const auto& [name, values] : data) {
    // A component that came with "use" is changed member by member and keeps its other values. A
    // new one goes to the end, and copies add components in this order.
    JsonObject* const known = node.Values(name);
    JsonObject& own = known ? *known : node.components.emplace_back(name, JsonObject()).second;
    At("/" + name, [&] {
      for (const auto& [member, value] : ObjectOf(values)) {
        // "parts" is merged one level deeper. If the included template has paths for portrait and
        // stars, setting stars to null keeps the path of portrait.
        const JsonObject* parts = member == "parts" ? own.FindObject(member) : nullptr;
        if (!parts) {
          own.Put(member, Resolved(value));
          continue;
        }
        JsonObject all = *parts;  // copied, because the included template keeps its own
        for (const auto& [part, path] : ObjectOf(value)) all.Put(part, path);
        own.Put(member, all);
      }
    });
  }
}

void Apply(const JsonObject& data, TemplateNode& node, int depth) {
  // The depth grows with each nested child or change.
  if (depth > 60) throw FormatError("is nested too deeply");
  // Comes before the loop, wherever "use" is written, because it replaces the whole node,
  // including its name. The node is a copy, so later members do not alter the included template.
  if (const JsonValue* base = data.Find("use")) {
    const auto used = Templates::Find(base->To<std::string>());
    if (!used) throw FormatError("uses the template '" + base->To<std::string>() + "', which does not exist");
    node = used->Root();
  }
  for (const auto& [member, value] : data) {
    At("/" + member, [&, &member = member, &value = value] {
      if (member == "name")
        node.name = value.To<std::string>();
      else if (member == "tag")
        node.tag = value.To<std::string>();
      else if (member == "layer")
        node.layer = value.To<int>();
      else if (member == "active")
        node.active = value.To<bool>();
      else if (member == "place")
        SetPlace(node, ObjectOf(value));
      else if (member == "components")
        SetComponents(node, ObjectOf(value));
      else if (member == "change")
        for (const auto& [name, change] : ObjectOf(value)) {
          // The search includes this node, and the nearest match wins if several objects share the
          // name.
          TemplateNode* part = node.Find(name);
          if (!part) throw FormatError("changes '" + name + "', which does not exist");
          Apply(ObjectOf(change), *part, depth + 1);
        }
      else if (member == "children") {
        if (!value.AsArray()) throw FormatError("must be an array");
        // New children are appended, so they follow those of the included template.
        for (std::size_t i = 0; i < value.AsArray()->Size(); ++i)
          At("/" + std::to_string(i),
             [&] { Apply(ObjectOf(value.AsArray()->At(i)), node.children.emplace_back(), depth + 1); });

      } else if (member != "use" && member != "text")
        throw FormatError("is not a valid member of a template");
    });
  }
  // Applied last, so that it also finds a Text that this template adds through its components or
  // children.
  if (const JsonValue* words = data.Find("text"))
    At("/text", [&] {
      JsonObject* text = nullptr;
      Nearest(node, [&](TemplateNode& part) { return (text = part.Values("Text")) != nullptr; });
      if (!text) throw FormatError("has no Text to apply to");
      // Not passed through Resolved, so words that begin with "$" stay as written.
      text->Put("text", *words);
    });
}

}  // namespace

TemplateNode* TemplateNode::Find(std::string_view wanted) {
  return Nearest(*this, [&](const TemplateNode& node) { return node.name == wanted; });
}

// The pointer leads into the vector and must not be kept while components are added.
JsonObject* TemplateNode::Values(std::string_view component) {
  for (auto& [name, values] : components)
    if (name == component) return &values;
  return nullptr;
}

std::shared_ptr<const Template> Template::Parse(std::string name, std::string_view json) {
  JsonObject data;
  // Covers only the parsing, because FromJson adds the name to its own errors and would otherwise
  // repeat it.
  At("Template " + name, [&] { data = JsonObject::Parse(json); });
  return FromJson(std::move(name), data);
}

std::shared_ptr<const Template> Template::FromJson(std::string name, const JsonObject& data) {
  const auto result = std::make_shared<Template>();
  result->name_ = name;
  // The root is named after the template unless "use" or "name" replaces this.
  result->root_.name = name;
  At("Template " + name, [&] { Apply(data, result->root_, 0); });
  return result;
}

std::shared_ptr<const Template> Template::Inlined(std::string_view name, const JsonObject& data) const {
  // The address is the key, so the data must belong to this template, whose tree no longer changes
  // once it is built. If FromJson throws, the entry stays null and the next call tries again.
  std::shared_ptr<const Template>& known = inlined_[&data];
  if (!known) known = FromJson(std::string(name), data);
  return known;
}

bool Template::Calls(std::string_view action) const {
  // Looks at string members of components whose names start with "on", such as "onClick". A
  // std::function is needed because the search calls itself.
  const std::function<bool(const TemplateNode&)> search = [&](const TemplateNode& node) {
    for (const auto& [name, values] : node.components)
      for (const auto& [member, value] : values)
        if (member.starts_with("on") && value.AsString() && *value.AsString() == action) return true;
    return std::any_of(node.children.begin(), node.children.end(), search);
  };
  return search(root_);
}

Vec2 Template::ToVec2(const JsonValue& value) {
  const auto [x, y] = Numbers<2>(value);
  return {x, y};
}

}  // namespace engine
