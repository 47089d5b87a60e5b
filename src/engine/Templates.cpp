/*
 * Holds one registry of component classes and templates, and builds scene objects from them. Find
 * reads a template through the loader once and caches the result, and Copying then fills a new
 * object from it. Build returns the object inactive and leaves activation to the caller, while
 * BuildPlain makes parts that have no template of their own and labels them with a caption made
 * from their name. The registry has no lock, so calls from several threads must not overlap.
 */
#include "engine/Templates.h"

#include "engine/files/Files.h"
#include "engine/templates/Copying.h"
#include "engine/templates/Template.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/TypeName.h"

namespace engine {
namespace {

using corvane::JsonObject;
using corvane::Logger;

std::optional<std::string> ReadBuiltIn(std::string_view key) {
  return Files::Read(Files::Inside(Files::BuiltInFolder() / "templates", std::string(key) + ".json"));
}

}  // namespace

/// All registered classes and loaded templates.
struct Templates::Registry {
  std::map<std::string, Kind, std::less<>> kinds;
  std::map<std::string, ComponentClass, std::less<>> keys;
  std::function<std::optional<std::string>(std::string_view)> loader = ReadBuiltIn;
  // A null entry means that the key is being read or could not be read. A failure is thus
  // remembered until SetLoader clears the map.
  std::map<std::string, std::shared_ptr<const Template>, std::less<>> read;
  std::optional<JsonObject> look;

  static Registry& Get() {
    static Registry registry;
    return registry;
  }
};

// --- names ---

void Templates::AddKind(Kind kind) {
  // The name is copied because `kind` is moved away in the next call. A second registration under
  // the same name replaces the first.
  std::string name = kind.name;
  Registry::Get().kinds.insert_or_assign(std::move(name), std::move(kind));
}

void Templates::AddKey(std::string key, ComponentClass type) {
  Registry::Get().keys.insert_or_assign(std::move(key), type);
}

const Templates::Kind* Templates::KindOf(const std::type_info& type) {
  // Goes through the kinds in order of name, so a class registered under two names is found under
  // the alphabetically first.
  for (const auto& [name, kind] : Registry::Get().kinds)
    if (*kind.type.type == type) return &kind;
  return nullptr;
}

const ComponentClass* Templates::ClassNamed(std::string_view name) {
  const auto& kinds = Registry::Get().kinds;
  const auto kind = kinds.find(name);
  return kind != kinds.end() && kind->second.type.add ? &kind->second.type : nullptr;
}

std::vector<std::string> Templates::Keys() {
  std::vector<std::string> keys;
  for (const auto& [key, type] : Registry::Get().keys) keys.push_back(key);
  return keys;
}

bool Templates::Has(std::string_view key) { return Registry::Get().keys.contains(key) || Find(key); }

std::string Templates::Caption(std::string_view name) {
  // Each beginning and ending is removed at most once, in the order listed, and only if something
  // is left: "PlayButtonClicked" becomes "PlayButton" and then "Play", but "Button" stays.
  for (const std::string_view start : {"m_", "_", "On"})
    if (name.size() > start.size() && name.starts_with(start)) name.remove_prefix(start.size());
  for (const std::string_view end :
       {"Clicked", "Controller", "Dialog", "Screen", "Button", "Btn", "Text", "Label", "Toggle", "Slider", "Image"})
    if (name.size() > end.size() && name.ends_with(end)) name.remove_suffix(end.size());
  const auto upper = [&](std::size_t i) {
    return i < name.size() && std::isupper(static_cast<unsigned char>(name[i]));
  };
  const auto lower = [&](std::size_t i) {
    return i < name.size() && std::islower(static_cast<unsigned char>(name[i]));
  };
  const auto digit = [&](std::size_t i) { return std::isdigit(static_cast<unsigned char>(name[i])) != 0; };
  std::string caption;
  for (std::size_t i = 0; i < name.size(); ++i) {
    // "HUDScale" gets a space only before the S, which follows a capital but precedes a small
    // letter, and becomes "HUD scale". "Level2" becomes "Level 2".
    const bool begins =
        i > 0 && ((upper(i) && (!upper(i - 1) || lower(i + 1)))  // keeps abbreviations such as "HUD" together
                  || (digit(i) && lower(i - 1)));
    if (begins) caption += ' ';
    caption += name[i] == '_' ? ' ' : begins && lower(i + 1) ? static_cast<char>(std::tolower(name[i])) : name[i];
  }
  if (!caption.empty()) caption[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(caption[0])));
  return caption;
}

// --- reading ---

void Templates::SetLoader(std::function<std::optional<std::string>(std::string_view key)> loader) {
  Registry& registry = Registry::Get();
  registry.loader = loader ? std::move(loader) : ReadBuiltIn;
  // Results of the previous loader, including failures, must not outlive it. Resetting the look
  // also ends the life of the object behind references that Look returned earlier.
  registry.read.clear();
  registry.look.reset();
}

std::shared_ptr<const Template> Templates::Find(std::string_view key) {
  Registry& registry = Registry::Get();
  if (const auto known = registry.read.find(key); known != registry.read.end()) return known->second;
  // Null while the template is being read, so that it cannot use itself.
  registry.read.emplace(key, nullptr);
  std::shared_ptr<const Template> found;
  Logger::Guard([&] {
    if (const auto text = registry.loader(key)) found = Template::Parse(std::string(key), *text);
  });
  return registry.read[std::string(key)] = found;
}

const JsonObject& Templates::Look() {
  Registry& registry = Registry::Get();
  if (registry.look) return *registry.look;
  // The empty object is stored first, so a missing or invalid file gives an empty look and is not
  // read again at each call.
  registry.look.emplace();
  Logger::Guard([&] {
    if (const auto text = registry.loader("look")) registry.look = JsonObject::Parse(*text);
  });
  return *registry.look;
}

// --- building ---

SceneObject& Templates::Build(std::string name, const Template* source, const std::optional<ComponentClass>& type,
                              SceneObject* parent) {
  SceneObject& object = SceneObject::Create(std::move(name), parent);
  object.SetActive(false);  // no hook may run before all parts are bound
  Copying copy(source, object);
  copy.Fill();
  // The template may already have brought the class, so it is attached only if the object does not
  // have it yet.
  if (type && !type->On(object)) copy.Attach(object, *type);
  return object;
}

SceneObject& Templates::Build(const Template& source, SceneObject* parent) {
  return Build(source.Root().name, &source, std::nullopt, parent);
}

SceneObject& Templates::Build(std::string_view key, SceneObject* parent) {
  const auto& keys = Registry::Get().keys;
  const auto known = keys.find(key);
  // This shared pointer keeps the template alive while the other Build works with a plain pointer.
  const auto source = Find(key);
  if (known == keys.end() && !source) throw corvane::KeyError("Unknown template or class " + std::string(key));
  const auto type = known == keys.end() ? std::nullopt : std::optional(known->second);
  return Build(std::string(key), source.get(), type, parent);
}

SceneObject& Templates::BuildPlain(const std::string& name, const std::optional<ComponentClass>& type,
                                   SceneObject& parent) {
  if (!type) {
    SceneObject& object = SceneObject::Create(name, &parent);
    Dress(object, "PlainPart", Caption(name));
    return object;
  }
  // A kind with a default template is dressed first, and its class is added only if that template
  // did not bring it.
  if (const Kind* kind = KindOf(*type->type); kind && !kind->plain.empty()) {
    SceneObject& object = SceneObject::Create(name, &parent);
    Dress(object, kind->plain, Caption(name));
    if (!type->On(object)) type->add(object);
    return object;
  }
  // The temporary pointer from Find lives until the end of this statement and so covers the whole
  // build. It may be null, and the object then starts without a template.
  SceneObject& object = Build(name, Find(corvane::ClassName(*type->type)).get(), type, &parent);
  const SceneObject* title = object.Find("caption");
  // A text that the template has already set is kept.
  if (Text* text = title ? title->Get<Text>() : nullptr; text && text->GetText().empty()) text->SetText(Caption(name));
  object.SetActive(true);
  return object;
}

void Templates::Dress(SceneObject& object, const std::string& key, const std::string& caption) {
  const auto source = Find(key);
  if (!source) return;
  Copying(source.get(), object).Fill();
  const SceneObject* title = object.Find("caption");
  if (Text* text = (title ? *title : object).GetInChildren<Text>()) text->SetText(caption);
}

}  // namespace engine
