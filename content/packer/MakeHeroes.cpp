/*
 * Builds the game data of each hero from its JSON sheet in `heroes/`: a row of the heroes table,
 * texts in two languages, definitions of the model, and drawings for portrait and icons.
 * MakeHeroes creates one HeroMaker, whose constructor takes the shared sheets of roles and
 * archetypes, then calls Make for each hero and Finish at the end. Rows, texts and drawings
 * collect in strings which Finish puts into the sources for the later steps; the definitions are
 * put there at once. Heroes can share their rules in XML, so these are only read at first and
 * taken at the end.
 */
#include "battle/units/CharacterXML.h"
#include "content/packer/AbilityLooks.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Table.h"
#include "gamedata/HeroData.h"
#include "gamedata/StoredForms.h"

namespace corvane::content {
namespace {

const std::string table = "bundles/gamedata/heroes/heroes.csv";
const std::string artifacts = "bundles/gamedata/equipment/equipment_artifacts.csv";

/// Unknown members are probably misspelled.
void Expect(const JsonObject& sheet, std::initializer_list<std::string_view> members) {
  for (const auto& [name, value] : sheet)
    if (std::ranges::count(members, name) == 0) throw FormatError("There is no field '" + name + "'");
}

// Stops the build at a misspelled name. `field` only serves the message.
template <class Names>
void ExpectName(const char* field, const std::string& name, const Names& names) {
  if (!FindEnum(name, names)) throw FormatError("'" + name + "' is not a valid " + field);
}

// Without quotes, a comma or line break in a text would end the cell or the row.
std::string Quoted(const std::string& cell) {
  return cell.find_first_of(",\n\"") == cell.npos ? cell : '"' + cell + '"';
}

/// Returns the sheets of a folder in `heroes/` by name.
std::map<std::string, JsonObject> TakeSheets(Sources& sources, const std::string& pattern) {
  std::map<std::string, JsonObject> sheets;
  for (const std::string& path : sources.Find(pattern))
    sheets.emplace(AssetName(path), AboutFile(path, [&] { return JsonObject::Parse(sources.Take(path)->Data()); }));
  return sheets;
}

class HeroMaker {
 public:
  // The table is read twice: columns_ gives the order of the cells, while rows_ keeps the existing
  // text and grows by one line per hero. That text has to end with a line break, or the first hero
  // would continue its last row. Class names are added here and not in Make, because all heroes of
  // an archetype share one.
  explicit HeroMaker(Sources& sources)
      : sources_(sources),
        columns_(table, sources.Read(table)),
        artifacts_(artifacts, sources.Read(artifacts)),
        roles_(TakeSheets(sources, "heroes/roles/*.json")),
        archetypes_(TakeSheets(sources, "heroes/archetypes/*.json")),
        rows_(sources.Read(table)) {
    for (const auto& [archetype, sheet] : archetypes_) AddText("hero_classname_" + archetype, sheet.GetObject("name"));
  }

  void Make(const std::string& key, const JsonObject& sheet) {
    Expect(sheet, {"name", "stars", "role", "element", "faction", "portrait", "figure", "abilities", "columns"});
    // The last underscore separates the two parts, so archetypes may contain some themselves:
    // dark_knight_fire gives `dark_knight` and `fire`. The element in the key is only the default;
    // a field `element` in the sheet replaces it.
    const std::size_t end = key.rfind('_');
    if (end == key.npos) throw FormatError("A sheet is called after its archetype and element: knight_fire.json");
    const std::string archetype = key.substr(0, end);
    const std::string element = sheet.GetOr("element", key.substr(end + 1));
    const std::string faction = sheet.GetOr("faction", "");
    ExpectName("element", element, elementNames);
    if (!faction.empty()) ExpectName("faction", faction, factionNames);
    ExpectName("role", sheet.Get<std::string>("role"), heroTypeNames);
    // Sheets without abilities are materials. They get no ascended form, no rules and no upgrade
    // counts.
    const bool fights = sheet.Has("abilities");
    // heroName and className hold keys of texts. The texts themselves come from AddText, below and
    // in the constructor, and must use the same keys.
    JsonObject cells{{"heroKey", key},
                     {"heroName", "hero_displayname_" + key},
                     {"className", "hero_classname_" + archetype},
                     {"archetype", archetype},
                     {"element", element},
                     {"faction", faction},
                     {"heroType", sheet.Get<std::string>("role")},
                     {"subType", sheet.Get<std::string>("role")},
                     {"natStars", sheet.Get<int>("stars")},
                     {"bundle", key}};
    // The ascended form is called after the hero with `_a`, as are its definition in Define and
    // its portrait in Draw. A fire hero with 5 stars has the cost table `fire_nat5`.
    if (fights) {
      cells.Put("bundleAscended", key + "_a");
      cells.Put("ascendedXmlName", key + "_a");
      cells.Put("ascensionCostTable", element + "_nat" + sheet.Get<std::string>("stars"));
    }
    // Applies the columns from the general to the particular: role, archetype, then the hero's own
    // sheet.
    for (const JsonObject* from : {&At(roles_, sheet.Get<std::string>("role")), &At(archetypes_, archetype), &sheet})
      if (from->Has("columns"))
        for (const auto& [column, cell] : from->GetObject("columns")) cells.Put(column, cell);
    const CharacterXML rules = fights ? Rules(key, archetype) : CharacterXML();
    if (fights) {
      CountLessons(rules, cells);
      // If the role improves ability 2, the hint is `ability,2`. Because of its comma, Quoted puts
      // the cell in quotes.
      const JsonObject& gain = At(roles_, sheet.Get<std::string>("role")).GetObject("ascended");
      cells.Put("ascendHint", "ability," + gain.Get<std::string>("ability"));
    }
    AddRow(cells);

    // The key for the ascended form names the element again after the hero's key: knight_fire has
    // `hero_displayname_knight_fire_fire_a`.
    AddText("hero_displayname_" + key, sheet.GetObject("name"));
    if (fights)
      AddText("hero_displayname_" + key + '_' + element + "_a", sheet.GetObject("name"));  // name of the ascended form
    Define(key, archetype, element, sheet, rules);
    Draw(key, element, sheet, fights);
  }

  // Call this once, after the last Make, since it moves the collected strings away. The table
  // returns to its old path with the new rows; the texts are picked up by PackDatabase.
  void Finish() {
    sources_.Put(table, std::move(rows_));
    sources_.Put("texts/heroes.csv", std::move(texts_));
    sources_.Put("drawings/parts/heroes.drawing", std::move(figures_));
    sources_.Put("drawings/atlas-avatars/heroes.drawing", std::move(portraits_));
    sources_.Put("drawings/atlas-skills/abilities.drawing", std::move(icons_));
  }

 private:
  // The reference points into a map that stays unchanged as long as the HeroMaker exists, so Make
  // can hold on to it.
  static const JsonObject& At(const std::map<std::string, JsonObject>& sheets, const std::string& name) {
    if (const auto sheet = sheets.find(name); sheet != sheets.end()) return sheet->second;
    throw FormatError("There is no sheet '" + name + ".json' in its folder of content/heroes");
  }

  // Writes the cells in the order of the table's columns and removes each one from `cells`. What
  // remains at the end has no column, which reveals misspelled names under `columns`.
  void AddRow(JsonObject& cells) {
    for (const std::string_view column : columns_.Columns()) {
      // The comma comes before the check for a cell, so that a missing one stays empty and the
      // following ones keep their columns.
      if (column != columns_.Columns().front()) rows_ += ',';
      if (!cells.Has(column)) continue;
      rows_ += Quoted(cells.Get<std::string>(column));
      cells.Remove(column);
    }
    rows_ += '\n';
    if (cells.Size() > 0) throw FormatError("The table of heroes has no column '" + cells.begin()->first + "'");
  }

  // The languages follow the header with which texts_ starts. A new language has to be added in
  // both places.
  void AddText(const std::string& key, const JsonObject& languages) {
    texts_ +=
        key + ',' + Quoted(languages.Get<std::string>("en_us")) + ',' + Quoted(languages.Get<std::string>("de")) + '\n';
  }

  /// The number of possible upgrades follows from the rules of each ability.
  static void CountLessons(const CharacterXML& rules, JsonObject& cells) {
    constexpr std::size_t mostAbilities = 4;
    for (std::size_t i = 0; i < mostAbilities; ++i) {
      // Heroes with fewer than four abilities get 0 for the rest, as do abilities without
      // upgrades. If the second has 3 upgrades, `ability2upgrades` and `ability2upgradesA` are
      // both 3.
      const AbilityXML* ability = i < rules.Abilities.size() ? &rules.Abilities[i] : nullptr;
      const std::string column = "ability" + std::to_string(i + 1) + "upgrades";
      const auto steps = static_cast<std::int32_t>(ability && ability->Upgrades ? ability->Upgrades->size() : 0);
      cells.Put(column, steps);
      cells.Put(column + 'A', steps);
    }
  }

  /// Creates the definitions of the model for both forms. Materials have no abilities.
  void Define(const std::string& key, const std::string& archetype, const std::string& element, const JsonObject& sheet,
              CharacterXML model) {
    // The order matters: Describe names the abilities before the model is copied, so both forms
    // share names and icons, and Ascend then changes the copy alone.
    CharacterXML ascended;
    if (sheet.Has("abilities")) {
      const JsonArray& abilities = sheet.GetArray("abilities");
      // Compared before the artifact's ability is added, because that one has no entry in the
      // sheet.
      if (abilities.Size() != model.Abilities.size())
        throw FormatError("The sheet has " + std::to_string(abilities.Size()) + " abilities, its rules " +
                          std::to_string(model.Abilities.size()));
      for (std::size_t i = 0; i < abilities.Size(); ++i) {
        if (!abilities.At(i).AsObject()) throw FormatError("An ability has fields: {\"name\": ...}");
        Describe("ability_" + key + '_' + std::to_string(i + 1), element, *abilities.At(i).AsObject(),
                 model.Abilities[i]);
      }
      // The table of artifacts decides by archetype whether there is such an ability, but its
      // rules come from the role. It keeps the name given in its own file.
      if (artifacts_.Has("artifact_" + archetype)) model.Abilities.push_back(OfRole("artifact_", sheet));
      ascended = model;
      Ascend(ascended, sheet);
      const JsonObject* figure = At(archetypes_, archetype).FindObject("figure");
      // Archetypes without a figure, or with one that does not say how it fights, count as `near`.
      const bool isNear = !figure || figure->GetOr("fights", "near") == "near";
      // Looks come last, so that the artifact's ability and the effects added by Ascend are there
      // already.
      for (CharacterXML* form : {&model, &ascended})
        for (AbilityXML& ability : form->Abilities) GiveLooks(ability, element, isNear);
      sources_.Put("bundles/gamedata_json/json_" + key + "_a.json", ToJson(ascended));
    }
    sources_.Put("bundles/gamedata_json/json_" + key + ".json", ToJson(model));
  }

  /// Improves one ability of the ascended form according to the hero's role.
  void Ascend(CharacterXML& model, const JsonObject& sheet) {
    const JsonObject& gain = At(roles_, sheet.Get<std::string>("role")).GetObject("ascended");
    // Sheets count abilities from 1, the list from 0. A number beyond the list makes at() throw;
    // so does 0, which wraps around to a huge index.
    const std::size_t place = gain.Get<std::size_t>("ability") - 1;
    const AbilityXML more = OfRole("ascended_", sheet);
    AbilityXML& ability = model.Abilities.at(place);
    // Only the secondary effects are used from the role's file; its other fields have no influence
    // here.
    ability.SecondaryEffects.insert(ability.SecondaryEffects.end(), more.SecondaryEffects.begin(),
                                    more.SecondaryEffects.end());
    JsonObject text;
    const JsonObject& plain = sheet.GetArray("abilities").At(place).AsObject()->GetObject("text");
    // The role's text is appended to the hero's own description of the ability, language by
    // language.
    for (const auto& [language, words] : gain.GetObject("text"))
      text.Put(language, plain.Get<std::string>(language) + ' ' + words.To<std::string>());
    // A key of its own keeps the description of the normal form as it is:
    // ability_knight_fire_2_a_desc next to ability_knight_fire_2_desc.
    ability.Description = ability.Name + "_a_desc";
    AddText(ability.Description, text);
  }

  // `kind` is the start of the file name, with its underscore. The file is read and not taken,
  // because other heroes of this role need it too.
  AbilityXML OfRole(const char* kind, const JsonObject& sheet) const {
    const std::string path = "heroes/rules/" + (kind + sheet.Get<std::string>("role")) + ".xml";
    return AboutFile(path, [&] { return FromXml<AbilityXML>(sources_.Read(path), path); });
  }

  /// Reads the rules of the hero's abilities from its own file or that of its archetype.
  CharacterXML Rules(const std::string& key, const std::string& archetype) const {
    // For knight_fire, rules/knight_fire.xml goes before rules/knight.xml, so one hero can differ
    // from its archetype.
    const std::string own = "heroes/rules/" + key + ".xml";
    const std::string path = sources_.Has(own) ? own : "heroes/rules/" + archetype + ".xml";
    return AboutFile(path, [&] { return FromXml<CharacterXML>(sources_.Read(path), path); });
  }

  // One name serves as key of the text, as section in the drawing of icons and as Icon of the
  // ability. These have to stay equal for the ability to find its icon.
  void Describe(const std::string& name, const std::string& element, const JsonObject& sheet, AbilityXML& ability) {
    Expect(sheet, {"name", "text", "icon"});
    AddText(name, sheet.GetObject("name"));
    AddText(name + "_desc", sheet.GetObject("text"));
    icons_ += '[' + name + "]\nuse skill." + element + '\n' + sheet.Get<std::string>("icon") + '\n';
    ability.Name = ability.AIName = ability.Icon = name;
    ability.Description = name + "_desc";
  }

  // Both portraits refer to one figure part, so its lines are stored once. The ascended portrait
  // has one more part before the figure and one after it.
  void Draw(const std::string& key, const std::string& element, const JsonObject& sheet, bool ascends) {
    figures_ += "[figure." + key + "]\n";
    for (const JsonValue& line : sheet.GetArray("portrait")) figures_ += line.To<std::string>() + '\n';
    const std::string ground = " 256]\nuse ground." + element + '\n', figure = "use figure." + key + '\n';
    portraits_ += '[' + key + ground + figure;
    if (ascends) portraits_ += '[' + key + "_a" + ground + "use ascended\n" + figure + "use ascended.front\n";
  }

  Sources& sources_;
  const Table columns_;
  const CSVRowByKey artifacts_;
  const std::map<std::string, JsonObject> roles_;
  const std::map<std::string, JsonObject> archetypes_;
  // Starts with the table as it was read; AddRow appends to it.
  std::string rows_;
  std::string texts_ = "key,en_us,de\n";
  std::string figures_;
  std::string portraits_;
  std::string icons_;
};

}  // namespace

void MakeHeroes(Sources& sources) {
  // Without a table there is nothing to extend. Pack then reports hero sheets that no other step
  // takes.
  if (!sources.Has(table)) return;
  // Has to exist before the search below: its constructor takes the sheets of roles and
  // archetypes, which are no heroes.
  HeroMaker heroes(sources);
  for (const std::string& path : sources.Find("heroes/*.json"))
    AboutFile(path, [&] { heroes.Make(AssetName(path), JsonObject::Parse(sources.Take(path)->Data())); });
  // Pack rejects sources that no step has taken, so the rules are taken here, after the last hero
  // has read them.
  for (const std::string& path : sources.Find("heroes/rules/*.xml")) sources.Take(path);
  heroes.Finish();
}

}  // namespace corvane::content
