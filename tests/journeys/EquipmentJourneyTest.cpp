#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "features/equipment/AutoEquip.h"
#include "features/equipment/EquippedItemsPanel.h"
#include "features/equipment/ItemActions.h"
#include "features/equipment/ItemInfoView.h"
#include "features/festivals/EventActions.h"
#include "features/inventory/EquipmentInventoryPanel.h"
#include "features/inventory/InventoryLists.h"
#include "features/store/StoreOfferCell.h"
#include "gamedata/GameData.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/game/NewItems.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "ui/controls/Dropdown.h"
#include "ui/heroes/HeroDialogs.h"

namespace corvane {
namespace {

class EquipmentJourney : public testing::Test {
 protected:
  void Begin(const std::string& gold, const std::string& equipment) {
    realm.emplace(
        realm::Realm::Options{.content = Game::Content(),
                              .newPlayer = R"({"accountXp": 42000, "currencies": {"soft_currency": )" + gold + R"(},
                         "heroes": [{"key": "knight_fire", "stars": 3, "level": 10}], "equipment": [)" +
                                           equipment + R"(], "jewels": [{"type": "Power"}, {"type": "HP"}]})"});
    Login();
  }
  void Login() {
    game.reset();
    game.emplace(realm->LaunchRoot(), data.Path());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    ScreenDirector::Director().PushScreenWithKey("Equipment");
    game->driver.RunFor(1);
  }
  void Tap(const char* part) {
    ASSERT_TRUE(game->Tap(part)) << part << '\n' << log.Text();
    game->driver.RunFor(1);
  }
  /// Taps the first piece in the visible list.
  void TapFirstPiece() {
    auto* list = game->Front().Find("inventoryEquipmentScrollView")->GetInChildren<ScrollViewContentController>();
    ASSERT_FALSE(list->GetCells().empty());
    ASSERT_TRUE(engine::Touch::ClickOn(list->GetCells().front()->Object()));
    game->driver.RunFor(1);
  }
  static Character& Hero() { return *LocalPlayer().getAllHeroes().front(); }
  static std::int64_t Gold() { return LocalPlayer().currency.getCurrency("soft_currency"); }

  const LogLines log;
  const engine::TemporaryFolder data;
  std::optional<realm::Realm> realm;
  std::optional<Game> game;
};

TEST_F(EquipmentJourney, ARingIsPutOnUpgradedAndStillWornAfterTheNextLogin) {
  Begin("50000", R"({"key": "power_ring", "stars": 3}, {"key": "power_helm", "stars": 3})");
  const float before = Hero().GetPowerScore();
  Tap("ring");
  TapFirstPiece();
  Tap("equipButton");
  const auto worn = Hero().getEquipmentInSlot(QxEquipment_SlotType::ring);
  ASSERT_TRUE(worn) << log.Text();
  EXPECT_GT(Hero().GetPowerScore(), before);

  Tap("ring");
  const std::int64_t gold = Gold();
  const std::int32_t price = worn->GetUpgradePrice();
  const float stat = worn->primaryStat.data;
  Tap("upgradeButton");
  EXPECT_EQ(worn->level, 2);
  EXPECT_GT(worn->primaryStat.data, stat);
  EXPECT_EQ(Gold(), gold - price);
  const auto* list = game->Front().Find("inventoryEquipmentScrollView")->Get<InventoryEquipmentScrollView>();
  EXPECT_TRUE(list->Items().empty()) << "there is no other ring";
  Tap("closeScreenButton");
  EXPECT_EQ(list->Items().size(), 1U) << "the helm";

  Login();
  ASSERT_TRUE(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring));
  EXPECT_EQ(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)->level, 2);

  // Take it off again and sell it.
  const std::int64_t held = Gold();
  const std::int32_t cost = Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)->UnequipPrice();
  Tap("ring");
  Tap("unequipButton");
  Tap("confirmButton");
  EXPECT_FALSE(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)) << log.Text();
  EXPECT_EQ(Gold(), held - cost);
  Tap("ring");
  TapFirstPiece();
  Tap("sellButton");
  Tap("ConfirmButton");
  EXPECT_EQ(LocalPlayer().getAllEquipment().size(), 1U) << log.Text();
  EXPECT_GT(Gold(), held - cost);
}

template <class Item, class Record>
void ExpectGainsUpToTheHighestLevel(Record record) {
  while (!Item(record).IsMaxLevel()) {
    const Item before(record);
    ++record.level;
    const Item after(record);
    EXPECT_GT(after.primaryStat.data, before.primaryStat.data)
        << after.name() << ", stars " << after.stars << ", level " << after.level;
    EXPECT_NE(after.primaryStat.getStatText(), before.primaryStat.getStatText());
  }
}

TEST_F(EquipmentJourney, EachUpgradeRaisesTheNumberThatPlayersSee) {
  Begin("0", "");
  const GameData& data = GameData::Current();
  for (int stars = 1; stars <= 8; ++stars) {
    for (const char* key : {"hp_helm", "hp_chest", "hp_boots", "hp_weapon", "hp_ring", "hp_gloves"})
      ExpectGainsUpToTheHighestLevel<Equipment>(realm::NewEquipment(data, key, stars));
    if (stars <= 6) ExpectGainsUpToTheHighestLevel<Equipment>(realm::NewEquipment(data, "crown_fire", stars));
    using enum QxEquipment_JewelType;
    for (const auto type : {Power, HP, Armor, Crit, Amp, Speed, AimDodge})
      ExpectGainsUpToTheHighestLevel<Jewel>(realm::NewJewel(type, stars));
  }
}

TEST_F(EquipmentJourney, PlayersStayWhenTheyUpgradeAPieceThatIsGone) {
  Begin("50000", R"({"key": "power_ring", "stars": 3})");
  TapFirstPiece();
  realm->WithPlayers([](realm::Players& players) {
    players.Find(LocalPlayer().KesplayerGukey())->equipment.clear();  // as another device can do
  });
  Tap("upgradeButton");
  EXPECT_EQ(game->Reads("DialogMessage"), "You no longer have this.");
  Tap("ConfirmButton");
  EXPECT_TRUE(Session::Current().LoggedIn()) << log.Text();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Equipment"));
}

TEST_F(EquipmentJourney, UpgradingBecomesPossibleWhenGoldArrives) {
  Begin("0", R"({"key": "power_ring", "stars": 3})");
  TapFirstPiece();
  EXPECT_FALSE(game->Front().Find("upgradeButton")->ActiveInTree());
  LocalPlayer().currency.alterCurrency("soft_currency", 90000);
  EventManager::Fire(AccountCurrencyData::Updated());
  EXPECT_TRUE(game->Front().Find("upgradeButton")->ActiveInTree());
}

TEST_F(EquipmentJourney, BuyingMarksLeadsBackToTheUpgrades) {
  Begin(R"(0, "hard_currency": 500)", R"({"key": "power_ring", "stars": 3}, {"key": "crown_fire"})");
  Tap("_autoEquip");
  Tap("confirmButton");
  Tap("ConfirmButton");
  Tap("_autoUpgrade");
  ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("StoreContextual")) << log.Text();
  game->Front().ForEachInChildren<StoreOfferCell>([&](StoreOfferCell& cell) {
    if (cell.Offer().offerID == "marks_small") engine::Touch::ClickOn(cell.Object());
  });
  game->driver.RunFor(1);
  Tap("offerPurchaseButton");
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("AutoUpgradeEquipmentAndJewelsConfirmDialog")) << log.Text();
  EXPECT_EQ(ScreenDirector::Director().DialogsOnStack().size(), 1U) << "the store has closed";

  realm->Disturb(realm::Fault::Parse("hangup=done:QxEquipment_UpgradeMultiEquipmentAndJewelsRequest"));
  Tap("confirmButton");
  const auto isClosed = [] {
    return !ScreenDirector::Director().IsDialogActive("AutoUpgradeEquipmentAndJewelsConfirmDialog");
  };
  EXPECT_TRUE(game->Until(isClosed)) << "the dialog still offers finished upgrades";
}

TEST_F(EquipmentJourney, RetryingDoesNotPayForRemovingAPieceTwice) {
  Begin("50000", R"({"key": "power_ring", "wornBy": 0}, {"key": "power_ring", "stars": 3, "rarity": "Rare"})");
  ShowAutoEquip(LocalPlayer().getAllHeroes().front());
  game->driver.RunFor(1);
  Tap("swapButton");
  Tap("chooseButton");  // leaves out the first jewel
  const std::int64_t gold = Gold() - Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)->UnequipPrice();
  realm->Disturb(realm::Fault::Parse("refuse:QxHero_EquipEquipmentMultiRequest"));
  Tap("confirmButton");
  Tap("ConfirmButton");  // closes the error message
  EXPECT_EQ(Gold(), gold) << log.Text();
  EXPECT_EQ(Hero().GetEquipmentCount(), 0);
  EXPECT_FALSE(game->Front().Find("chooseButton")->Get<engine::Toggle>()->IsOn());
  Tap("close");
  EXPECT_FALSE(game->Front().Find("equippedItemsPanel")->Find("ring")->Get<EquippedItemSlot>()->GetEquipment());
  ShowAutoEquip(LocalPlayer().getAllHeroes().front());
  game->driver.RunFor(1);
  Tap("chooseButton");
  Tap("confirmButton");
  const auto ring = Hero().getEquipmentInSlot(QxEquipment_SlotType::ring);
  ASSERT_TRUE(ring) << log.Text();
  EXPECT_EQ(ring->stars, 3);
  EXPECT_FALSE(ring->jewelSlots.at(0).jewel);
  EXPECT_TRUE(ring->jewelSlots.at(1).jewel);
  EXPECT_EQ(Gold(), gold);
}

TEST_F(EquipmentJourney, AWornPieceIsReplacedWhileTheInventoryIsFull) {
  std::string pieces = R"({"key": "power_ring", "wornBy": 0})";
  for (int i = 0; i < 120; ++i) pieces += R"(, {"key": "power_ring", "stars": 3})";
  Begin("50000", pieces);
  ASSERT_FALSE(LocalPlayer().GetInventoryData().HasSufficientInventoryCapacity(QxItem_InventoryType::Equipment, 1));
  Tap("ring");
  TapFirstPiece();
  Tap("equipButton");
  Tap("replacementButton");
  ASSERT_TRUE(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)) << log.Text();
  EXPECT_EQ(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)->stars, 3) << log.Text();
  EXPECT_EQ(LocalPlayer().getAllEquipment().size(), 121U);
}

TEST_F(EquipmentJourney, TheScreenStillWorksAfterAReconnect) {
  Begin("50000", R"({"key": "power_ring", "stars": 3})");
  realm->HangUp();
  ASSERT_TRUE(game->Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  ASSERT_TRUE(game->Until([] { return Session::Current().LoggedIn(); })) << log.Text();
  game->driver.RunFor(2);
  Tap("ring");
  TapFirstPiece();
  Tap("equipButton");
  ASSERT_TRUE(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)) << log.Text();
  Tap("ring");
  EXPECT_TRUE(game->Front().Find("itemInfoView")->ActiveInTree()) << "the slot shows the worn piece";
  Tap("upgradeButton");
  EXPECT_EQ(Hero().getEquipmentInSlot(QxEquipment_SlotType::ring)->level, 2);
  EXPECT_EQ(game->Front().Find("itemCell")->Find("levelText")->Get<engine::Text>()->GetText(), "2");
}

// The "Equip now" button after a defeat uses this link.
TEST_F(EquipmentJourney, ALinkSelectsItsHero) {
  Begin("0", R"({"key": "power_ring"})");
  ScreenDirector::Director().PopScreen();
  game->driver.RunFor(1);
  PerformAction("worldmap|equipment|" + Hero().uniqueID.ToString());
  EXPECT_TRUE(game->Until([] { return ScreenDirector::Director().IsScreenActive("Equipment"); })) << log.Text();
  game->driver.RunFor(0.5);
  EXPECT_EQ(game->Reads("characterNameText"), Hero().LocalizedName());
}

TEST_F(EquipmentJourney, TheListOfHeroesFollowsChanges) {
  Begin("0", R"({"key": "power_ring"})");
  Tap("changeHeroButton");
  realm->WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    player.Add(realm::NewHero(player.Data(), "reedbow_nature"));
    player.Remove({player.heroes.front().uniqueID});
  });
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("characterNameText"), Hero().LocalizedName());
  Tap("changeHeroButton");
  EXPECT_TRUE(game->Tap("CharacterChooserScrollViewContentCell-0")) << log.Text();
}

TEST_F(EquipmentJourney, PiecesAreFilteredBySetAndRarity) {
  Begin("0", R"({"key": "power_ring"}, {"key": "armor_helm"}, {"key": "armor_chest", "rarity": "Epic"})");
  const auto* list = game->Front().Find("inventoryEquipmentScrollView")->Get<InventoryEquipmentScrollView>();
  EXPECT_EQ(list->Items().size(), 3U);
  Tap("armor");
  EXPECT_EQ(list->Items().size(), 2U);
  game->Front().Find("rarityEpic")->Get<engine::Button>()->Click();  // the button is scrolled out of sight
  game->driver.RunFor(0.1);
  ASSERT_EQ(list->Items().size(), 1U);
  EXPECT_EQ(list->Items().front()->slot, QxEquipment_SlotType::chest);
  Tap("all");
  EXPECT_EQ(list->Items().size(), 1U);
}

TEST_F(EquipmentJourney, TheSummaryOfAHeroLeadsToItsEquipment) {
  Begin("50000", R"({"key": "power_ring", "wornBy": 0}, {"key": "power_ring", "stars": 3})");
  ScreenDirector::Director().PopScreen();
  PresentCharacterSummaryDialogForCharacter(LocalPlayer().getAllHeroes().front());
  game->driver.RunFor(1);
  Tap("equipmentTab");
  Tap("ring");
  TapFirstPiece();
  Tap("equipButton");
  Tap("replacementButton");
  Tap("ring");
  Tap("upgradeButton");
  EXPECT_EQ(game->Front().Find("itemCell")->Find("levelText")->Get<engine::Text>()->GetText(), "2") << log.Text();
}

TEST_F(EquipmentJourney, ArtifactsAreFilteredByHero) {
  Begin("0", R"({"key": "artifact_inkwitch"}, {"key": "artifact_knight"}, {"key": "artifact_stoker"})");
  const auto* list = game->Front().Find("inventoryArtifactScrollView")->Get<InventoryEquipmentScrollView>();
  Tap("artifacts");
  ASSERT_EQ(list->Items().size(), 3U);
  EXPECT_EQ(list->Items().front()->equipmentKey, "artifact_knight") << "the hero's own artifact always comes first";
  Tap("ofHero");
  ASSERT_EQ(list->Items().size(), 1U);
  EXPECT_EQ(list->Items().front()->equipmentKey, "artifact_knight");
}

TEST_F(EquipmentJourney, AJewelIsUpgradedInTheInventory) {
  Begin("50000", "");
  ScreenDirector::Director().PushScreenWithKey("Equipment");  // the covered one must not open dialogs, too
  game->driver.RunFor(1);
  Tap("jewels");
  auto* list = game->Front().Find("inventoryJewelScrollView")->GetInChildren<ScrollViewContentController>();
  ASSERT_TRUE(engine::Touch::ClickOn(list->GetCells().front()->Object()));
  game->driver.RunFor(1);
  EXPECT_EQ(ScreenDirector::Director().DialogsOnStack().size(), 1u);
  for (const int level : {2, 3}) {
    Tap("ConfirmButton");
    EXPECT_EQ(std::ranges::max(LocalPlayer().getAllJewels(), {}, &Jewel::level)->level, level) << log.Text();
  }
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("JewelUpgradeDialog"))
      << "the dialog stays open for more upgrades";
  realm->Disturb(realm::Fault::Parse("refuse:QxEquipment_UpgradeJewelRequest"));
  Tap("ConfirmButton");
  Tap("ConfirmButton");  // closes the error message
  EXPECT_TRUE(Session::Current().LoggedIn());
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("JewelUpgradeDialog")) << log.Text();

  realm->Disturb(realm::Fault::Parse("hangup=done:QxEquipment_UpgradeJewelRequest"));
  const std::string price = game->Reads("ConfirmButton/caption");
  Tap("ConfirmButton");
  EXPECT_TRUE(game->Until([&] { return game->Reads("ConfirmButton/caption") != price; }))
      << "the jewel has reached level 4\n"
      << log.Text();
}

TEST_F(EquipmentJourney, TheViewOfASoldJewelCloses) {
  Begin("0", "");
  auto* view = game->Front().Find("inventoryCrownJewelItemInfoView")->Get<JewelInfoView>();
  view->Object().SetActive(true);
  view->SetJewel(LocalPlayer().getAllJewels().front(), {});
  SellItems({LocalPlayer().getAllJewels().front()->uniqueID}, {});
  game->driver.RunFor(1);
  EXPECT_FALSE(view->Object().ActiveInTree()) << log.Text();
}

TEST_F(EquipmentJourney, PiecesOfOneKindAreSortedSoldAndChosen) {
  Begin("0", R"({"key": "power_helm"}, {"key": "armor_helm", "stars": 3, "rarity": "Legendary"},
                {"key": "power_ring"})");
  ScreenDirector::Director().PushDialogWithKey("EquipmentInventory", [](EquipmentInventoryDialog& dialog) {
    dialog.panel->setSlot(QxEquipment_SlotType::helm);
  });
  game->driver.RunFor(1);
  const auto& pieces = game->Front().Find("panel")->Get<EquipmentInventoryPanel>()->Items();
  const auto tapFirst = [&] {
    auto* list = game->Front().Find("content")->Get<ScrollViewContentController>();
    ASSERT_TRUE(engine::Touch::ClickOn(list->GetCells().front()->Object()));
    game->driver.RunFor(1);
  };
  ASSERT_EQ(pieces.size(), 2U);
  EXPECT_EQ(pieces.front()->stars, 3);
  Tap("sellButton");
  tapFirst();
  Tap("sellFooterButton");
  EXPECT_NE(game->Reads("DialogMessage").find("legendary"), std::string::npos);
  Tap("CancelButton");
  game->Front().Find("filterSetDropdown")->Get<Dropdown>()->onChosen(static_cast<int>(QxEquipment_SetType::power));
  EXPECT_FALSE(game->Front().Find("sellFooterButton")->Get<engine::Button>()->Interactable())
      << "the filter hides the marked piece";
  game->Front().Find("filterSetDropdown")->Get<Dropdown>()->onChosen(0);
  Tap("cancelSellButton");
  const engine::SceneObject& arrow = *game->Front().Find("sortDirectionImage");
  EXPECT_EQ(arrow.GetPlace().scale.y, 1);
  Tap("sortDirectionButton");
  EXPECT_EQ(arrow.GetPlace().scale.y, -1);
  EXPECT_EQ(pieces.front()->stars, 1);
  realm->Disturb(realm::Fault::Parse("refuse:QxItem_SellItemsRequest"));
  Tap("sellButton");
  tapFirst();
  Tap("sellFooterButton");
  Tap("ConfirmButton");  // closes the error message
  Tap("sellButton");
  tapFirst();
  Tap("sellFooterButton");
  ASSERT_EQ(pieces.size(), 1U) << log.Text();
  tapFirst();
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  EXPECT_TRUE(game->Front().Find("itemInfoView")->ActiveInTree());
}

TEST_F(EquipmentJourney, AnItemThatDisappearsDuringTheQuestionIsNotSold) {
  Begin("0", R"({"key": "power_helm", "stars": 6}, {"key": "power_helm", "stars": 6})");
  const auto answer = [&](const char* dialog) {
    ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << log.Text();
    realm->WithPlayers([](realm::Players& players) {
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      player.Remove({player.equipment.front().uniqueID});
    });
    game->driver.RunFor(1);
    Tap("ConfirmButton");
    EXPECT_TRUE(ScreenDirector::Director().IsDialogActive(dialog)) << log.Text();
  };
  Tap("sellItemsModeButton");
  Tap("EquipmentScrollViewCell-0");
  Tap("sellItemsNowButton");
  answer("EquipmentSellDialog");
  Tap("close");
  ScreenDirector::Director().PushDialogWithKey("EquipmentInventory", [](EquipmentInventoryDialog& dialog) {
    dialog.panel->setSlot(QxEquipment_SlotType::helm);
  });
  game->driver.RunFor(1);
  Tap("sellButton");
  Tap("content/EquipmentScrollViewCell-0");
  Tap("sellFooterButton");
  answer("EquipmentInventory");
}

TEST_F(EquipmentJourney, QuestionsMentionJewelsThatLeaveWithTheirPiece) {
  Begin("90000", R"({"key": "power_ring", "stars": 3, "rarity": "Rare"}, {"key": "power_ring"})");
  const auto mentions = [&](const char* part) { return game->Reads(part).find("ewels") != std::string::npos; };
  Tap("_autoEquip");
  Tap("confirmButton");
  Tap("ConfirmButton");  // closes the summary
  Tap("ring");
  TapFirstPiece();
  Tap("equipButton");
  EXPECT_TRUE(mentions("hint")) << log.Text();
  Tap("close");
  Tap("closeScreenButton");
  Tap("_unequipAll");
  Tap("confirmButton");
  TapFirstPiece();
  Tap("sellButton");
  EXPECT_TRUE(mentions("DialogMessage")) << log.Text();
  Tap("CancelButton");
  Tap("closeScreenButton");
  Tap("sellItemsModeButton");
  Tap("EquipmentScrollViewCell-0");
  Tap("sellItemsNowButton");
  EXPECT_TRUE(mentions("DialogMessage")) << log.Text();
}

TEST_F(EquipmentJourney, TheQuestionDoesNotOfferToDestroyACrown) {
  Begin("0", R"({"key": "crown_fire", "wornBy": 0}, {"key": "crown_fire"})");
  EquipPiece(LocalPlayer().getAllHeroes().front(), LocalPlayer().getAllEquipment().back());
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("hint"), "Keep the old one for Marks?") << log.Text();
}

TEST_F(EquipmentJourney, EverythingIsEquippedUpgradedRemovedAndSoldAtOnce) {
  Begin("90000", R"({"key": "power_ring", "stars": 3, "rarity": "Rare"}, {"key": "power_helm", "stars": 3})");
  Tap("_autoEquip");
  EXPECT_TRUE(ScreenDirector::Director().IsDialogActive("AutoEquip")) << log.Text();
  Tap("confirmButton");
  Tap("ConfirmButton");  // closes the summary
  EXPECT_EQ(Hero().GetEquipmentCount(), 2) << log.Text();
  const auto ring = Hero().getEquipmentInSlot(QxEquipment_SlotType::ring);
  ASSERT_TRUE(ring);
  EXPECT_TRUE(ring->jewelSlots.at(0).jewel && ring->jewelSlots.at(1).jewel) << "suitable jewels were set automatically";

  Tap("ring");
  engine::SceneObject* socket = game->Front().Find("socket0");
  ASSERT_TRUE(engine::Touch::ClickOn(*socket->Find("unequipButton")));
  game->driver.RunFor(1);
  Tap("confirmButton");
  EXPECT_FALSE(ring->jewelSlots.at(0).jewel) << log.Text();
  ASSERT_TRUE(engine::Touch::ClickOn(*socket->Find("equipButton")));
  game->driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*game->Front().Find("equipJewelsScrollView")->Find("equipButton")));
  game->driver.RunFor(1);
  EXPECT_TRUE(ring->jewelSlots.at(0).jewel) << log.Text();

  Tap("closeScreenButton");
  Tap("_autoUpgrade");
  const auto gain = [](engine::SceneObject& of) { return of.Find("gainText")->Get<engine::Text>()->GetText(); };
  engine::SceneObject& upgrades = *game->Front().Find("piece1");
  EXPECT_EQ(gain(upgrades), "Critical chance +4% > +5%");
  EXPECT_EQ(gain(*upgrades.Find("jewel0")), "Power +3 > +4");
  Tap("confirmButton");
  Tap("ConfirmButton");
  EXPECT_EQ(ring->level, 2) << log.Text();
  EXPECT_EQ(ring->jewelSlots.at(0).jewel->level, 2);

  Tap("_unequipAll");
  Tap("confirmButton");
  EXPECT_EQ(Hero().GetEquipmentCount(), 0) << log.Text();
  Tap("sellItemsModeButton");
  const std::int64_t gold = Gold();
  for (auto* cell :
       game->Front().Find("inventoryEquipmentScrollView")->GetInChildren<ScrollViewContentController>()->GetCells())
    EXPECT_TRUE(engine::Touch::ClickOn(cell->Object()));
  Tap("sellItemsNowButton");
  Tap("ConfirmButton");  // jewels are sold, too
  EXPECT_TRUE(LocalPlayer().getAllEquipment().empty()) << log.Text();
  EXPECT_TRUE(LocalPlayer().getAllJewels().empty()) << "jewels are sold with their piece";
  EXPECT_GT(Gold(), gold);
}

}  // namespace
}  // namespace corvane
