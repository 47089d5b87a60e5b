/*
 * Checks the conversion of records to JSON and back. ReadRecord fills an existing object,
 * WriteRecord produces JSON that it can read again, and ToJSON gives a separate form that omits
 * secrets. One test takes its records from the registry and fills them with Filler, while the
 * others compare exact values.
 */
#include "protocol/MessageJson.h"

#include "foundation/Errors.h"
#include "protocol/Filled.h"
#include "protocol/Properties.h"
#include "protocol/hero.h"
#include "protocol/login.h"
#include "protocol/mine.h"

namespace corvane {
namespace {

TEST(MessageJson, ReadsAnItemAsTheServerWritesIt) {
  QxItem_HeroItem hero;
  // The server may write numbers and booleans as text, as with stars and isLocked, and gives
  // enumerations by name. Fields that the class does not know are skipped.
  ReadRecord(hero, JsonObject::Parse(R"({"type": "Hero", "quantity": 1, "uniqueID": "00000000000000010000000000000002",
      "heroKey": "ember_knight", "stars": "4", "isLocked": "true", "abilityUpgradeCount": [1, 0, 2],
      "equippedSlots": [{"itemID": "", "slotType": "helm"}], "unheardOf": {}})"));
  EXPECT_EQ(hero.type, QxItem_InventoryType::Hero);
  // The 32 hexadecimal digits split in the middle: the first 16 give 1, the last 16 give 2.
  EXPECT_EQ(hero.uniqueID, QxGukey(1, 2));
  EXPECT_EQ(hero.heroKey, "ember_knight");
  EXPECT_EQ(hero.stars, 4);
  EXPECT_TRUE(hero.isLocked);
  EXPECT_EQ(hero.abilityUpgradeCount, (std::vector<std::int32_t>{1, 0, 2}));
  ASSERT_EQ(hero.equippedSlots.size(), 1u);
  EXPECT_TRUE(hero.equippedSlots[0].itemID.IsEmpty());
  EXPECT_TRUE(hero.isActive) << "missing fields keep their default";

  // These are an unknown name, an id that is too short, text that is no number, a number in place
  // of a list, and a list item that is no object.
  for (const char* bad : {R"({"type": "Heroine"})", R"({"uniqueID": "12"})", R"({"stars": "many"})",
                          R"({"equippedSlots": 3})", R"({"equippedSlots": [3]})"})
    EXPECT_THROW(ReadRecord(hero, JsonObject::Parse(bad)), Error) << bad;
}

TEST(MessageJson, WritesTheValueOfAProperty) {
  EXPECT_EQ(WriteRecord(CreateQxProperty("keys", 3)).ToJson(), R"({"key":"keys","value":3})");
}

TEST(MessageJson, EveryRecordStaysTheSame) {
  for (const MessageClass* type : MessageRegistry::All()) {
    // Classes with a type id are left out, so this covers those with id 0.
    if (type->typeId != 0) continue;
    const auto record = type->make(), copy = type->make();
    Filler(3).Fill(*record);
    // The copy starts with default values, so it can match only if the filled values came through
    // the JSON text.
    ReadRecord(*copy, JsonObject::Parse(WriteRecord(*record).ToJson()));
    EXPECT_EQ(*copy, *record) << type->qualifiedName;
  }
}

TEST(MessageJson, ToJsonLeavesOutSecretsAndRefusesDates) {
  QxLogin_LoginPlayerRequest login;
  login.requestId = 9;
  login.userName = "ann";
  login.accessToken = "hunter2";
  // accessToken is set but missing altogether, not blanked. The inherited requestId comes after
  // the fields of the class itself.
  EXPECT_EQ(ToJSON(login).ToJson(),
            R"({"messageId":6,"fixedSize":0,"network":"","userName":"ann",)"
            R"("abandonedKesPlayerGukey":"00000000000000000000000000000000","clientInfo":[],"requestId":9})");
  EXPECT_THROW(ToJSON(QxWorldMap_ServerMineNode()), OverflowError) << "dates are not supported";
}

}  // namespace
}  // namespace corvane
