// Reads and writes a typical text of the game, compared with RapidJSON.
#include "foundation/Json.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace {

using namespace corvane;

/// A small recorded battle with steps, names, keys, numbers and texts.
const std::string& Record() {
  // Built on the first call and then shared, so all benchmarks work on the same text. Callers
  // fetch it before their loops to keep the construction out of the timing.
  static const std::string text = [] {
    JsonArray groups;
    // Gives 4000 groups with four steps each, so 16,000 steps. Their amounts run from -5000 to
    // 142,963 and thus vary in sign and length.
    for (int i = 0; i < 4000; ++i) {
      JsonArray steps;
      for (int j = 0; j < 4; ++j)
        steps.Add(JsonObject{{"classIdent", "EffectSequence_UpdateHP"},
                             {"duration", 0.25f * static_cast<float>(j)},
                             {"delay", 0.1f},
                             {"targetID", "0123456789abcdef0123456789abcdef"},
                             {"amount", i * 37 - 5000},
                             {"isCritical", j % 2 == 0},
                             {"floatyText", "Gl\u00fchender \"Schlag\""},
                             {"position", JsonArray{1.5, -2.25, 0}}});
      groups.Add(JsonObject{{"classIdent", "AnimationSequence"}, {"id", i}, {"steps", steps}, {"next", nullptr}});
    }
    return JsonObject{{"groups", groups}}.ToJson();
  }();
  return text;
}

void Count(benchmark::State& state, std::size_t bytes) {
  // Takes the bytes of one pass. The library divides the total by the time to show a throughput.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * bytes));
}

void Parse(benchmark::State& state) {
  const std::string& text = Record();
  for (auto _ : state) benchmark::DoNotOptimize(JsonObject::Parse(text));
  Count(state, text.size());
}
BENCHMARK(Parse)->Unit(benchmark::kMillisecond);

void ParseRapidJson(benchmark::State& state) {
  const std::string& text = Record();
  for (auto _ : state) {
    // Created anew in each pass, so that allocating and freeing the document counts, as it does
    // for the result in Parse.
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    benchmark::DoNotOptimize(document.IsObject());
  }
  Count(state, text.size());
}
BENCHMARK(ParseRapidJson)->Unit(benchmark::kMillisecond);

void Write(benchmark::State& state) {
  // Parsing is preparation here and stays outside the timed loop.
  const JsonObject object = JsonObject::Parse(Record());
  for (auto _ : state) benchmark::DoNotOptimize(object.ToJson());
  Count(state, Record().size());
}
BENCHMARK(Write)->Unit(benchmark::kMillisecond);

void WriteRapidJson(benchmark::State& state) {
  rapidjson::Document document;
  document.Parse(Record().data(), Record().size());
  for (auto _ : state) {
    rapidjson::StringBuffer buffer;
    // The ASCII target makes the writer escape other characters, so the umlaut in the texts
    // becomes an escape sequence and costs extra work.
    rapidjson::Writer<rapidjson::StringBuffer, rapidjson::UTF8<>, rapidjson::ASCII<>> writer(buffer);
    document.Accept(writer);
    benchmark::DoNotOptimize(buffer.GetString());
  }
  // Uses the size of the shared text and not of this writer's output, so that both writers are
  // rated by the same number of bytes.
  Count(state, Record().size());
}
BENCHMARK(WriteRapidJson)->Unit(benchmark::kMillisecond);

}  // namespace
