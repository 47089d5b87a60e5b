// Creates a large account from its login records and changes one of its heroes like the server.
#include <benchmark/benchmark.h>

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"

namespace {

using namespace corvane;

// With these counts the first 70 heroes wear four pieces and the others three, because 1000 = 3 *
// 310 + 70. The 2000 jewels fill the two jewel slots of all 1000 pieces exactly.
constexpr std::uint64_t Heroes = 310, Pieces = 1000, Jewels = 2000;

/// Each hero wears equipment from slot 1 on, and each piece contains two jewels, as far as there are enough.
LoginAccountData Login() {
  LoginAccountData login;
  std::vector<std::string> kinds;
  for (const auto& [key, hero] : GameData::Current().heroData) kinds.push_back(key);
  for (std::uint64_t i = 0; i < Heroes; ++i) {
    QxItem_HeroItem& hero = login.heroes.emplace_back();
    hero.type = QxItem_InventoryType::Hero;
    hero.uniqueID = {1, i + 1};
    // The kinds repeat when there are more heroes than kinds. The game data must contain at least
    // one hero, or the remainder would divide by zero.
    hero.heroKey = kinds[i % kinds.size()];
    hero.stars = 5;
    hero.xp = 1000;
    hero.isActive = i % 3 != 0;
  }
  for (std::uint64_t i = 0; i < Pieces; ++i) {
    QxItem_EquipmentItem& piece = login.equipment.emplace_back();
    piece.type = QxItem_InventoryType::Equipment;
    piece.uniqueID = {2, i + 1};
    piece.equipmentKey = "power_helm";
    piece.stars = 5;
    piece.level = 10;
    piece.setType = QxEquipment_SetType::power;
    // Pieces are dealt out in rounds of 310. Piece 0 goes to slot 1 of hero 0, piece 310 to slot 2
    // of the same hero, and piece 930 to slot 4.
    piece.slotType = static_cast<QxEquipment_SlotType>(1 + i / Heroes);
    piece.statType = QxEquipment_StatType::powerPercent;
    QxItem_HeroItem& hero = login.heroes[i % Heroes];
    // The link is stored on both sides: the piece names its hero here, and the slot of the hero
    // names the piece below. Change both together.
    piece.equippedHeroID = hero.uniqueID;
    QxEquipment_EquipmentSlot& slot = hero.equippedSlots.emplace_back();
    slot.itemID = piece.uniqueID;
    slot.slotType = piece.slotType;
    for (std::uint64_t j = 0; j < 2; ++j) piece.jewelSlots.emplace_back().jewelID = {3, 2 * i + j + 1};
  }
  for (std::uint64_t i = 0; i < Jewels; ++i) {
    QxItem_JewelItem& jewel = login.jewels.emplace_back();
    jewel.type = QxItem_InventoryType::Jewel;
    jewel.uniqueID = {3, i + 1};
    // This reverses the numbering in the loop over the pieces. Jewel 6 has i = 5 and points to
    // piece 3, and that piece, with i = 2 there, lists the jewels 5 and 6.
    jewel.equippedEquipmentID = {2, i / 2 + 1};
    jewel.stars = 5;
    jewel.level = 10;
    jewel.jewelType = QxEquipment_JewelType::Crit;
    jewel.primaryStat = QxEquipment_StatType::critPercent;
  }
  return login;
}

/// Heroes need a logged-in player to find their equipment.
class Player final : public Session {
 public:
  // The first call loads the game data and makes this player the current session. Call it before
  // `Login()`, which reads the hero kinds from the current game data.
  static Player& Current() {
    static const std::shared_ptr<Player> player = [] {
      Logger::SetLocalSink(nullptr);
      GameData::SetCurrent(
          std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
      auto made = std::make_shared<Player>();
      SetCurrent(made);
      return made;
    }();
    return *player;
  }
  // Starts `Init()` as a routine and steps the driver until it ends. The old account is destroyed
  // only after the new one has been constructed.
  void Build(LoginAccountData login) {
    account = std::make_unique<ClientAccountData>(QxGukey(0, 1));
    const engine::RoutineHandle building = engine::Run(account->Init(std::move(login)));
    while (building.Running()) driver.Step();
  }

  bool LoggedIn() const override { return true; }
  const GameLaunchData& LaunchData() const override { throw NullError("none"); }
  ClientAccountData& LocalPlayer() const override { return *account; }
  bool HasLocalPlayer() const override { return account != nullptr; }
  void GiveUpReconnecting() override {}
  void ForceLogout(std::string_view) override {}

  engine::Driver driver{{.offScreen = true}};
  std::unique_ptr<ClientAccountData> account;
};

void BuildAccount(benchmark::State& state) {
  Player& player = Player::Current();
  const LoginAccountData login = Login();
  // `Build()` takes its argument by value, so the measured time includes a copy of the login
  // records.
  for (auto _ : state) player.Build(login);
  // Hero 1 is among the first 70 and so must have four pieces: those with the indices 1, 311, 621
  // and 931.
  const auto hero = player.account->getHeroByID(login.heroes[1].uniqueID);
  if (!hero || hero->Abilities.empty() || hero->GetEquipment().size() != 4 ||
      player.account->getAllJewels().size() != Jewels)
    state.SkipWithError("The account is not whole");
}
BENCHMARK(BuildAccount)->Unit(benchmark::kMillisecond);

void UpdateOneHero(benchmark::State& state) {
  Player& player = Player::Current();
  const LoginAccountData login = Login();
  player.Build(login);
  player.account->LocalPlayerDidLogin();
  QxHero_UpdateMessage message;
  // The hero goes out exactly as the login delivered it, and the same message is received in each
  // iteration.
  message.hero = login.heroes[100];
  for (auto _ : state) CommsManager::Instance().ReceiveForwardedServerMessage(message);
}
BENCHMARK(UpdateOneHero)->Unit(benchmark::kMicrosecond);

}  // namespace
