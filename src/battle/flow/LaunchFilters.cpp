// Filters in missions that define which heroes can take part.
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace corvane {

namespace {

// Read an entry of a filter's list. Throw an error if it is invalid.
void Read(const std::string& text, ElementType& element) {
  // Elements are matched regardless of case, and an unknown one throws, which makes Describe()
  // drop the entry.
  const auto found = FindEnumIgnoringCase(text, elementNames);
  if (!found) throw ArgumentError("elementFromString got invalid string: " + text);
  element = *found;
}
void Read(const std::string& text, HeroType& type) { type = convertToEnum(text, heroTypeNames); }
void Read(const std::string& text, std::int32_t& number) { number = JsonValue(text).To<std::int32_t>(text); }
void Read(const std::string& text, std::string& name) { name = text; }

/// Accepts heroes with one of the allowed values. If there are none, rejects those with an illegal value.
template <auto Get>
struct CharacterFilter_MissionLaunch final : CharacterFilter {
  using Value = std::remove_cvref_t<std::invoke_result_t<decltype(Get), const Character&>>;

  bool Accepts(const Character& hero) const override {
    // values_ holds the allowed values if there are any, otherwise the illegal ones, so one search
    // serves both cases. If both lists are empty, nothing is found and every hero is accepted.
    const bool isNamed = std::find(values_.begin(), values_.end(), Get(hero)) != values_.end();
    return allowed_.empty() ? !isNamed : isNamed;
  }

  void Describe(Fields& f) override {
    f({"allowed", "allowedStr"}, allowed_);
    f({"illegal", "illegalStr"}, illegal_);
    // Cleared so that describing the filter again does not add the values twice.
    values_.clear();
    for (const std::string& text : allowed_.empty() ? illegal_ : allowed_) {
      Value value{};
      // An invalid entry is reported and left out, and the others still count. Accepts() tests
      // allowed_ and not values_, so a list with only invalid allowed entries accepts nobody
      // instead of everybody.
      if (Logger::Guard([&] { Read(text, value); })) values_.push_back(std::move(value));
    }
  }

 private:
  std::vector<std::string> allowed_, illegal_;
  std::vector<Value> values_;
};

// These getters are the template arguments below. The type that each returns becomes Value and
// thereby selects the overload of Read().
constexpr auto element = [](const Character& hero) { return hero.Element; };
constexpr auto naturalStars = [](const Character& hero) { return hero.NaturalStars; };
constexpr auto heroType = [](const Character& hero) { return hero.EntityType; };
constexpr auto archetype = [](const Character& hero) { return hero.Archetype; };
constexpr auto xmlName = [](const Character& hero) { return hero.XmlName(); };

struct CharacterFilter_MissionLaunch_Ascension final : CharacterFilter {
  // Without a setting only ascended heroes pass; false lets only the others pass.
  bool ascended = true;
  void Describe(Fields& f) override { f("ascended", ascended); }
  bool Accepts(const Character& hero) const override { return hero.IsAscended == ascended; }
};

}  // namespace

// Connects the names of filters with their types. A further property needs a getter above, an
// entry here and, for a new type of value, an overload of Read().
const Kinds<CharacterFilter> missionLaunchFilterKinds = {Kind<CharacterFilter_MissionLaunch<element>>{"factor"},
                                                         Kind<CharacterFilter_MissionLaunch<naturalStars>>{"natstars"},
                                                         Kind<CharacterFilter_MissionLaunch<heroType>>{"herotype"},
                                                         Kind<CharacterFilter_MissionLaunch<archetype>>{"archetype"},
                                                         Kind<CharacterFilter_MissionLaunch<xmlName>>{"xmlname"},
                                                         Kind<CharacterFilter_MissionLaunch_Ascension>{"ascended"}};

}  // namespace corvane
