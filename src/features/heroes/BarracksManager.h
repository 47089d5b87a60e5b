#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"
#include "gamedata/ElementType.h"

namespace corvane {

class Character;

enum class HeroBarracksType : std::int32_t {
  RGBOC,  ///< mortal heroes
  SE,     ///< those of shadow and ether
};
HeroBarracksType GetBarracksType(const Character& hero);

/// The heroes in view: the player's own outside the reserve, or somebody else's. Lists of heroes load them and then
/// read the barracks that the player has chosen. They are those of the moment of loading: who is told of a
/// `CharacterRosterChangeMessage` loads them again.
class BarracksManager final : public IService, public Tracked {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;

  /// Opens the barracks, of the local player or of another one.
  void ShowBarracks() { LoadBarracks(true); }
  void ShowBarracks(const QxGukey& player);

  /// The player's own are there at once.
  void LoadBarracks(bool showBarracks = false);
  /// Nothing is shown when the server does not answer.
  void LoadBarracks(const QxGukey& player, bool showBarracks);
  /// Changes nothing here. Without an answer there is no call.
  void GetAllHeroesFromUserGukey(const QxGukey& player, std::function<void(Heroes heroes)> callback);

  const Heroes& GetHeroesInBarracks(HeroBarracksType type) const { return heroes_[static_cast<std::size_t>(type)]; }
  /// Those of shadow or of ether; for no element all mortal ones.
  Heroes GetHeroesInBarracks(ElementType element) const;

  const std::string& GetViewedPlayerName() const { return playerName_; }  ///< empty for the local player
  const QxGukey& GetPlayerInViewGukey() const { return playerInView_; }
  bool ViewingLocalPlayer() const;

  /// How many the local player can have, whoever is in view; -1: any number.
  static std::int32_t GetHeroLimit(HeroBarracksType type);
  static std::int32_t GetInactiveHeroLimit(HeroBarracksType type);

  /// Nobody is in view.
  void ResetHeroes();
  void OnLogout() override { ResetHeroes(); }
  void OnDestroy() override { ResetHeroes(); }

 private:
  std::string playerName_;
  std::array<Heroes, 2> heroes_;
  QxGukey playerInView_;
};

}  // namespace corvane
