// Screens must follow everything that changes while they are open or covered.
#include <random>

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/scene/Scene.h"
#include "features/equipment/events.h"
#include "foundation/Clock.h"
#include "gamedata/GameData.h"
#include "journeys/Hands.h"
#include "protocol/account.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "realm/answers/HeroGrowth.h"
#include "realm/game/NewItems.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Storage.h"
#include "realm/game/Vouchers.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/ShownParts.h"
#include "support/Weekday.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"

namespace corvane {
namespace {

/// A place of the game, see `Hands`.
struct Place {
  const char* opens;
  const char* steps = "";  ///< the way there
  const char* deed = "";   ///< an action whose answer gets lost
};
constexpr Place places[] = {
    {"worldmap|quest|daily"},  // these quests are soon completed
    {"worldmap|quest|story"},
    {"WorldMap"},
    {"WorldMap", "HudAirships"},
    {"WorldMap", "HudViewGuild"},
    {"WorldMap", "account"},
    {"WorldMap", "line"},
    {"Outpost"},
    {"Barracks", "@pistoleer_light", "lockedToggle"},
    {"Barracks", "@pistoleer_light abilitiesTab"},
    {"Barracks", "@pistoleer_light ascendTab", "awakenButton"},
    {"Barracks", "@knight_fire equipmentTab"},
    {"Barracks", "@knight_fire advancedStatsButton"},
    {"Barracks", "commanderSkillsButton", "upgradeBtn"},
    {"ReserveBarracks", "@pistoleer_light"},
    {"Fusion", "@kitewing_nature", "@xpmat_large button"},
    {"HeroCraftingRecipes"},
    {"CurrencyFusion2", "CurrencyFusionContentCell2-3", "FusionElement/actions/ActionButton ConfirmButton 3s"},
    {"Equipment", "changeHeroButton @knight_fire"},
    {"Equipment", "changeHeroButton @knight_fire helm", "upgradeButton"},
    {"Equipment", "changeHeroButton @knight_fire jewels", "InventoryJewelCell-0 ConfirmButton"},
    {"Equipment", "jewels InventoryJewelCell-0"},
    {"TeamEditDialog"},
    {"Summon", "", "summon1Button"},
    {"ArtifactSummon", "", "summon1Button"},
    {"store|marks", "", "$marks_small offerPurchaseButton"},
    {"store|gifts"},
    {"contextualstore|energy", "", "$energy_60 offerPurchaseButton"},
    {"Inbox", "", "redeemButton"},
    {"Friends"},
    {"Friends", "giftsTab"},
    {"GuildContributeScreen", "", "contributeGold/contributeButton"},
    {"GuildMembersScreen"},
    {"worldmap|region|story_1"},
    {"worldmap|region|story_1", "StoryNodeCell-0/againButton"},
    {"worldmap|region|story_1", "StoryNodeCell-0/againButton friendsTab"},
    {"worldmap|region|story_1",
     "StoryNodeCell-0/againButton !CharacterChooserScrollViewContentCell-0 equipmentTab helm"},
    {"worldmap|arena", "", "turnInButton offerPurchaseButton"},
    {"worldmap|arena", "fightButton"},
    {"worldmap|duelinghall"},
    {"worldmap|temples"},
    {"worldmap|dungeons"},
    {"worldmap|lostdungeon"},
    {"worldmap|heroevent"},
    {"worldmap|herovault"},
    {"worldmap|POTA"},
    {"worldmap|coop"},
    {"worldmap|gemmine"},
    {"worldmap|war"},
    {"worldmap|corvaneraid"},
    {"GuildRank"},
    {"Friends", "addTab"},
    {"GuildLeaderboards"},
};

/// Parts that may differ from one moment to the next, with the reason.
constexpr std::pair<std::string_view, const char*> changing[] = {
    {"/chat/line/messageText", "somebody says something"},
    {"/chatBox/scrollView/", "somebody says something"},
    {"/infoTextBox", "hints disappear after a while"},
    {"lastLoginTimeAgo", "'now' becomes a time"},
    {"lastSessionText", "'now' becomes a time"},
    {"/currencies/content/energy/", "it refills"},
    {"/bannerCountText", "others fight in the war"},
    {"/leaderboardCells/", "others fight in the war"},
    {"/GenericEventLeaderboardContentCell-", "others fight in the war"},
    {"/regionCell/", "shows random rewards, and a closed dungeon until the screen is opened again"},
    {"/DuelingHallContentCell-", "others choose other teams"},
    {"/guildPanel/rewardSlider/", "others gain points for the guild"},
};

realm::Player& Self(realm::Players& players) { return *players.Find(LocalPlayer().KesplayerGukey()); }

/// Changes the places for heroes: by a purchase, then by a new level of the account.
void GetPlaces(realm::Player& player) {
  std::int32_t& bought = player.storageLevels["HeroRegular"];
  bought = (bought + 1) % 5;
  player.Push(Capacities(player));
  QxAccount_PerksMessage news;
  for (auto& perk : player.perks)
    if (perk.perkType == QxAccount_PerkType::MaxHerosIncrease) ++perk.mods.front().data;
  news.perks = player.perks;
  player.Push(news);
}

/// Gives the player rewards and progress, as the server can at any time.
void GetNews(realm::Player& player) {
  GetPlaces(player);
  player.Earn("soft_currency", 100000);
  player.Earn("hard_currency", -10);
  Score(player, QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 1);
  SendVoucher(player, {}, "quest_reward");
}

/// Raises the level. Heroes with the highest one evolve or get another rank.
void Grow(QxItem_HeroItem& hero, const GameData& data) {
  const std::int32_t level = realm::LevelOf(data, hero);
  if (level < hero.stars * 10) {
    hero.xp = realm::HeroXp(data, hero.stars, level + 1);
  } else if (hero.stars < 6) {
    ++hero.stars;
    hero.xp = 0;
  } else {
    hero.rank = hero.rank % 3 + 1;
  }
}

/// Changes all items, as the player can on another screen or device.
void ChangeEverything(realm::Player& player) {
  for (QxItem_HeroItem& hero : player.heroes) {
    hero.isLocked = !hero.isLocked;
    if (player.Data().heroData[hero.heroKey].heroType != HeroType::material) Grow(hero, player.Data());
    player.Changed(hero);
  }
  for (QxItem_EquipmentItem& piece : player.equipment) {
    piece.level = piece.level % 10 + 1;
    player.Changed(piece);
  }
  for (QxItem_JewelItem& jewel : player.jewels) {
    jewel.level = jewel.level % 10 + 1;
    player.Changed(jewel);
  }
  GetNews(player);
}

class StaleScreensTest : public testing::TestWithParam<std::size_t> {
 public:
  // --- what can happen at a place ---
  void NewDay(const Place&) {
    const DateTime now = Clock::UtcNow();
    Clock::Skip(now.Date() + TimeSpan::FromHours(24) - now);
    game.driver.RunFor(3);
  }
  void News(const Place&) { Change(GetNews); }
  void LostConnection(const Place&) { LoseConnection(ChangeEverything); }
  /// Opens the place again. The connection breaks at its first request.
  void LostOpening(const Place& place) {
    EXPECT_TRUE(Play().GetsBackToTheMap()) << Play().Words();
    Play().Settle();
    realm.Disturb({.kind = realm::Fault::Kind::HangUp});
    Play().Do(place.opens, place.steps);
    game.Until([] { return Session::Current().LoggedIn(); });
    realm.Calm();
  }
  void OtherScreen(const Place&) {
    Cover([this] { Change(ChangeEverything); });
  }
  void UsedUp(const Place&) {
    Cover([this, shown = ItemsShown()] { Change([&](realm::Player& player) { UseUp(player, shown); }); });
  }
  void UsedUpElsewhere(const Place&) {
    LoseConnection([this, shown = ItemsShown()](realm::Player& player) { UseUp(player, shown); });
  }
  void LostAnswer(const Place& place) {
    if (!place.deed[0]) return;
    realm.Disturb({.kind = realm::Fault::Kind::Garble, .times = realm::Fault::Always});
    EXPECT_EQ(Play().Do(place.deed), "") << Play().Words();
    realm.Calm();
    Play().Settle();
    if (ScreenDirector::Director().IsDialogActive("BasicDialog")) game.Tap("ConfirmButton");
  }

 protected:
  Hands Play() { return {game, realm}; }
  void Change(const std::function<void(realm::Player& player)>& change) {
    realm.WithPlayers([&](realm::Players& players) { change(Self(players)); });
  }
  void LoseConnection(const std::function<void(realm::Player& player)>& change) {
    realm.HangUp();
    Change(change);
    game.Until([] { return !Session::Current().LoggedIn(); });
    game.Until([] { return Session::Current().LoggedIn(); });
  }
  /// Uses up the items, except worn ones. The player gets equal ones.
  void UseUp(realm::Player& player, const std::set<std::string>& items) {
    std::vector<QxGukey> ids;
    const auto use = [&](const auto& own, auto isFree) {
      for (auto item : std::vector(own)) {
        if (!isFree(item) || !items.contains(item.uniqueID.ToString())) continue;
        ids.push_back(item.uniqueID);
        gone.insert(item.uniqueID.ToString());
        if constexpr (requires { item.equippedSlots; }) item.equippedSlots.clear();
        player.Add(std::move(item));
      }
    };
    use(player.heroes, [](const QxItem_HeroItem&) { return true; });
    use(player.equipment, [](const QxItem_EquipmentItem& piece) { return piece.equippedHeroID.IsEmpty(); });
    use(player.jewels, [](const QxItem_JewelItem& jewel) { return jewel.equippedEquipmentID.IsEmpty(); });
    player.Remove(ids);
  }
  /// Changes things on a screen above the current one.
  void Cover(const std::function<void()>& change) {
    ScreenDirector::Director().PushScreenWithKey("CurrencyFusion2");
    game.driver.RunFor(1);
    change();
    Play().Settle();
    EventManager::Fire(RefreshEquipmentScreenEvent());  // as after every change of equipment
    engine::Touch::Press(engine::Key::Back);
  }

  void Open(const Place& place) {
    EXPECT_TRUE(Play().GetsBackToTheMap()) << Play().Words();
    ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap");
    game.driver.RunFor(1);
    const std::string missing = Play().Do(place.opens, place.steps);
    EXPECT_EQ(missing, "") << Play().Words() << '\n' << Play().CanBeTapped();
    Play().Settle();
    ExpectOwnItems();
  }
  /// Names the screen or dialog in front and its open panels.
  std::string View() {
    std::string names = game.Front().Name();
    for (const engine::SceneObject* part : game.Front().Children())
      if (part->ActiveSelf()) names += ' ' + part->Name();
    return names;
  }
  /// Compares the place after something has happened with the same place opened again.
  void Compare(const Place& place, void (StaleScreensTest::*happen)(const Place&)) {
    Open(place);
    const std::string view = View();
    (this->*happen)(place);
    Play().Settle();
    ExpectOwnItems();
    if (!std::exchange(gone, {}).empty()) return;  // equal items can be elsewhere in a list
    if (View() != view) return;                    // closed, or the player reads what has happened
    const auto shown = ShownParts::On(game.Front());
    Open(place);
    if (seed && View() != view) return;  // the taps lead elsewhere now
    const auto fresh = ShownParts::On(game.Front());
    EXPECT_EQ(Difference("stale", shown, fresh) + Difference("missing", fresh, shown), "");
  }
  /// Returns the steps to the place and two random ones.
  std::string GoOn(const Place& place, std::mt19937& random) {
    std::string steps = place.steps;
    Open(place);
    for (int i = 0; i < 2; ++i) {
      std::vector<std::string> parts;
      game.Front().ForEachInChildren<engine::Control>([&](engine::Control& control) {
        const engine::SceneObject& part = control.Object();
        if (part.ActiveInTree() && control.HearsPointers() && control.CanBeUsed())
          parts.push_back(part.Parent()->Name() + '/' + part.Name());
      });
      if (parts.empty()) break;
      const std::string step = (random() % 4 == 0 ? "?!" : "?") + parts[random() % parts.size()];
      Play().Do(step);
      steps += ' ' + step;
    }
    return steps;
  }
  /// Returns false if the steps themselves change what the place shows.
  bool IsSteady(const Place& place) {
    Open(place);
    const auto shown = ShownParts::On(game.Front());
    Open(place);
    return shown == ShownParts::On(game.Front());
  }
  std::string Difference(const char* fault, const std::set<std::string>& these,
                         const std::set<std::string>& others) const {
    std::string text;
    for (const std::string& line : these)
      if (!others.contains(line) && !(seed && line.find("/rankImage shows") != std::string::npos) &&
          std::ranges::none_of(changing, [&](const auto& its) { return line.find(its.first) != std::string::npos; }))
        text += fault + (' ' + line) + '\n';
    return text;
  }

  /// Calls `visit` with each hero, piece and jewel on the display, and the player's own one with the same id.
  void ForEachItemShown(const auto& visit) {
    const ClientAccountData& account = LocalPlayer();
    const auto look = [&](const engine::Component& part, const auto& shown, auto find) {
      if (part.Object().ActiveInTree() && shown) visit(part, shown, find(shown->uniqueID));
    };
    const auto hero = [&](const QxGukey& id) { return account.FindAnyHero(id); };
    for (const engine::SceneObject* root : game.driver.GetScene().Roots()) {
      root->ForEachInChildren<CharacterPortraitContainer>([&](auto& its) { look(its, its.GetCharacter(), hero); });
      root->ForEachInChildren<EquipmentVis>([&](auto& its) {
        look(its, its.GetEquipment(), [&](const QxGukey& id) { return account.getEquipmentByID(id); });
        look(its, its.GetCharacter(), hero);
      });
      root->ForEachInChildren<JewelVis>([&](auto& its) {
        look(its, its.GetJewel(), [&](const QxGukey& id) { return account.getJewelByID(id, false); });
      });
    }
  }
  std::set<std::string> ItemsShown() {
    std::set<std::string> ids;
    ForEachItemShown(
        [&](const engine::Component&, const auto& item, auto&&) { ids.insert(item->uniqueID.ToString()); });
    return ids;
  }
  /// Shown items of the player must be the account's own objects, because copies and removed ones do not change.
  void ExpectOwnItems() {
    std::set<std::string> wrong;
    ForEachItemShown([&](const engine::Component& part, const auto& shown, const auto& own) {
      if (own && own != shown) wrong.insert(part.Object().Path() + " shows a copy");
      if (gone.contains(shown->uniqueID.ToString())) wrong.insert(part.Object().Path() + " shows what is gone");
    });
    EXPECT_EQ(wrong, std::set<std::string>());
  }
  const char* const seed = std::getenv("STALE_SEED");
  const bool isSaturday = (SkipTo(DayOfWeek::Saturday), true);  // each run must see the same events
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  std::set<std::string> gone;
};

struct Happening {
  const char* name;
  void (StaleScreensTest::*happen)(const Place& place);
};
constexpr Happening happenings[] = {
    {"NewDay", &StaleScreensTest::NewDay},
    {"News", &StaleScreensTest::News},
    {"LostConnection", &StaleScreensTest::LostConnection},
    {"OtherScreen", &StaleScreensTest::OtherScreen},
    {"UsedUp", &StaleScreensTest::UsedUp},
    {"UsedUpElsewhere", &StaleScreensTest::UsedUpElsewhere},
    {"LostAnswer", &StaleScreensTest::LostAnswer},
    {"LostOpening", &StaleScreensTest::LostOpening},
};
INSTANTIATE_TEST_SUITE_P(After, StaleScreensTest, testing::Range<std::size_t>(0, std::size(happenings)),
                         [](const auto& its) { return happenings[its.param].name; });

/// Each place is tested with every third happening, and with all if STALE_PLACES is set to a part of its steps. To look
/// further, set STALE_SEED to a number: the player goes on from each place by two random taps.
TEST_P(StaleScreensTest, ShowWhatIsTrue) {
  std::mt19937 random(seed ? std::atoi(seed) : 0);
  ASSERT_TRUE(Play().GetsBackToTheMap());
  LoseConnection(TakeGifts);
  NewDay({});  // with new quests
  const auto& [name, happen] = happenings[GetParam()];
  const char* chosen = std::getenv("STALE_PLACES");
  for (std::size_t i = 0; i < std::size(places); ++i) {
    Place place = places[i];
    const std::string way = place.opens + (' ' + std::string(place.steps));
    if (chosen ? way.find(chosen) == std::string::npos : !seed && (i + GetParam()) % 3 != 0) continue;
    const std::string steps = seed ? GoOn(place, random) : place.steps;
    place.steps = steps.c_str();
    SCOPED_TRACE(place.opens + (' ' + steps) + ", then " + name);
    if (seed && !IsSteady(place)) continue;
    if (happen != &StaleScreensTest::LostAnswer || place.deed[0]) Compare(place, happen);
  }
}

}  // namespace
}  // namespace corvane
