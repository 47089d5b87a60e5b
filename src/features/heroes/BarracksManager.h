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
  SE,     ///< heroes of shadow and ether
};
HeroBarracksType GetBarracksType(const Character& hero);

/// The heroes in view: the player's active heroes, or those of another player. Lists of heroes load the barracks and
/// read the result. It does not follow later changes: reload it after a `CharacterRosterChangeMessage`.
class BarracksManager final : public IService, public Tracked {
 public:
  using Heroes = std::vector<std::shared_ptr<Character>>;

  /// Opens the barracks of the local player or of another player.
  void ShowBarracks() { LoadBarracks(true); }
  void ShowBarracks(const QxGukey& player);

  /// Loads the local player's heroes, which are available immediately.
  void LoadBarracks(bool showBarracks = false);
  /// Shows nothing if the server does not answer.
  void LoadBarracks(const QxGukey& player, bool showBarracks);
  /// Does not change the heroes in view. The callback is not called if the server does not answer.
  void GetAllHeroesFromUserGukey(const QxGukey& player, std::function<void(Heroes heroes)> callback);

  const Heroes& GetHeroesInBarracks(HeroBarracksType type) const { return heroes_[static_cast<std::size_t>(type)]; }
  /// Returns all heroes of shadow or of ether. `ElementType::None` returns all mortal heroes.
  Heroes GetHeroesInBarracks(ElementType element) const;

  const std::string& GetViewedPlayerName() const { return playerName_; }  ///< empty for the local player
  const QxGukey& GetPlayerInViewGukey() const { return playerInView_; }
  bool ViewingLocalPlayer() const;

  /// Limit of the local player, regardless of the player in view. -1: no limit.
  static std::int32_t GetHeroLimit(HeroBarracksType type);
  static std::int32_t GetInactiveHeroLimit(HeroBarracksType type);

  /// Clears the heroes and the player in view.
  void ResetHeroes();
  void OnLogout() override { ResetHeroes(); }
  void OnDestroy() override { ResetHeroes(); }

 private:
  std::string playerName_;
  std::array<Heroes, 2> heroes_;
  QxGukey playerInView_;
};

}  // namespace corvane
