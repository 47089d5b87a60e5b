/*
 * Checks how the developer notes are fetched from a local HTTP server, kept on the device and
 * marked as viewed. Load deletes the manager, runs LoadDevNotes for five seconds and returns the
 * version and text, so that each call acts like a new start. The test swaps the server's replies
 * between the calls to show where a text came from.
 */
#include "gamedata/DevNotesManager.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "realm/web/HttpServer.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

using realm::HttpReply;
using realm::HttpRequest;

class DevNotesManagerTest : public testing::Test {
 protected:
  DevNotesManagerTest() {
    GameData::SetCurrent(SmallGameData());
    // Makes any localised text recognisable by its key without a table of texts.
    Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([](std::string_view key) {
      return "localised " + std::string(key);
    });
    server.Handle("/7/devnotes_version.txt", [](const HttpRequest&) { return HttpReply{200, "v2"}; });
  }
  ~DevNotesManagerTest() override { Services::DeleteAll(); }

  std::string Load() {
    Services::Delete<DevNotesManager>();
    engine::Run(DevNotesManager::LoadDevNotes(server.Root() + "/7/"));
    driver.RunFor(5);
    const auto* notes = Services::Find<DevNotesManager>();
    return notes ? notes->devNotesVersion + ": " + notes->devNotesText : "none within five seconds";
  }

  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  realm::HttpServer server;
};

TEST_F(DevNotesManagerTest, NotesOfAKnownVersionAreReadFromTheDevice) {
  server.Handle("/7/devnotes.txt", [](const HttpRequest&) { return HttpReply{200, "news"}; });
  EXPECT_EQ(Load(), "v2: news");
  server.Handle("/7/devnotes.txt", [](const HttpRequest&) { return HttpReply{404}; });
  // The server no longer has the notes, so "news" can only come from the device.
  EXPECT_EQ(Load(), "v2: news");

  auto& notes = Services::Get<DevNotesManager>();
  EXPECT_FALSE(notes.HasViewedCurrentVersion());
  notes.OnView();
  EXPECT_TRUE(notes.HasViewedCurrentVersion());
  server.Handle("/7/devnotes_version.txt", [](const HttpRequest&) { return HttpReply{200, "v3"}; });
  // Nothing is stored for v3 and its notes cannot be fetched, so version and text both fall back
  // to localised ones.
  EXPECT_EQ(Load(), "localised devnotes_version: localised devnotes");
  EXPECT_TRUE(log.Contain("[done]\nsending notes web request..")) << "the report says how far it came";

  server.Handle("/7/devnotes.txt", [](const HttpRequest&) { return HttpReply{200, "more news"}; });
  // Does not use Load, which would delete the manager first: the failed notes must be replaced
  // while it exists.
  engine::Run(DevNotesManager::LoadDevNotes(server.Root() + "/7/"));
  driver.RunFor(5);
  EXPECT_EQ(Services::Get<DevNotesManager>().devNotesText, "more news") << "the next login asks again";
}

}  // namespace
}  // namespace corvane
