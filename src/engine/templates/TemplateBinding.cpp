/*
 * Connects a component with its template. While the component's Bind runs, it asks for values,
 * parts and actions by name. Values come from the data, parts are searched in the objects, and
 * required parts that are not found are built in a plain frame. Finish then gives required actions
 * a button if the template does not call them, and reports members that the component did not ask
 * for. Actions are stored on the component's object and found later by climbing from the caller to
 * its parents.
 */
#include "engine/templates/TemplateBinding.h"

#include <deque>

#include "engine/ColorText.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "foundation/Logger.h"
#include "foundation/TypeName.h"

namespace engine {
namespace {

using corvane::JsonArray;
using corvane::JsonObject;
using corvane::JsonValue;
using corvane::Logger;

/// Actions that parts of the template can call by name.
class BoundActions : public Component {
 public:
  // The transparent comparison lets FindAction search with a string_view without building a
  // string.
  std::map<std::string, std::function<void()>, std::less<>> byName;
};

/// Searches level by level below the object.
template <class Accepts>
SceneObject* Nearest(const SceneObject& above, Accepts&& accepts) {
  std::deque<const SceneObject*> next{&above};
  while (!next.empty()) {
    for (SceneObject* child : next.front()->Children()) {
      if (accepts(*child)) return child;
      next.push_back(child);
    }
    next.pop_front();
  }
  return nullptr;
}

/// Extracts the common part of names such as "OnPowerUpClicked" and "powerUpButton".
std::string Topic(std::string_view name) {
  // Each ending is tried once, in this order: "OnPowerUpClicked" loses "On", "ed" and "Click", and
  // "powerUpButton" loses "Button", so both give "powerup". "ed" must come first, because "Tapp"
  // and "Toggl" are what it leaves of "Tapped" and "Toggled".
  for (const std::string_view start : {"m_", "_", "On"})
    if (name.starts_with(start)) name.remove_prefix(start.size());
  for (const std::string_view end : {"ed", "Click", "Press", "Tapp", "Toggl", "Button", "Btn", "Toggle"})
    if (name.ends_with(end)) name.remove_suffix(end.size());
  std::string topic(name);
  for (char& c : topic) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return topic;
}

}  // namespace

// Errors are logged here instead of passed on, so the other components of the copy are still
// bound. Finish is skipped after an error.
void TemplateBinding::Bind(Component& component, const JsonObject* values, Copying& copy) {
  TemplateBinding binding(component, values, copy);
  try {
    component.Bind(binding);
    binding.Finish();
  } catch (const std::exception& error) {
    Logger::Exception(error,
                      "Cannot bind " + corvane::TypeName(typeid(component)) + " on " + component.Object().Path());
  }
}

void TemplateBinding::Finish() {
  // Waits until the component has asked for everything, because a plain part made for it may
  // already be the right button.
  for (const std::string& action : actions_) OfferAction(action);
  if (!copy_.Checks() || !values_) return;
  ReportUnasked(*values_);
  if (const JsonObject* parts = values_->FindObject("parts")) ReportUnasked(*parts);
}

void TemplateBinding::ReportUnasked(const JsonObject& members) {
  // Values and parts share the list of requested names, which is filled only for a copy that
  // checks.
  for (const auto& [name, value] : members)
    if (name != "parts" && std::find(asked_.begin(), asked_.end(), name) == asked_.end())
      Refuse(name, "is nothing that its class asks for");
}

void TemplateBinding::Refuse(std::string_view name, const std::string& why) {
  if (!copy_.Checks()) return;  // already reported for the first copy
  Logger::Error("Template " + (copy_.Source() ? copy_.Source()->Name() : "") + ": '" + std::string(name) + "' of " +
                corvane::TypeName(typeid(component_)) + " on " + component_.Object().Path() + " " + why);
}

// --- values ---

template <class Convert>
void TemplateBinding::Take(std::string_view name, Convert&& convert) {
  // Noted even if the value is absent. Without a value the caller's default stays, and a failed
  // conversion is reported without stopping the rest of the binding.
  if (copy_.Checks()) asked_.emplace_back(name);
  const JsonValue* value = values_ ? values_->Find(name) : nullptr;
  if (!value) return;
  try {
    convert(*value);
  } catch (const std::exception& error) {
    Refuse(name, std::string("cannot be used: ") + error.what());
  }
}

void TemplateBinding::Read(std::string_view name, bool& value) {
  Take(name, [&](const JsonValue& from) { value = from.To<bool>(); });
}
void TemplateBinding::Read(std::string_view name, std::int32_t& value) {
  Take(name, [&](const JsonValue& from) { value = from.To<std::int32_t>(); });
}
void TemplateBinding::Read(std::string_view name, float& value) {
  Take(name, [&](const JsonValue& from) { value = from.To<float>(); });
}
void TemplateBinding::Read(std::string_view name, std::string& value) {
  Take(name, [&](const JsonValue& from) { value = from.To<std::string>(); });
}
void TemplateBinding::Read(std::string_view name, Vec2& value) {
  Take(name, [&](const JsonValue& from) { value = Template::ToVec2(from); });
}
void TemplateBinding::Read(std::string_view name, Color& value) {
  Take(name, [&](const JsonValue& from) {
    const auto color = ColorFromText(from.To<std::string>());
    if (!color) throw corvane::FormatError("'" + from.To<std::string>() + "' is not a color");
    value = *color;
  });
}
void TemplateBinding::Read(std::string_view name, std::vector<std::string>& value) {
  Take(name, [&](const JsonValue& from) {
    // Runs only if the member exists, so a default list survives otherwise. A single string
    // becomes a list of one.
    value.clear();
    if (!from.AsArray()) return value.push_back(from.To<std::string>());
    for (const JsonValue& text : *from.AsArray()) value.push_back(text.To<std::string>());
  });
}
void TemplateBinding::Read(std::string_view name, PrototypeBase& value) {
  Take(name, [&](const JsonValue& from) {
    const JsonObject* inlined = from.AsObject();
    // An object is a template written in place, a string names another one. The first case needs a
    // source, which a copy has whenever Copying passes values.
    const auto source = inlined ? copy_.Source()->Inlined(name, *inlined) : Templates::Find(from.To<std::string>());
    if (!source) throw corvane::KeyError("unknown template " + from.To<std::string>());
    value.SetTemplate(source);
  });
}

// --- parts ---

const JsonValue* TemplateBinding::PathOf(std::string_view name) {
  // A null pointer means that the template says nothing about this part. A JSON null is returned
  // as a value, and Follow takes it as a part left out on purpose.
  if (copy_.Checks()) asked_.emplace_back(name);
  const JsonObject* parts = values_ ? values_->FindObject("parts") : nullptr;
  return parts ? parts->Find(name) : nullptr;
}

/// True if the object can be the part. Classes without a template of their own are added to the object with the name.
bool TemplateBinding::Holds(SceneObject& object, const OptionalClass& type) {
  // Not a pure test: true may mean that the component has just been added and bound. Abstract
  // classes and classes with a plain template are refused, because they cannot simply be added
  // here.
  if (!type || type->On(object)) return true;
  const Templates::Kind* kind = Templates::KindOf(*type->type);
  if (!type->add || (kind && !kind->plain.empty())) return false;
  copy_.Attach(object, *type);
  return true;
}

SceneObject* TemplateBinding::Named(std::string_view name, const OptionalClass& type) {
  // An object that already has the component wins, even if another one with this name is nearer.
  // Only if there is none may Holds add the class to the nearest object with the name.
  const auto named = [&](const SceneObject& object) { return object.Name() == name; };
  const auto holding = [&](const SceneObject& object) { return named(object) && type->On(object); };
  if (SceneObject* found = type ? Nearest(component_.Object(), holding) : nullptr) return found;
  SceneObject* found = Nearest(component_.Object(), named);
  return found && Holds(*found, type) ? found : nullptr;
}

SceneObject* TemplateBinding::Follow(std::string_view name, const JsonValue& path, const OptionalClass& type) {
  if (path.IsNull()) return nullptr;
  const std::string way = path.To<std::string>();
  if (way == "." && Holds(component_.Object(), type)) return &component_.Object();
  // Search below the component first, then around it.
  for (SceneObject* around = &component_.Object(); around; around = around->Parent()) {
    if (SceneObject* found = around->Find(way); found && Holds(*found, type)) return found;
    if (around == &copy_.Root()) break;
  }
  Refuse(name, "is nowhere at '" + way + "'");
  return nullptr;
}

SceneObject* TemplateBinding::Part(std::string_view name, const OptionalClass& type, Need need) {
  // A given path is final: if it is null or leads nowhere, no plain part replaces it.
  if (const JsonValue* path = PathOf(name)) return Follow(name, *path, type);
  SceneObject* found = Named(name, type);
  return found || need == Need::Optional ? found : MakePlain(std::string(name), type);
}

std::vector<SceneObject*> TemplateBinding::Parts(std::string_view name, const OptionalClass& type, Need need,
                                                 int plainly) {
  std::vector<SceneObject*> parts;
  const JsonValue* path = PathOf(name);
  if (path && path->AsArray()) {
    for (const JsonValue& one : *path->AsArray())
      if (SceneObject* part = Follow(name, one, type)) parts.push_back(part);
    return parts;
  }
  const auto numbered = [&](int i) { return Named(std::string(name) + std::to_string(i), type); };
  // The count ends at the first gap: "star1", "star2" and "star4" give two parts. An object named
  // just "star" goes before them.
  if (SceneObject* part = numbered(1)) {
    if (SceneObject* first = Named(name, type)) parts.push_back(first);
    for (int i = 2; part; part = numbered(i++)) parts.push_back(part);
    return parts;
  }
  // Without numbers, the name or path stands for a group, and its children that can hold the class
  // are the parts.
  if (SceneObject* group = path ? Follow(name, *path, std::nullopt) : Named(name, std::nullopt)) {
    for (SceneObject* child : group->Children())
      if (Holds(*child, type)) parts.push_back(child);
    // A group without fitting children counts as the only part, but not if it is the component's
    // own object.
    if (parts.empty() && group != &component_.Object() && Holds(*group, type)) parts.push_back(group);
    return parts;
  }
  // A path, even null, prevents plain parts. Otherwise a count of 3 makes "star1" to "star3".
  if (!path && need == Need::Required)
    for (int i = 1; i <= plainly; ++i)
      if (SceneObject* part = MakePlain(std::string(name) + std::to_string(i), type)) parts.push_back(part);
  return parts;
}

// --- parts without a place in the template ---

namespace {
/// The frame for parts that no template places.
class PlainFrame : public Component {
 public:
  // Kept on the object, so that several components on it share one frame.
  SceneObject* rest = nullptr;
  SceneObject* buttons = nullptr;
};

SceneObject* Tagged(const SceneObject& above, std::string_view tag) {
  return Nearest(above, [&](const SceneObject& part) { return part.tag == tag; });
}
}  // namespace

SceneObject& TemplateBinding::Frame() {
  if (frame_) return *frame_;
  SceneObject* object = &component_.Object();
  // Another binding on this object may have built the frame already. Otherwise an object tagged
  // "rest" is used, and a new frame is built only if there is none.
  if (const PlainFrame* frame = object->Get<PlainFrame>()) {
    buttons_ = frame->buttons;
    return *(frame_ = frame->rest);
  }
  if (SceneObject* rest = Tagged(*object, "rest")) return *(frame_ = rest);

  PlainFrame& frame = object->Add<PlainFrame>();
  if (copy_.Source()) {  // its own look stays unchanged
    object = &SceneObject::Create("rest", object);
    frameName_ = "PlainBox";
  }
  Templates::Dress(*object, frameName_, Templates::Caption(component_.Object().Name()));
  SceneObject* rest = Tagged(*object, "rest");
  // A frame without a "rest" of its own takes the parts directly.
  frame.rest = frame_ = rest ? rest : object;
  frame.buttons = buttons_ = Tagged(*object, "buttons");
  frame_->tag.clear();  // prevents other parts from using it
  return *frame_;
}

/// Some frames have a row for buttons, which is hidden while it is empty.
SceneObject& TemplateBinding::ButtonFrame() {
  SceneObject& frame = Frame();
  if (!buttons_) return frame;
  // Shows the row and everything between it and the component's object. The loop ends because the
  // row was found below that object.
  for (SceneObject* object = buttons_; object != &component_.Object(); object = object->Parent())
    object->SetActive(true);
  return *buttons_;
}

SceneObject* TemplateBinding::MakePlain(const std::string& name, const OptionalClass& type) {
  static int depth = 0;  // classes may contain parts of their own type
  // Building a part binds its components, which may ask for plain parts again. The limit ends this
  // after five levels, and the caller gets null.
  if (depth > 4) return nullptr;
  ++depth;
  SceneObject* part = nullptr;
  const bool isButton = type && *type->type == typeid(Button);
  // The depth is lowered only after this line, so Guard must keep exceptions inside. The part then
  // stays null.
  Logger::Guard([&] { part = &Templates::BuildPlain(name, type, isButton ? ButtonFrame() : Frame()); });
  --depth;
  if (part) plainParts_.push_back(part);
  return part;
}

// --- actions ---

void TemplateBinding::Action(std::string_view name, std::function<void()> action, Need need) {
  // Holds its own copies of name and type for the message, because the action may destroy the
  // component before it throws.
  const auto call = [name = std::string(name), type = &typeid(component_), action = std::move(action)] {
    try {
      action();
    } catch (...) {
      Logger::Unhandled(name + " of " + corvane::TypeName(*type));
    }
  };
  component_.Object().GetOrAdd<BoundActions>().byName[std::string(name)] = Bound(&component_, call);
  // If a part of the template calls the action, no button is made for it. Otherwise Finish offers
  // a required one.
  const bool offered = copy_.Source() && copy_.Source()->Calls(name);
  if (need == Need::Required && !offered) actions_.emplace_back(name);
}

std::function<void()> TemplateBinding::ActionNamed(std::string_view name) {
  std::string action;
  Read(name, action);
  if (action.empty()) return {};
  // The action is looked up when it is called, not now, so it may be bound later. The component
  // must still exist then.
  return [&component = component_, action] { Templates::CallAction(component.Object(), action); };
}

void TemplateBinding::OfferAction(const std::string& name) {
  // "OnPowerUpClicked" uses the plain part "powerUpButton" if this binding made one. Otherwise a
  // new button is named after the action.
  const auto same = [&](const SceneObject* part) { return Topic(part->Name()) == Topic(name); };
  const auto known = std::find_if(plainParts_.begin(), plainParts_.end(), same);
  SceneObject* part = known != plainParts_.end() ? *known : MakePlain(name, ComponentClass::Of<Button>());
  if (Button* button = part ? part->GetInChildren<Button>() : nullptr)
    button->onClick.Add([button, name] { Templates::CallAction(button->Object(), name); });
}

bool Templates::CallAction(SceneObject& from, std::string_view name) {
  const auto action = FindAction(from, name);  // copied, because the action may destroy the object
  if (action) action();
  return action != nullptr;
}

bool Templates::HasAction(SceneObject& from, std::string_view name) { return FindAction(from, name) != nullptr; }

std::function<void()> Templates::FindAction(SceneObject& from, std::string_view name) {
  // The nearest object that has the name wins, and objects with other actions are passed over.
  // Returns an empty function if none has it.
  for (SceneObject* object = &from; object; object = object->Parent()) {
    const BoundActions* actions = object->Get<BoundActions>();
    if (!actions) continue;
    if (const auto found = actions->byName.find(name); found != actions->byName.end()) return found->second;
  }
  return nullptr;
}

}  // namespace engine
