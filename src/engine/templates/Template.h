#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/Json.h"

namespace engine {

/// One object of a template.
struct TemplateNode {
  std::string name;
  std::string tag;
  std::optional<int> layer;
  bool active = true;
  Place place;
  std::vector<std::pair<std::string, corvane::JsonObject>> components;  ///< values by the names of their classes
  std::vector<TemplateNode> children;

  TemplateNode* Find(std::string_view name);  ///< the nearest of that name, itself included
  corvane::JsonObject* Values(std::string_view component);
};

/// A tree of named objects with components and values, as data. Every copy is built from the data again.
/// ```
/// { "name": "title", "use": "Panel", "text": "@welcome_title",
///   "place": { "anchors": "top", "size": [600, 80] },
///   "components": { "Text": { "size": 42, "color": "$Ink" },
///                   "HeroCard": { "parts": { "portrait": "frame/picture", "stars": null } } },
///   "change": { "frame": { "active": false } },
///   "children": [ ... ] }
/// ```
/// "use" begins with a copy of another template, which the rest changes and adds to; "change" reaches into it by name,
/// and "text" gives the nearest Text its words. "$Ink" stands for what the look says of that name. The parts that a
/// class binds are found by their names; "parts" gives paths to those called otherwise, and null for those that this
/// template does without. Whatever else is missing is placed plainly, in the object with the tag "rest" if there is
/// one.
class Template {
 public:
  /// Throws FormatError, naming the template and the place, for data that no copy could be built from.
  static std::shared_ptr<const Template> Parse(std::string name, std::string_view json);
  static std::shared_ptr<const Template> FromJson(std::string name, const corvane::JsonObject& data);
  /// One that stands among the values of its components: the same for every copy.
  std::shared_ptr<const Template> Inlined(std::string_view name, const corvane::JsonObject& data) const;

  const std::string& Name() const { return name_; }
  const TemplateNode& Root() const { return root_; }
  /// True once, for who checks a template at its first copy.
  bool FirstCopy() const { return !std::exchange(copied_, true); }
  /// Whether one of its parts calls the action of that name.
  bool Calls(std::string_view action) const;

  /// [x, y], or one number for both; throws FormatError.
  static Vec2 ToVec2(const corvane::JsonValue& value);

 private:
  std::string name_;
  TemplateNode root_;
  mutable bool copied_ = false;
  mutable std::map<const corvane::JsonObject*, std::shared_ptr<const Template>> inlined_;
};

}  // namespace engine
