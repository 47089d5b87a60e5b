// Opens bundles and reads tables and sprites, compared with direct calls of the libraries.
#include <benchmark/benchmark.h>

#include "assets/Assets.h"
#include "assets/Bundle.h"
#include "assets/BundleCatalogue.h"
#include "assets/Picture.h"
#include "assets/SpriteAtlas.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"

namespace {

using namespace corvane;

const std::filesystem::path& Bundles() {
  static const std::filesystem::path folder = engine::Files::BuiltInFolder().parent_path() / "bundles";
  return folder;
}

void OpenBundle(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Bundle::Open("gamedata", Bundles() / "gamedata"));
}
BENCHMARK(OpenBundle)->Unit(benchmark::kMicrosecond);

void ReadTables(benchmark::State& state) {
  const std::vector<std::string> names = Assets::Names("gamedata");
  std::size_t bytes = 0;
  // The sum grows over all iterations, so it is reported below without multiplying it by their
  // number.
  for (auto _ : state)
    for (const std::string& name : names) bytes += Assets::Read("gamedata", name).Bytes().size();
  state.SetBytesProcessed(static_cast<std::int64_t>(bytes));
  state.counters["tables"] = static_cast<double>(names.size());
}
BENCHMARK(ReadTables)->Unit(benchmark::kMicrosecond);

/// An atlas of portraits, ready for drawing.
AssetData Atlas() {
  // Falls back to the atlas without a number if the numbered one gives no data.
  const AssetData atlas = Assets::Read("atlas-avatars-0", "avatars-0");
  return atlas ? atlas : Assets::Read("atlas-avatars", "avatars");
}

void LoadAtlas(benchmark::State& state) {
  // `Atlas()` is called within the loop, so the time includes reading the asset as well as
  // building the atlas from it.
  for (auto _ : state) benchmark::DoNotOptimize(SpriteAtlas("avatars", Atlas()));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Atlas().Bytes().size()));
}
BENCHMARK(LoadAtlas)->Unit(benchmark::kMillisecond);

void LoadSamePictureAsPng(benchmark::State& state) {
  const SpriteAtlas atlas("avatars", Atlas());
  // Takes the texture of the first sprite. It is a reference into `atlas`, which therefore has to
  // outlive the loop.
  const engine::Pixels& pixels = atlas.All().begin()->second->texture->GetPixels();
  const auto png = engine::WritePng(pixels);
  for (auto _ : state) benchmark::DoNotOptimize(engine::ReadImage(png));
  // Counts the decoded pixels, whereas `LoadAtlas` counts the stored bytes of the asset. Compare
  // the two by their times, not by their bytes per second.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * pixels.data.size()));
}
BENCHMARK(LoadSamePictureAsPng)->Unit(benchmark::kMillisecond);

void FindSprite(benchmark::State& state) {
  const SpriteAtlas atlas("avatars", Atlas());
  // The name is copied before the loop, so that only the search for the last entry is measured.
  const std::string name = atlas.All().rbegin()->first;
  for (auto _ : state) benchmark::DoNotOptimize(atlas.GetSprite(name));
}
BENCHMARK(FindSprite);

void CheckDownload(benchmark::State& state) {
  // The bundle must exist, since the result is used without a check. It is read once, so the loop
  // measures only the hash and not the disk.
  const std::string file = *engine::Files::Read(Bundles() / "music");
  for (auto _ : state) benchmark::DoNotOptimize(ContentHash(file));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * file.size()));
}
BENCHMARK(CheckDownload)->Unit(benchmark::kMicrosecond);

}  // namespace
