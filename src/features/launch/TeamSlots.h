#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "account/TeamType.h"
#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace corvane {

class Character;
class CharacterPortraitContainer;
class CharacterPortraitContainer_Clickable_MissionLaunch;

/// The slots of the team. The first hero is the leader.
///
///   slots->Open(5);
///   if (!slots->Put(hero)) ...;  // there is no free slot
class TeamSlots : public engine::Component {
 public:
  using Hero = std::shared_ptr<Character>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Clears the team and sets the number of slots, up to the number of portraits.
  void Open(int places);
  void Clear() { Open(Places()); }
  int Places() const { return static_cast<int>(team_.size()); }

  /// Puts a hero into the first free slot. Returns false if there is none. A friend's hero replaces the previous
  /// friend's hero, since there can only be one.
  bool Put(const Hero& hero);
  void Remove(const QxGukey& id);
  /// Takes an entry for each slot; null for empty ones.
  void Show(const std::vector<Hero>& team);

  /// Contains an entry for each slot; null for empty ones.
  const std::vector<Hero>& Team() const { return team_; }
  /// Returns the heroes without empty slots.
  std::vector<Hero> Heroes() const;
  std::vector<QxGukey> IDs(TeamType of) const;
  std::int32_t PowerScore() const;

  /// Called when the player taps a hero.
  engine::Callbacks<const Hero&> onTapped;
  /// Shows the health of heroes who keep their wounds between battles.
  std::function<void(CharacterPortraitContainer& portrait, const Character& hero)> showHealth;

 private:
  void Set(std::size_t place, const Hero& hero);

  std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>> playerContainers_;
  std::vector<Hero> team_;
};

}  // namespace corvane
