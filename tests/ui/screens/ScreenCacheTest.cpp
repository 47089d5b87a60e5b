/*
 * Opens dialogs whose template or pictures must be loaded first, and checks what the caller and
 * the player see meanwhile and on failure. The first test packs its own bundle into a temporary
 * folder and makes it the catalogue, from which the director then fetches by screen key. Such a
 * push finishes only while the driver runs.
 */
#include <gtest/gtest.h>

#include "app/Screens.h"
#include "assets/Assets.h"
#include "assets/BundleCatalogue.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/files/TemporaryFolder.h"
#include "support/LogLines.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/CorvaneScreenDirector.h"

namespace corvane {
namespace {

class EventDialog : public ScreenDialogController {};

TEST(ScreenCacheTest, AScreenThatIsNotBuiltInIsLoadedFromItsBundle) {
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  const Screens screens("StyleSheet");
  // The packed template names its component by this string, so the class must be known before the
  // bundle is read.
  engine::Templates::Component<EventDialog>("EventDialog");

  const engine::TemporaryFolder folder;
  // One pack holds both assets and is stored under two names, so a single entry with one hash and
  // size fits both files. The text of "broken" ends too early to be parsed.
  const std::string bundle =
      Bundle::Pack({{"feast", R"({"components": {"EventDialog": {"DismissAutomatically": false}}})"}, {"broken", "{"}});
  engine::Files::Write(folder / "scn_feast", bundle);
  engine::Files::Write(folder / "scn_broken", bundle);
  const BundleManifest::Entry entry{ContentHash(bundle), bundle.size(), {}};
  Assets::SetCatalogue(std::make_shared<BundleCatalogue>(BundleManifest({{"scn_feast", entry}, {"scn_broken", entry}}),
                                                         std::vector<std::string>{}, folder.Path(),
                                                         BundleCatalogue::FileNames::Plain));

  ScreenDirector& director = ScreenDirector::Director();
  for (int time = 0; time < 2; ++time) {
    std::string opened;
    director.PushDialogWithKey("Feast", [&](EventDialog& dialog) { opened = dialog.ScreenKey(); });
    driver.RunFor(0.1);
    EXPECT_EQ(opened, "Feast");
    director.PopDialog();
    // Without this the second round could take the dialog from the cache and would not test the
    // bundle again.
    director.ClearCache();
  }
  for (const char* key : {"Broken", "Nowhere"}) {
    bool failed = false;
    // A callback that takes a pointer also hears of a failure, as null. "Broken" has a bundle with
    // an unreadable template, "Nowhere" has no bundle at all.
    director.PushDialogWithKey(key, [&](EventDialog* dialog) { failed = !dialog; });
    driver.RunFor(0.1);
    EXPECT_TRUE(failed);
    EXPECT_TRUE(dynamic_cast<BasicDialogController*>(director.CurrentDialog())) << "the player is told";
    EXPECT_FALSE(director.IsWaitingShieldActive());
    EXPECT_TRUE(log.Contain(std::string("screenKey: ") + key));
    director.PopAllDialogs();
  }
  // The catalogue is shared by all tests, while the folder goes away with this one, so the usual
  // catalogue is put back.
  Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
}

TEST(ScreenCacheTest, ADialogMayWaitForItsAtlases) {
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  const Screens screens("StyleSheet");
  auto& director = CorvaneScreenDirector::Director();
  director.PushDialogPreloadAtlases("BasicDialog", {"atlas-avatars", "atlas-nowhere"});
  EXPECT_FALSE(director.CurrentDialog());
  // The push returns before the dialog is open, and the shield blocks taps until it is.
  EXPECT_TRUE(director.IsWaitingShieldActive());
  driver.RunFor(1);
  EXPECT_TRUE(director.CurrentDialog());
  EXPECT_FALSE(director.IsWaitingShieldActive());
}

}  // namespace
}  // namespace corvane
