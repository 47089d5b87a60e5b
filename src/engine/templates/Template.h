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

/// An object in a template.
struct TemplateNode {
  std::string name;
  std::string tag;
  std::optional<int> layer;
  bool active = true;
  Place place;
  std::vector<std::pair<std::string, corvane::JsonObject>> components;  ///< values by class name
  std::vector<TemplateNode> children;

  TemplateNode* Find(std::string_view name);  ///< the nearest node with this name, including itself
  corvane::JsonObject* Values(std::string_view component);
};

/// A tree of named objects with components and values, read from data. Each copy is built from this data:
/// ```
/// { "name": "title", "use": "Panel", "text": "@welcome_title",
///   "place": { "anchors": "top", "size": [600, 80] },
///   "components": { "Text": { "size": 42, "color": "$Ink" },
///                   "HeroCard": { "parts": { "portrait": "frame/picture", "stars": null } } },
///   "change": { "frame": { "active": false } },
///   "children": [ ... ] }
/// ```
/// "use" includes another template, which the other members change and extend. "change" modifies its objects by name.
/// "text" sets the nearest Text. "$Ink" is replaced by the value of this name in the look. Classes find their parts by
/// name. "parts" gives the path of a part with another name, or null for a part that this template omits. Other missing
/// parts are created in the object with the tag "rest", if there is one.
class Template {
 public:
  /// Throws FormatError with the template and position if the data is invalid.
  static std::shared_ptr<const Template> Parse(std::string name, std::string_view json);
  static std::shared_ptr<const Template> FromJson(std::string name, const corvane::JsonObject& data);
  /// Returns a template inside the values of a component. All copies share it.
  std::shared_ptr<const Template> Inlined(std::string_view name, const corvane::JsonObject& data) const;

  const std::string& Name() const { return name_; }
  const TemplateNode& Root() const { return root_; }
  /// True for the first call only, so that a template is checked once.
  bool FirstCopy() const { return !std::exchange(copied_, true); }
  /// True if one of its parts calls the action with this name.
  bool Calls(std::string_view action) const;

  /// Reads [x, y], or one number for both. Throws FormatError.
  static Vec2 ToVec2(const corvane::JsonValue& value);

 private:
  std::string name_;
  TemplateNode root_;
  mutable bool copied_ = false;
  mutable std::map<const corvane::JsonObject*, std::shared_ptr<const Template>> inlined_;
};

}  // namespace engine
