/*
 * Builds the jointed figure of each hero: a picture for each body part, a rig that joins them and
 * a template that shows the rig. A FigureMaker loads the shared drawings and the body files once.
 * Make then merges the settings of one hero and calls Put, which places the parts and has Draw
 * prepare their pictures. Draw, Filled and InHand read the current hero from members, so Make has
 * to set these before Put. Finish writes the dependencies of the archetypes and belongs after the
 * last hero.
 */
#include <cmath>

#include "content/packer/Drawings.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "engine/drawing/Display.h"
#include "foundation/Json.h"
#include "foundation/TextTools.h"

namespace corvane::content {
namespace {

using engine::Rect;
using engine::Vec2;

/// The feet are at the centre of the lower edge. The field is 100 units high, which is 2 units in the world.
constexpr Vec2 feet{50, 100};
constexpr float unit = 0.02f;
// The field of 100 units thus becomes 350 pixels high.
constexpr float pixelsPerUnit = 3.5f;

Vec2 Point(const JsonObject& object, std::string_view name, Vec2 fallback = {}) {
  const JsonArray* values = object.FindArray(name);
  return values ? Vec2{values->Get<float>(0), values->Get<float>(1)} : fallback;
}
double Rounded(float number) { return std::round(number * 1000.0) / 1000.0; }
JsonArray Pair(Vec2 pair) { return {Rounded(pair.x), Rounded(pair.y)}; }

class FigureMaker {
 public:
  // Shared parts are added without a folder, so portraits and body files can use them by their
  // plain names.
  explicit FigureMaker(Sources& sources) : sources_(sources) {
    for (const std::string& path : sources.Find("drawings/parts/*.drawing"))
      AboutFile(path, [&] { drawings_->Add(sources.Read(path)); });
    for (const std::string& path : sources.Find("figures/*.json"))
      AboutFile(path, [&] { bodies_.emplace(AssetName(path), JsonObject::Parse(sources.Take(path)->Data())); });
  }

  void Make(const std::string& key, const JsonObject& sheet) {
    // A key without _ is its own archetype: "moth" and "moth_2" both belong to "moth".
    const std::string archetype = key.substr(0, key.find('_'));
    const JsonObject shared = JsonObject::Parse(sources_.Read("heroes/archetypes/" + archetype + ".json"));
    JsonObject figure;
    // The sheet comes second, so its settings replace those of the archetype.
    for (const JsonObject* from : {&shared, &sheet})
      if (const JsonObject* own = from->FindObject("figure"))
        for (const auto& [name, value] : *own) figure.Put(name, value);
    const std::string rig = figure.GetOr("rig", "thing");
    const auto body = bodies_.find(rig);
    if (body == bodies_.end()) throw FormatError("There is no content/figures/" + rig + ".json");

    std::string portrait;
    for (const JsonValue& line : sheet.GetArray("portrait")) portrait += line.To<std::string>() + '\n';
    // Makes the portrait a drawing of its own, so that Palette can read its colours and the body
    // parts can use it.
    drawings_->Add("[figure." + key + "]\n" + portrait);
    key_ = key;
    archetype_ = archetype;
    figure_ = figure;
    palette_ = drawings_->Palette("figure." + key);
    held_ = figure.GetOr("held", Held(portrait).c_str());

    // Both forms work with the same key_, so the second one finds the shared parts in drawn_.
    Put(key, body->second, false);
    if (sheet.Has("abilities")) Put(key + "_a", body->second, true);
    archetypes_.insert(archetype);
  }

  void Finish() {
    for (const std::string& archetype : archetypes_)
      sources_.Put("bundles/" + archetype + "/dependencies.txt", "atlas-figure-" + archetype + "\nfigures");
  }

 private:
  struct Part {
    Vec2 joint;
    Rect field;
  };

  /// Finds the held object in a portrait, such as "as held use sword 86 46 0.75 20".
  static std::string Held(std::string_view portrait) {
    constexpr std::string_view start = "as held use ";
    const std::size_t at = portrait.find(start);
    if (at == portrait.npos) return {};
    portrait.remove_prefix(at + start.size());
    return std::string(portrait.substr(0, portrait.find_first_of(" \n")));
  }

  /// Places the grip of the held object in the hand.
  std::string InHand(Vec2 hand) const {
    if (held_.empty()) return {};
    const JsonObject* thing = bodies_.at("held").FindObject(held_);
    if (!thing) throw FormatError("content/figures/held.json does not say how to hold a " + held_);
    const float size = thing->Get<float>("size"), degrees = thing->Get<float>("angle", 0.0f);
    const float angle = degrees * 3.14159265f / 180, c = std::cos(angle) * size, s = std::sin(angle) * size;
    const bool flipped = thing->Get<bool>("flip", false);
    // A drawing is placed by its centre, so this looks for the centre that brings the grip to the
    // hand. It mirrors before it turns, as ReadPlacing does. With grip (50, 80), size 0.5, angle 0
    // and hand (70, 60), the grip lies (0, 15) from the centre, which gives (70, 45).
    Vec2 grip = Point(*thing, "grip") - Vec2{50, 50};
    if (flipped) grip.x = -grip.x;
    const Vec2 middle = hand - Vec2{grip.x * c - grip.y * s, grip.x * s + grip.y * c};
    return "use " + held_ + ' ' + std::to_string(middle.x) + ' ' + std::to_string(middle.y) + ' ' +
           std::to_string(size) + ' ' + std::to_string(degrees) + (flipped ? " flip" : "") + '\n';
  }
  /// Returns the position of its other end.
  Vec2 Tip(Vec2 hand) const {
    // Needs an object that held.json describes; InHand checks this when it draws the part.
    const JsonObject& thing = *bodies_.at("held").FindObject(held_);
    const float size = thing.Get<float>("size"), angle = thing.Get<float>("angle", 0.0f) * 3.14159265f / 180;
    Vec2 way = Point(thing, "tip") - Point(thing, "grip");
    if (thing.Get<bool>("flip", false)) way.x = -way.x;
    return hand +
           Vec2{way.x * std::cos(angle) - way.y * std::sin(angle), way.x * std::sin(angle) + way.y * std::cos(angle)} *
               size;
  }

  /// Creates the rig and its template. Ascended heroes have additional parts and share the others with the normal form.
  void Put(const std::string& name, const JsonObject& body, bool ascended) {
    // The root stands at the feet, so parts that name no carrier are placed relative to the
    // ground. In the body file a part must come after its carrier, as the lookup below only knows
    // earlier ones.
    std::map<std::string, Part, std::less<>> parts{{"root", {feet, {}}}};
    JsonArray rigParts;
    for (const JsonValue& value : body.GetArray("parts")) {
      const JsonObject& data = *value.AsObject();
      if (data.Get<bool>("ascended", false) && !ascended) continue;
      const auto part = data.Get<std::string>("name");
      const auto on = data.Get<std::string>("on", "root");
      const auto carrier = parts.find(on);
      if (carrier == parts.end()) continue;  // the figure does not have this part
      const Vec2 joint = Point(data, "joint");
      const std::string sprite = key_ + '.' + part;
      // A known area has to be reused, because a second Draw would add a drawing with the same
      // name, which Drawings::Add rejects.
      const Rect field = drawn_.contains(sprite) ? drawn_.at(sprite) : Draw(sprite, data, joint);
      // The part is not entered in `parts`, so whatever sits on it drops out too, including
      // locators.
      if (field.IsEmpty()) continue;
      parts[part] = {joint, field};
      const Vec2 at = joint - carrier->second.joint;
      JsonObject made{{"name", part}, {"sprite", sprite}};
      if (on != "root") made.Add("on", on);
      // y is negated because drawings count downwards and the world upwards: a joint at (50, 40)
      // on the root at (50, 100) gives (0, 1.2).
      made.Add("at", Pair({at.x * unit, -at.y * unit}));
      // The joint as a fraction of the picture, counted from the lower left corner. With an area
      // of 20 by 40 at (40, 10) and the joint at (50, 40) this is (0.5, 0.25).
      made.Add("pivot", Pair({(joint.x - field.x) / field.width, 1 - (joint.y - field.y) / field.height}));
      made.Add("size", Pair({field.width * unit, field.height * unit}));
      if (data.Has("angle")) made.Add("angle", data.At("angle"));
      made.Add("order", data.Get<int>("order", 0));
      rigParts.Add(std::move(made));
    }

    // The height for displays above the figure, ignoring wings and weapons.
    const float top = std::min(parts.at("body").field.y, parts.at(parts.contains("head") ? "head" : "body").field.y);

    JsonObject locators;
    const auto locate = [&](const std::string& locator, const std::string& on, Vec2 where) {
      if (!parts.contains(on)) return;
      const Vec2 at = where - parts.at(on).joint;
      locators.Put(locator, JsonArray{on, Rounded(at.x * unit), Rounded(-at.y * unit)});
    };
    for (const auto& [locator, value] : *body.FindObject("locators")) {
      const JsonArray& place = *value.AsArray();
      locate(locator, place.Get<std::string>(0), {place.Get<float>(1), place.Get<float>(2)});
    }
    if (parts.contains("weapon")) {
      // The joint of the weapon is the hand, so its start locator lies at (0, 0), and the three
      // others share the tip. The default projectiles of GiveLooks spawn at locator_muzzle01.
      const Vec2 hand = parts.at("weapon").joint;
      locate("locator_weapon01_start", "weapon", hand);
      for (const char* end : {"locator_weapon01_end", "locator_muzzle01", "locator_staff"})
        locate(end, "weapon", Tip(hand));
    }

    const float scale = figure_.Get<float>("scale", 1.0f);
    // The name under "sheet" must match the folder into which Draw puts the pictures, and the
    // entry that Finish writes.
    sources_.Put("bundles/" + archetype_ + "/rig_" + name + ".json",
                 JsonObject{{"clips", "figures/" + figure_.GetOr("clips", body.Get<std::string>("clips").c_str())},
                            {"sheet", "atlas-figure-" + archetype_},
                            {"height", Rounded((feet.y - top) * unit)},
                            {"parts", std::move(rigParts)},
                            {"locators", std::move(locators)}}
                     .ToJson());
    // Draw shadow and figure together, so that no other figure appears between them.
    const float width = body.Get<float>("width", 1.3f);
    const JsonObject shadow{{"name", "shadow"},
                            {"components", JsonObject{{"SpaceImage", JsonObject{{"sprite", "shape/glow"},
                                                                                {"flat", true},
                                                                                {"size", Pair({width, width * 0.5f})},
                                                                                {"pivot", Pair({0.5f, 0.5f})},
                                                                                {"color", "#0E0818B0"},
                                                                                {"sortingOrder", -1}}}}}};
    JsonArray children{shadow};
    if (parts.contains("weapon"))
      children.Add(JsonObject{{"name", "weaponTrail"},
                              {"components", JsonObject{{"Spot", JsonObject{}},
                                                        {"FXAdapter_XWeaponTrails", JsonObject{}},
                                                        {"SpaceLine", JsonObject{{"trail", 0.14},
                                                                                 {"endWidth", 0.2},
                                                                                 {"startColor", "#FFFFFFB0"},
                                                                                 {"endColor", "#FFFFFF00"}}}}}});
    sources_.Put("bundles/" + archetype_ + '/' + name + ".json",
                 JsonObject{{"name", name},
                            {"components", JsonObject{{"Spot", JsonObject{{"whole", true}, {"scale", scale}}},
                                                      {"Puppet", JsonObject{{"rig", archetype_ + "/rig_" + name}}}}},
                            {"children", std::move(children)}}
                     .ToJson());
  }

  /// Returns an empty area if the figure does not have this part.
  Rect Draw(const std::string& sprite, const JsonObject& data, Vec2 joint) {
    // The palette comes first because the first "let" of a colour wins, so shared parts take on
    // the colours of the hero. A held object starts without the palette and keeps its own colours.
    std::string lines = palette_;
    if (data.Get<bool>("held", false)) lines = InHand(joint);
    if (const JsonArray* drawing = data.FindArray("draw"))
      for (const JsonValue& line : *drawing) lines += Filled(line.To<std::string>());
    const std::string name = "part." + sprite;
    drawings_->Add('[' + name + "]\n" + lines);
    const Rect field = drawings_->Extent(name);
    // Stored even if empty, so that the other form does not try to draw the part again.
    drawn_[sprite] = field;
    if (field.IsEmpty()) return field;
    // The resolution affects the pixels but is not in the lines, so it is added here. The area
    // follows from the lines and needs no mention.
    const auto closure = std::make_shared<const SourceFile>(drawings_->Closure(name) + std::to_string(pixelsPerUnit));
    sources_.Put(
        "bundles/atlas-figure-" + archetype_ + '/' + sprite + ".png", "figure 1", {closure},
        [drawings = drawings_, name, field] {
          const std::vector<std::uint8_t> png = engine::WritePng(drawings->DrawPart(name, field, pixelsPerUnit));
          return std::string(png.begin(), png.end());
        },
        Sources::Keep::Yes);
    return field;
  }

  /// Replaces "use hero" by the portrait and "{wears}" by the value in the sheet. Omits the line if there is no value.
  std::string Filled(std::string line) const {
    constexpr std::string_view hero = "use hero";
    // Replaces one use of the hero and one placeholder in a line. With "wears" set to "hat", "use
    // {wears} 50 40" becomes "use hat 50 40".
    if (const std::size_t at = line.find(hero); at != line.npos) line.replace(at, hero.size(), "use figure." + key_);
    if (const std::size_t at = line.find('{'); at != line.npos) {
      const std::size_t end = line.find('}', at);
      const std::string value = figure_.GetOr(line.substr(at + 1, end - at - 1), "");
      if (value.empty()) return {};
      line.replace(at, end + 1 - at, value);
    }
    return line + '\n';
  }

  Sources& sources_;
  // Shared with the functions given to Sources::Put, which can therefore outlive this object.
  const std::shared_ptr<Drawings> drawings_ = std::make_shared<Drawings>();
  std::map<std::string, JsonObject> bodies_;
  std::set<std::string> archetypes_;
  std::map<std::string, Rect> drawn_;
  JsonObject figure_;  // figure settings of the current hero
  std::string key_, archetype_, palette_, held_;
};

}  // namespace

void MakeFigures(Sources& sources) {
  if (sources.Find("figures/*.json").empty()) return;
  FigureMaker figures(sources);
  // Skips subfolders such as archetypes/. sizeof counts the end mark too, so the search starts at
  // index 8, one character into the file name and past the slash of "heroes/".
  for (const std::string& path : sources.Find("heroes/*.json"))
    if (path.find('/', sizeof "heroes/") == path.npos)
      AboutFile(path, [&] { figures.Make(AssetName(path), JsonObject::Parse(sources.Read(path))); });
  figures.Finish();
}

}  // namespace corvane::content
