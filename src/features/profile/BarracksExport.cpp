#include "features/profile/BarracksExport.h"

#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/device/Mail.h"
#include "foundation/Json.h"

namespace corvane {
namespace {

JsonObject Export(const Equipment& piece) {
  return {{"stat", convertToString(piece.primaryStat.targetStat, statTypeMembers)},
          {"set", convertToString(piece.setType)},
          {"stars", piece.stars},
          {"rarity", convertToString(piece.rarity)},
          {"level", piece.level},
          {"slot", convertToString(piece.slot)}};
}

JsonObject Export(const Jewel& jewel) {
  return {{"statType", convertToString(jewel.primaryStat.targetStat, statTypeMembers)},
          {"level", jewel.level},
          {"stars", jewel.stars}};
}

JsonObject Export(const Character& hero);

template <class Items>
JsonArray ExportAll(const Items& items) {
  JsonArray all;
  for (const auto& item : items)
    if (item) all.Add(Export(*item));
  return all;
}

JsonObject Export(const Character& hero) {
  return {{"equipment", ExportAll(hero.GetEquipment())},
          {"heroKey", hero.BaseXMLName},
          {"isAscended", hero.IsAscended},
          {"level", hero.Level()},
          {"stars", hero.Stars}};
}

void Send() {
  const ClientAccountData& player = LocalPlayer();
  const JsonObject dump{{"heroes", ExportAll(player.getAllHeroes())},
                        {"equipment", ExportAll(player.getUnequippedEquipment())},
                        {"jewels", ExportAll(player.getUnequippedJewels())},
                        {"reserveHeroes", ExportAll(player.getAllInactiveHeroes())}};
  engine::WriteMail("Morlithe Barracks Data",
                    "Barracks Information for " + player.AccountName() + ": \n" + dump.ToJson());
}

}  // namespace

void DumpBarracksJSONToEmail() {
  if (!Session::Current().HasLocalPlayer()) return;
  LocalPlayer().forceReserveBarracksLoaded([] {
    if (!Session::Current().HasLocalPlayer()) return;
    auto heroes = LocalPlayer().getAllHeroes();
    const auto& reserve = LocalPlayer().getAllInactiveHeroes();
    heroes.insert(heroes.end(), reserve.begin(), reserve.end());
    Character::LoadEquipmentIfNeeded(std::move(heroes), [] {
      if (Session::Current().HasLocalPlayer()) Send();
    });
  });
}

}  // namespace corvane
