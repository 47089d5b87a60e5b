/*
 * Turns a bundle name and an asset name into bytes or finished objects. Place settles which bundle
 * is meant and reads it from the current catalogue, or from the built-in folder if the catalogue
 * does not list it. Load starts Deliver, which awaits Make; Make fetches the bundle, reads the
 * bytes and converts them through the Kind of the requested type. The catalogue pointer is shared
 * between threads under a mutex, while the cache of clips and templates has no lock and belongs to
 * the main thread.
 */
#include "assets/Assets.h"

#include <any>
#include <mutex>
#include <typeindex>

#include "assets/AssetBundleManager.h"
#include "assets/AssetFolder.h"
#include "assets/BundleNames.h"
#include "assets/Picture.h"
#include "assets/SpriteAtlas.h"
#include "engine/Background.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/sound/Sound.h"
#include "engine/templates/Template.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using engine::Files;

// --- reading ---

const AssetFolder& BuiltIn() {
  // The language runs this initialization once even if several threads arrive together, so the
  // folder is scanned at the first use.
  static const AssetFolder folder(Files::BuiltInFolder());
  return folder;
}

struct Current {
  std::mutex mutex;
  std::shared_ptr<BundleCatalogue> catalogue =
      BundleCatalogue::OfFolder(Files::BuiltInFolder().parent_path() / "bundles");

  static Current& Get() {
    static Current current;
    return current;
  }
};

/// The bundle that a name refers to.
struct Place {
  std::shared_ptr<BundleCatalogue> catalogue;
  std::string bundle;

  Place(std::string_view name, std::string_view asset) : bundle(FixAssetBundleName(name, asset)) {
    {
      // The lock covers only the copy of the pointer. The copy keeps this catalogue alive for as
      // long as the Place exists, even if SetCatalogue installs another one.
      const std::lock_guard lock(Current::Get().mutex);
      catalogue = Current::Get().catalogue;
    }
    if (catalogue) bundle = catalogue->RemapVariantName(bundle);
  }
  bool IsBuiltIn() const { return !catalogue || !catalogue->Manifest().Find(bundle); }
  AssetData Read(std::string_view asset, std::size_t most = Bundle::all) const {
    // `most` has no effect here: a built-in file is returned whole. The asset "theme" of the
    // bundle "music" has the path "bundles/music/theme".
    if (IsBuiltIn()) return Assets::ReadBuiltIn("bundles/" + bundle + '/' + std::string(asset));
    return catalogue->Read(bundle, asset, most);
  }
  /// Returns a function that reads the same asset again, even if the bundle was replaced in between.
  std::function<AssetData()> Again(const std::string& asset) const {
    // Holding the open bundle ties later reads to the content that was current now. If there is
    // none, the function keeps a copy of the Place and looks the asset up again on each call.
    const BundlePtr open = IsBuiltIn() ? nullptr : catalogue->Open(bundle);
    if (!open) return [place = *this, asset] { return place.Read(asset); };
    return [open, asset] { return open->Read(asset); };
  }
};

// --- conversion ---

template <class T>
struct Kind;

// A Kind tells Make whether to cache the result (`isKept`), whether to convert in the background
// (`isSlow`), and how bytes become a T. Kinds that are slow also receive a function that reads the
// asset again.
template <>
struct Kind<AssetData> {
  static constexpr bool isKept = false, isSlow = false;
  static AssetData Make(const std::string&, const AssetData& data) { return data; }
};
template <>
struct Kind<engine::SoundClipPtr> {
  static constexpr bool isKept = true, isSlow = false;
  static engine::SoundClipPtr Make(const std::string& name, const AssetData& data) {
    // The span does not keep its bytes alive, so the owner is handed over with it.
    return std::make_shared<engine::SoundClip>(name, data.Bytes(), data.Owner());
  }
};
template <>
struct Kind<std::shared_ptr<const engine::Template>> {
  static constexpr bool isKept = true, isSlow = false;
  static std::shared_ptr<const engine::Template> Make(const std::string& name, const AssetData& data) {
    return engine::Template::Parse(name, data.Text());
  }
};
template <>
struct Kind<SpriteAtlasPtr> {
  static constexpr bool isKept = false, isSlow = true;
  static SpriteAtlasPtr Make(const std::string& name, const AssetData& data, const std::function<AssetData()>& again) {
    // `data` may hold only the beginning of the asset, so the atlas also gets the means to read
    // all of it.
    return std::make_shared<const SpriteAtlas>(name, data, again);
  }
};
template <>
struct Kind<std::shared_ptr<const engine::Texture>> {
  static constexpr bool isKept = false, isSlow = true;
  static std::shared_ptr<const engine::Texture> Make(const std::string&, const AssetData& data,
                                                     const std::function<AssetData()>& again) {
    // The callback reads the asset afresh instead of capturing `data`, which may be cut off after
    // `beginning` bytes and would otherwise stay in memory.
    return ReadTexture(data.Bytes(), [again] { return ReadPicture(again().Bytes()); });
  }
};

/// Keyed by bundle, then by type and name. Main thread only.
std::map<std::string, std::map<std::pair<std::type_index, std::string>, std::any>, std::less<>> kept;

/// Enough for the size of a picture or the sprite table of an atlas. The rest is read when something is drawn.
constexpr std::size_t beginning = 1 << 16;

// In seconds. Fetch cuts the duration to an integer before it compares, so 20.9 counts as 20 and
// is not reported, but 21 is.
constexpr double longLoad = 20;

/// Waits for the bundle. Throws an error if it cannot be loaded.
engine::Routine Fetch(std::string bundle, std::string name) {
  AssetBundleManager* manager = Services::Find<AssetBundleManager>();
  // There is nothing to wait for in this case. Make goes on to read, and throws if the asset is
  // not found.
  if (!manager || !manager->IsInCatalogue(bundle)) co_return;
  const double start = Clock::Seconds();
  engine::Answer<std::string> ready;
  // The bundle passed to the callback is not needed, because Make reads through its own Place.
  // Only the error text is handed on, and an empty one means success.
  manager->LoadAssetBundle(bundle, [ready](const BundlePtr&, const std::string& error) mutable { ready.Set(error); });
  const std::string error = co_await ready.Arrived();
  const int seconds = static_cast<int>(Clock::Seconds() - start);
  if (seconds > longLoad)
    Logger::Warning("Load asset from asset bundle load time", Logger::LocalAndRemote,
                    {{"bundleName", bundle}, {"SecondsPassed", std::to_string(seconds)}, {"assetName", name}});
  if (!error.empty()) throw Error(error);
}

template <class T>
engine::RoutineOf<T> Make(std::string bundle, std::string name) {
  if (bundle.empty()) throw ArgumentError("asset bundle name is null or empty");
  if (name.empty()) throw ArgumentError("Null Asset name for request to bundle: " + bundle);
  // Made before the wait, so that the fetch, the cache key and the read agree on one remapped
  // bundle name.
  const Place place(bundle, name);
  co_await Fetch(place.bundle, name);
  std::any* known = nullptr;
  if constexpr (Kind<T>::isKept) {
    // Looked up only after the wait, since Forget or SetCatalogue may erase entries in the
    // meantime. The pointer survives insertions because map entries do not move. No kept Kind is
    // slow, so the coroutine does not suspend between here and the store below. If the conversion
    // throws, the slot stays empty and the next request tries again.
    known = &kept[place.bundle][{typeid(T), LowerCase(name)}];
    if (known->has_value()) co_return std::any_cast<T>(*known);
  }
  // For slow kinds with an unwatched display, the first 65536 bytes are enough for now. The other
  // kinds have no way to read the rest later and get everything.
  const bool isSeen = !Kind<T>::isSlow || engine::Driver::Current().GetDisplay().IsWatched();
  // Slow kinds run this in the background, so it captures copies and must not touch `kept`.
  const auto make = [place, name, most = isSeen ? Bundle::all : beginning] {
    const AssetData data = place.Read(name, most);
    if (!data) throw KeyError("The bundle '" + place.bundle + "' has no asset '" + name + "'");
    if constexpr (Kind<T>::isSlow)
      return Kind<T>::Make(name, data, place.Again(name));
    else
      return Kind<T>::Make(name, data);
  };
  if constexpr (Kind<T>::isSlow) {
    co_return co_await engine::InBackground(make);
  } else {
    T made = make();
    if (known) *known = made;
    co_return made;
  }
}

template <class T>
engine::Routine Deliver(std::string bundle, std::string name, engine::Answer<Loaded<T>> answer) {
  Loaded<T> loaded;
  // Turns an exception from Make into text, so that the answer below is set after a failure too
  // and the caller does not wait forever.
  try {
    loaded.asset = co_await Make<T>(bundle, name);
  } catch (const std::exception& error) {
    loaded.error = error.what();
    Logger::Warning("Returning null asset from AssetBundle", Logger::LocalAndRemote,
                    {{"assetBundle", bundle}, {"assetName", name}, {"error", loaded.error}});
  }
  answer.Set(std::move(loaded));
}

}  // namespace

AssetData Assets::Read(std::string_view bundle, std::string_view name) {
  AssetData data;
  // `data` is assigned only when the read has finished, so it is still empty if the read throws.
  Logger::Guard([&] { data = Place(bundle, name).Read(name); });
  return data;
}

std::vector<std::string> Assets::Names(std::string_view bundle) {
  const Place place(bundle, "");
  const BundlePtr open = place.IsBuiltIn() ? nullptr : place.catalogue->Open(place.bundle);
  return open ? open->Names() : std::vector<std::string>();
}

AssetData Assets::ReadBuiltIn(std::string_view path) { return BuiltIn().Read(path); }

std::vector<std::string> Assets::BuiltInNames(std::string_view folder) { return BuiltIn().Names(folder); }

template <class T>
engine::Answer<Loaded<T>> Assets::Load(std::string bundle, std::string name) {
  engine::Answer<Loaded<T>> answer;
  // Deliver takes its arguments by value. They live in the coroutine and remain valid when this
  // function returns before the load is done.
  engine::Run(Deliver<T>(std::move(bundle), std::move(name), answer));
  return answer;
}
// The template's body is visible only here, so callers link to these instantiations. Another T
// needs both a Kind and a line in this list.
template engine::Answer<Loaded<AssetData>> Assets::Load(std::string, std::string);
template engine::Answer<Loaded<engine::SoundClipPtr>> Assets::Load(std::string, std::string);
template engine::Answer<Loaded<std::shared_ptr<const engine::Template>>> Assets::Load(std::string, std::string);
template engine::Answer<Loaded<SpriteAtlasPtr>> Assets::Load(std::string, std::string);
template engine::Answer<Loaded<std::shared_ptr<const engine::Texture>>> Assets::Load(std::string, std::string);

void Assets::SetCatalogue(std::shared_ptr<BundleCatalogue> catalogue) {
  kept.clear();  // a new version may contain other clips and templates with the same names
  // Pairs with the lock in Place. The cache above needs none because only the main thread uses it.
  const std::lock_guard lock(Current::Get().mutex);
  Current::Get().catalogue = std::move(catalogue);
}

void Assets::Forget(std::string_view bundle) {
  // The name must be the remapped one, which Make uses as the key. Erasing drops only the cache's
  // references, so clips and templates held elsewhere live on.
  if (const auto found = kept.find(bundle); found != kept.end()) kept.erase(found);
}

}  // namespace corvane
