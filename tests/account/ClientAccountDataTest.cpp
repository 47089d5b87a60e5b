/*
 * Follows an account from login through the server messages that change it. LogIn builds it from
 * one record, Push delivers a message, and the tests then look at the account's collections, at
 * the links between heroes, equipment, jewels and teams, and at the events and log lines that
 * resulted. The last test builds the account again with a feature of its own, to see which calls
 * features receive and how they mark items as busy.
 */
#include "account/ClientAccountData.h"

#include "Player.h"
#include "account/HeroCollection.h"
#include "account/PlayerGuild.h"
#include "account/Team.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"
#include "protocol/MessageJson.h"
#include "protocol/building.h"
#include "protocol/events.h"
#include "protocol/inventory.h"

namespace corvane {
namespace {

class ClientAccountDataTest : public PlayerTest {
 protected:
  /// Two heroes in the barracks, a shadow hero in reserve, a helm with a jewel on the first hero, and a team of all
  /// three.
  static LoginAccountData Login() {
    LoginAccountData login;
    login.account.accountName = "Rowan";
    login.permissions.developerPermissions = true;
    login.heroes = {Hero(10), Hero(11, ElementType::Water), Hero(12, ElementType::Shadow)};
    // The records refer to one another by ID and in both directions: hero 10 names helm 20 and the
    // helm names hero 10, and likewise for the helm and jewel 30.
    login.heroes[0].equippedSlots.emplace_back().itemID = Key(20);
    login.heroes[0].equippedSlots[0].slotType = QxEquipment_SlotType::helm;
    login.heroes[2].isActive = false;

    QxItem_EquipmentItem& helm = login.equipment.emplace_back();
    helm.type = QxItem_InventoryType::Equipment;
    helm.uniqueID = Key(20);
    helm.stars = helm.level = 1;
    helm.slotType = QxEquipment_SlotType::helm;
    helm.statType = QxEquipment_StatType::hpFlat;
    helm.equippedHeroID = Key(10);
    helm.jewelSlots.emplace_back().jewelID = Key(30);
    QxItem_JewelItem& jewel = login.jewels.emplace_back();
    jewel.type = QxItem_InventoryType::Jewel;
    jewel.uniqueID = Key(30);
    jewel.stars = jewel.level = 1;
    jewel.primaryStat = QxEquipment_StatType::hpFlat;
    jewel.equippedEquipmentID = Key(20);

    QxTeam_TeamData& team = login.teams.emplace_back();
    team.teamID = Key(40);
    team.heroes = {Key(10), Key(11), Key(12)};
    return login;
  }

  // Reads as "regular shadow | regular shadow", with the active heroes before the bar and those in
  // reserve after it.
  std::string Counts() {
    return std::to_string(account().getRegularHeroesCount()) + ' ' +
           std::to_string(account().getEtherealShadowHeroesCount()) + " | " +
           std::to_string(account().getRegularInactiveHeroesCount()) + ' ' +
           std::to_string(account().getEtherealShadowInactiveHeroesCount());
  }
};

TEST_F(ClientAccountDataTest, IsBuiltFromTheLogin) {
  LoginAccountData login = Login();
  login.heroes.push_back(Hero(13));
  // A hero with an unknown key is left out, so hero 13 does not show in the counts.
  login.heroes.back().heroKey = "nobody";
  login.jewels.push_back(login.jewels[0]);
  LogIn(std::move(login));
  EXPECT_EQ(account().AccountName(), "Rowan");
  EXPECT_TRUE(account().HasQAPermissions);
  EXPECT_EQ(Counts(), "2 0 | 0 1");
  EXPECT_EQ(account().getAllJewels().size(), 1u);
  EXPECT_TRUE(log.Contain("unexpected collision"));

  const auto hero = account().getHeroByID(Key(10));
  ASSERT_TRUE(hero);
  EXPECT_TRUE(hero->HasLoadedEquipment());
  const auto helm = hero->getEquipmentInSlot(QxEquipment_SlotType::helm);
  // The hero and the helm must refer to the very objects that the account holds, or later updates
  // of those would not reach them.
  ASSERT_EQ(helm, account().getEquipmentByID(Key(20)));
  EXPECT_EQ(helm->jewelSlots[0].jewel, account().getJewelByID(Key(30)));
  ASSERT_EQ(account().getAllTeams().size(), 1u);
  EXPECT_EQ(account().getAllTeams()[0]->getAllEntities().size(), 2u);  // heroes in reserve cannot fight
}

TEST_F(ClientAccountDataTest, HeroesMoveGrowAndLeave) {
  LogIn(Login());
  std::string told;
  const Subscription roster =
      EventManager::Listen<CharacterRosterChangeMessage>([&](const auto& event) { told += event.hero ? 'h' : '-'; });
  const Subscription teams = EventManager::Listen<TeamRemovedMessage>([&](const auto&) { told += 't'; });

  QxHero_ActivationStateChangedMessage wake;
  wake.heroID = Key(12);
  wake.activate = true;
  Push(wake);
  EXPECT_EQ(Counts(), "2 1 | 0 0");

  QxHero_UpdateMessage update;
  update.hero = Hero(12, ElementType::Shadow);
  update.hero.stars = 6;
  // An update can also move a hero: isActive sends hero 12 back to reserve, and the new stars
  // arrive with it.
  update.hero.isActive = false;
  Push(update);
  EXPECT_EQ(Counts(), "2 0 | 0 1");
  EXPECT_EQ(account().getInactiveHeroByID(Key(12))->Stars, 6);

  QxTeam_TeamData empty;
  empty.teamID = Key(41);
  account().addTeam(Team::FromTeamData(empty, account()));
  for (const std::uint64_t id : {10, 11, 99}) {
    QxHero_RemovedMessage removed;
    removed.uniqueID = Key(id);
    Push(removed);
  }
  EXPECT_EQ(Counts(), "0 0 | 0 1");
  ASSERT_EQ(account().getAllTeams().size(), 1u);
  EXPECT_EQ(account().getAllTeams()[0]->teamID, Key(41)) << "a team that was empty before is kept";
  // The two moves give hh. Removing hero 10 gives -, removing hero 11 empties the first team and
  // gives t before its own -, and the unknown hero 99 still gives -.
  EXPECT_EQ(told, "hh-t--");
}

TEST_F(ClientAccountDataTest, UpgradingAWornPieceChangesItsHero) {
  LogIn(Login());
  const auto hero = account().getHeroByID(Key(10));
  // The value is read before and after the messages, because a change of jewel 30 has to pass
  // through the helm to the hero who wears it.
  const float before = hero->getStatValue(StatType::HP);
  QxEquipment_JewelUpdateMessage jewel;
  jewel.updatedJewel.uniqueID = Key(30);
  jewel.updatedJewel.equippedEquipmentID = Key(20);
  jewel.updatedJewel.stars = 1;
  jewel.updatedJewel.level = 10;
  Push(jewel);
  const float after = hero->getStatValue(StatType::HP);
  EXPECT_GT(after, before);
  QxEquipment_UpdateMessage piece;
  piece.updatedEquipment = Login().equipment[0];
  piece.updatedEquipment.level = 10;
  Push(piece);
  EXPECT_GT(hero->getStatValue(StatType::HP), after);
}

TEST_F(ClientAccountDataTest, ItemsAddedTwiceAreKeptOnce) {
  LogIn(Login());
  const auto add = [](const QxNetMessageBase& record) {
    QxItem_AddMessage message;
    message.itemJson = WriteRecord(record).ToJson();
    Push(message);
  };
  const QxItem_HeroItem hero = Hero(14, ElementType::Nature);
  add(hero);
  EXPECT_EQ(Counts(), "3 0 | 0 1");
  EXPECT_TRUE(account().Get<HeroCollection>().isHeroUnseen(hero.heroKey));
  const auto owned = account().getHeroByID(Key(14));
  add(hero);  // the second time, it is an update
  EXPECT_EQ(account().getHeroByID(Key(14)), owned);
  // The collection is a list of keys with a comma on both sides, and a second add must not list
  // the hero twice.
  EXPECT_EQ(account().Get<HeroCollection>().getHeroCollection(), ',' + hero.heroKey + ',');

  const auto helm = account().getEquipmentByID(Key(20));
  add(Login().equipment[0]);
  EXPECT_EQ(account().getEquipmentByID(Key(20)), helm);
  // Has to stand before the next two items, which log lines with this beginning.
  EXPECT_FALSE(log.Contain("got a new InventoryItem"));

  QxItem_BuildingItem building;  // buildings are never added in play
  building.type = QxItem_InventoryType::Building;
  building.uniqueID = Key(60);
  building.buildingKey = "tavern";
  add(building);
  EXPECT_TRUE(account().getAllBuildings().empty());
  EXPECT_TRUE(log.Contain("got a new InventoryItem, but the type (Building)  was not handled"));

  // The building was recognised but not handled, while for this type no item is created at all,
  // hence the other log line.
  QxItem_InventoryItem odd;
  odd.type = QxItem_InventoryType::RaidBounty;
  add(odd);
  EXPECT_TRUE(log.Contain("got a new InventoryItem, but could not create it"));
}

TEST_F(ClientAccountDataTest, InventorySpaceIsUnlimitedUntilTheServerLimitsIt) {
  using Type = QxItem_InventoryType;
  // Capacity adds up over the levels: 2 at level 0, 3 at level 1 and 13 at level 2.
  GameData::SetCurrent(SmallGameData({{"equipment_inventory",
                                       "inventoryLevel,addedCapacity,upgradeCostOffers\n"
                                       "0,2,\n1,1,\"offer_a,offer_b\"\n2,10,last"}}));
  account().LocalPlayerDidLogin();
  const InventoryData& room = account().GetInventoryData();
  EXPECT_TRUE(room.HasSufficientInventoryCapacity(Type::Equipment, 1'000'000));

  const auto limit = [](std::int32_t level, std::int32_t hardLimit) {
    QxInventory_InventoryDataMessage message;
    auto& its = message.inventoryData.levels.emplace_back();
    its.itemType = "Equipment";
    its.inventoryLevel = level;
    its.inventoryHardLimit = hardLimit;
    Push(message);
  };
  using Room = InventoryData::Room;
  // A hard limit of -1 means none. At level 1, 3 items fit and a fourth needs level 2, which can
  // be bought; with a hard limit of 3 buying would not help, so the room is full. Level 2 is the
  // last, so 14 items are too many. At level -1 the hard limit alone counts, and 5 items fit.
  const struct {
    std::int32_t level, hardLimit, items;
    Room room;
  } cases[] = {{1, -1, 3, Room::Enough},  {1, -1, 4, Room::CanBeBought}, {1, 3, 4, Room::Full},
               {2, -1, 13, Room::Enough}, {2, -1, 14, Room::Full},       {-1, 5, 5, Room::Enough},
               {-1, 5, 6, Room::Full}};
  for (const auto& its : cases) {
    limit(its.level, its.hardLimit);
    EXPECT_EQ(room.RoomFor(Type::Equipment, its.items), its.room) << its.level << ' ' << its.items;
  }
  limit(1, -1);
  EXPECT_EQ(room.GetInventoryUpgradeOffers(Type::Equipment), (std::vector<std::string>{"offer_a", "offer_b"}));
  // The message limited equipment alone, so jewels stay unlimited.
  EXPECT_TRUE(room.HasSufficientInventoryCapacity(Type::Jewel, 1'000'000));
  EXPECT_EQ(room.GetCurrentNumItems(Type::Airship), -1);
  EXPECT_THROW(room.GetCurrentNumItems(Type::Hero), ArgumentError);
}

/// Keeps one airship busy and records the calls that it receives.
struct Expedition final : FeatureManager {
  explicit Expedition(ClientAccountData&) {}
  void Start(const LoginAccountData& login) override { heard += login.account.accountName; }
  void LocalPlayerDidLogin() override {
    heard += " in";
    // The subscription lasts until logout, so news that arrives between two logins is not heard.
    WhileLoggedIn(EventManager::Listen<EventsUpdatedEvent>([this](const auto&) { heard += '!'; }));
  }
  void LocalPlayerDidLogout() override { heard += " out"; }
  BusyContext OccupiesItemsIn() const override { return BusyContext::GuildWar; }
  bool IsItemOccupied(const QxGukey& id) const override { return id == Key(50); }
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override { ids.push_back(Key(50)); }
  std::string heard;
};
struct Unknown final : FeatureManager {};

TEST_F(ClientAccountDataTest, FeaturesAreToldOfEveryLoginAndReportBusyItems) {
  features = {FeatureManager::Make<Expedition>};
  // Features are passed at construction, so the account has to be rebuilt for Expedition to be
  // part of it.
  session->account = std::make_unique<ClientAccountData>(Key(1), features);
  LoginAccountData login = Login();
  for (const std::uint64_t id : {50, 51}) {
    login.account.airships.emplace_back().uniqueID = Key(id);
    login.account.airships.back().type = QxItem_InventoryType::Airship;
  }
  const auto announce = [this](const char* event) {
    QxEvents_EventsUpdateMessage news;
    news.events.emplace_back().eventID = event;
    Push(news);
  };
  LogIn(std::move(login));
  announce("sale");
  account().LocalPlayerDidLogout();
  announce("festival");
  account().LocalPlayerDidLogin();  // as after a lost connection
  announce("festival");
  announce("festival");  // changes nothing
  // Start runs once, at the first login, and gives the name. The sale gives the first !, the
  // festival after logout is not heard, and of the two festivals after the second login one
  // counts, as the other changes nothing.
  EXPECT_EQ(account().Get<Expedition>().heard, "Rowan in! out in!");
  EXPECT_EQ(account().Find<Unknown>(), nullptr);
  EXPECT_THROW(account().Get<Unknown>(), NullError);

  EXPECT_EQ(account().firstAvailableAirshipID(BusyContext::Any), Key(51));
  // Airship 50 is busy in a guild war, which counts for Any but not for CorvaneRaid, so there it
  // is still the first available.
  EXPECT_EQ(account().firstAvailableAirshipID(BusyContext::CorvaneRaid), Key(50));
  EXPECT_TRUE(account().IsItemWithIDBusyInContext(Key(50), BusyContext::GuildWar));
  EXPECT_EQ(account().getAirshipsBusyByContext(BusyContext::None), 0);
  EXPECT_EQ(account().getAirshipsBusyByContext(BusyContext::Any), 1);
}

}  // namespace
}  // namespace corvane
