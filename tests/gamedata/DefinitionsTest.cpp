/*
 * Checks how Definitions finds, parses, caches and reports definitions, first from asset bundles
 * and then from a server. DefinitionsTest packs small bundles into a temporary folder and installs
 * them as the catalogue. MissionsOfTheServer adds a client that is logged in to a local Peer,
 * which plays the server. Its tests call Load to ask for missions, Answer to reply, and then
 * compare the text gathered in given.
 */
#include "gamedata/Definitions.h"

#include "assets/Assets.h"
#include "assets/BundleCatalogue.h"
#include "assets/events.h"
#include "engine/files/TemporaryFolder.h"
#include "net/CommsManager.h"
#include "net/Peer.h"
#include "protocol/login.h"
#include "protocol/mission.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct Mission {
  static constexpr const char* XmlRoot = "mission";
  std::int32_t size = 0;
  void Describe(Fields& f) { f("size", size); }
};
struct Unit {
  static constexpr const char* XmlRoot = "unit";
  // Makes Load take the JSON asset instead of the XML one: "TROLL" is found as "json_troll".
  static constexpr bool StoredAsJson = true;
  std::int32_t size = 0;
  void Describe(Fields& f) { f("size", size); }
};

class DefinitionsTest : public testing::Test {
 protected:
  DefinitionsTest() {
    // "broken" is in both bundles, once as XML that is cut off and once as a JSON array where an
    // object is needed, so one name can provoke both parse errors.
    Content({{"gamedata_xmldata", {{"cave", "<mission size='3'/>"}, {"broken", "<mission"}}},
             {"gamedata_json", {{"json_troll", R"({"size": 7})"}, {"json_broken", "[]"}}}});
  }
  ~DefinitionsTest() override {
    // The catalogue outlives the test, whereas the temporary folder is deleted right after this
    // body. The built bundles are therefore put back here, and the event announces the change.
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
    EventManager::Fire(AssetBundlesReset());
  }

  /// Replaces the content with another version.
  void Content(const std::map<std::string, std::map<std::string, std::string_view>>& bundles) {
    BundleManifest::Entries entries;
    for (const auto& [name, assets] : bundles) {
      engine::Files::Write(folder / name, Bundle::Pack(assets));
      entries[name] = {};
    }
    Assets::SetCatalogue(std::make_shared<BundleCatalogue>(BundleManifest(entries), std::vector<std::string>(),
                                                           folder.Path(), BundleCatalogue::FileNames::Plain));
    // Must follow SetCatalogue, so that whoever reloads on this event already finds the new
    // content.
    EventManager::Fire(AssetBundlesReset());
  }

  LogLines log;
  engine::TemporaryFolder folder;
};

TEST_F(DefinitionsTest, AreReadOnceAndShared) {
  const auto cave = Definitions::Load<Mission>("Cave");
  ASSERT_TRUE(cave);
  EXPECT_EQ(cave->size, 3);
  // Compares pointers: the name in another case gives the same object, not an equal one.
  EXPECT_EQ(Definitions::Load<Mission>("cave"), cave);
  EXPECT_EQ(Definitions::Load<Unit>("TROLL")->size, 7);
  Definitions::ClearCache();
  // The variable cave still owns the first object, so a newly read one cannot have its address by
  // chance.
  EXPECT_NE(Definitions::Load<Mission>("cave"), cave);
  EXPECT_EQ(log.Text(), "");
}

TEST_F(DefinitionsTest, InvalidFilesAreReportedOnceAndMissingOnesMayArriveLater) {
  // The second call runs only because the first returned null, so the file is asked for twice.
  EXPECT_FALSE(Definitions::Load<Mission>("broken") || Definitions::Load<Mission>("broken"));
  const std::string once = log.Text();
  // The first and the last match are at the same place, which shows that two loads left one
  // report.
  EXPECT_EQ(once.find("XML parse error in broken, Exception was: "), once.rfind("XML parse error"));
  // The failure noted for a Mission does not answer for a Unit of the same name, which is read and
  // reported separately.
  EXPECT_FALSE(Definitions::Load<Unit>("broken"));
  EXPECT_TRUE(log.Contain("JSON parse error in broken"));
  EXPECT_FALSE(Definitions::Load<Mission>(""));
  EXPECT_TRUE(log.Contain("LoadXML failed because the file was null"));

  EXPECT_FALSE(Definitions::Load<Mission>("tower"));
  Content({{"gamedata_xmldata", {{"tower", "<mission size='9'/>"}}}});
  EXPECT_EQ(Definitions::Load<Mission>("tower")->size, 9);
}

class MissionsOfTheServer : public DefinitionsTest {
 protected:
  MissionsOfTheServer() {
    bool connected = false;
    // Only starts the connection. The callback sets connected after the peer has accepted,
    // received the login message and replied to its requestId, with the driver stepping in
    // between.
    comms.Connect({.Host = "127.0.0.1", .Port = peer.Port()}, [&](bool, auto, auto&, auto*) { connected = true; });
    peer.Accept();
    StepUntil([this] { return comms.TotalInProgressRequests() == 1; });
    QxLogin_ConnectStatusResponse welcome;
    welcome.requestId = peer.Receive<QxLogin_ConnectMessage>().requestId;
    welcome.statusCode = QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED;
    peer.Send(welcome);
    StepUntil([&] { return connected; });
    comms.BeginAllowingAllMessages();
  }
  ~MissionsOfTheServer() override { Services::DeleteAll(); }

  // ASSERT_TRUE needs a function that returns void. If it fails, it leaves only this function, and
  // the caller goes on.
  void StepUntil(const std::function<bool()>& condition) {
    ASSERT_TRUE(WaitUntil(condition, [this] { driver.Step(); }));
  }

  void Load(std::vector<std::string> files) {
    Definitions::LoadMissionXMLs(std::move(files), [this](const std::string& file, std::string_view xml) {
      // Joins name, content and a space, so given shows the order of the calls, and a file without
      // content appears as its bare name.
      given += file + std::string(xml) + ' ';
    });
    driver.Step();
  }
  void Answer(QxMission_MissionXMLsResponse response) {
    const auto request = peer.Receive<QxMission_MissionXMLsRequest>();
    // Only names the content lacks are requested, in the spelling of the caller.
    EXPECT_EQ(request.missionNames, (std::vector<std::string>{"Keep", "none"}));
    response.requestId = request.requestId;
    peer.Send(response);
    StepUntil([this] { return comms.TotalInProgressRequests() == 0; });
  }

  engine::Driver driver{{.offScreen = true}};
  Peer peer;
  CommsManager& comms = CommsManager::Instance();
  std::string given;
};

TEST_F(MissionsOfTheServer, AreRequestedIfTheContentLacksThem) {
  Load({"cave", "Keep", "none"});
  EXPECT_EQ(given, "cave<mission size='3'/> ");

  QxMission_MissionXMLsResponse response;
  response.success = true;
  QxTextProperty& keep = response.missionXMLStringPairs.emplace_back();
  keep.key = "keep";
  keep.value = "<mission size='4'/>";
  Answer(response);
  // The answer leads to calls for the whole list in its order, so cave is given a second time. The
  // server's key "keep" matches "Keep", and "none", which it did not send, gets an empty text.
  EXPECT_EQ(given, "cave<mission size='3'/> cave<mission size='3'/> Keep<mission size='4'/> none ");
  EXPECT_TRUE(log.Contain("Failed to cache xml file for filename"));
  EXPECT_EQ(Definitions::Load<Mission>("keep")->size, 4);

  // Missions from the server go the same way as the others when the content is reset.
  Content({});
  EXPECT_FALSE(Definitions::Load<Mission>("keep"));
}

TEST_F(MissionsOfTheServer, AreEmptyIfTheServerRefuses) {
  Load({"Keep", "none"});
  QxMission_MissionXMLsResponse response;
  response.failReasonStr = "closed";
  Answer(response);
  // Even after a refusal the callback gets each name, so a caller that waits for its files is not
  // left hanging.
  EXPECT_EQ(given, "Keep none ");
}

}  // namespace
}  // namespace corvane
