// Reads the definitions of 100 characters with their abilities and animations, compared with parsing the same text into
// JSON values.
#include <benchmark/benchmark.h>

#include "battle/units/CharacterXML.h"
#include "foundation/Json.h"
#include "gamedata/StoredForms.h"

namespace {

using namespace corvane;

// Builds the sample once. Six effects, three visual ones and three sounds, are used by five
// abilities and by the start of eight animations, which makes 13 * 6 = 78 uses. The size of the
// texts depends mostly on these numbers.
const CharacterXML& Character() {
  static const CharacterXML character = [] {
    Rules<FXBaseDataBlock> effects;
    for (int i = 0; i < 3; ++i) {
      const auto block = std::make_shared<VFXDataBlock>();
      block->name = "vfx_slash_fire_0" + std::to_string(i);
      block->eventName = "hit";
      block->spawnLocator = Locator::locator_weapon01_end;
      effects.push_back(block);
      const auto sound = std::make_shared<SFXDataBlock>();
      sound->name = "sword_hit_heavy";
      effects.push_back(sound);
    }
    CharacterXML made;
    for (int i = 0; i < 5; ++i) {
      AbilityXML& ability = made.Abilities.emplace_back();
      ability.Name = "ability_knight_fire_" + std::to_string(i) + "_name";
      ability.Description = "ability_knight_fire_" + std::to_string(i) + "_desc";
      ability.Anim = "attack_0" + std::to_string(i);
      ability.FXEvents = effects;
    }
    for (const char* name : {"idle", "run", "hit", "death", "victory", "attack_01", "attack_02", "attack_03"})
      made.AnimationEntries.push_back({name, {{"start", effects}, {"end", {}}}});
    return made;
  }();
  return character;
}

// Both texts come from the same character, so the readers of JSON and XML do equal work. Each text
// is written once, before the loop that reads it.
const std::string& Json() {
  static const std::string text = ToJson(Character());
  return text;
}
const std::string& Xml() {
  static const std::string text = ToXml(Character());
  return text;
}

// Reads the text 100 times per iteration and passes each result to the library, so that the
// compiler cannot drop the work. The readers return only a size, so the time also includes
// destroying what they have read.
template <class Read>
void Read100(benchmark::State& state, const std::string& text, Read&& read) {
  for (auto _ : state)
    for (int i = 0; i < 100; ++i) benchmark::DoNotOptimize(read(text));
  // The factor 100 matches the inner loop. Change both together, or the bytes per second will be
  // wrong.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * 100 * text.size()));
}

void ParseJsonOnly(benchmark::State& state) {
  // Serves as the base line: the difference from `ReadFromJson` shows what filling the character
  // costs beyond or below plain parsing.
  Read100(state, Json(), [](const std::string& text) { return JsonObject::Parse(text).Size(); });
}
BENCHMARK(ParseJsonOnly)->Unit(benchmark::kMillisecond);

void ReadFromJson(benchmark::State& state) {
  Read100(state, Json(),
          [](const std::string& text) { return FromJson<CharacterXML>(text, "knight").Abilities.size(); });
}
BENCHMARK(ReadFromJson)->Unit(benchmark::kMillisecond);

void ReadFromXml(benchmark::State& state) {
  Read100(state, Xml(), [](const std::string& text) { return FromXml<CharacterXML>(text, "knight").Abilities.size(); });
}
BENCHMARK(ReadFromXml)->Unit(benchmark::kMillisecond);

void WriteJson(benchmark::State& state) {
  // `Character()` returns the same object each time, so after its first call only the writing is
  // measured.
  for (auto _ : state)
    for (int i = 0; i < 100; ++i) benchmark::DoNotOptimize(ToJson(Character()).size());
}
BENCHMARK(WriteJson)->Unit(benchmark::kMillisecond);

}  // namespace
