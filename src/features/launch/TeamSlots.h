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

/// The places of the team that is about to leave; who stands in the first one leads it.
///
///   slots->Open(5);
///   if (!slots->Put(hero)) ...;  // all places are taken
class TeamSlots : public engine::Component {
 public:
  using Hero = std::shared_ptr<Character>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// So many places, as far as there are portraits for them, and nobody there.
  void Open(int places);
  void Clear() { Open(Places()); }
  int Places() const { return static_cast<int>(team_.size()); }

  /// Into the first free place; false when there is none. Of friends' heroes there is never more than one: the next one
  /// takes its place.
  bool Put(const Hero& hero);
  void Remove(const QxGukey& id);
  /// One a place; null where nobody stands.
  void Show(const std::vector<Hero>& team);

  /// One entry a place; null where nobody stands.
  const std::vector<Hero>& Team() const { return team_; }
  /// Without the empty places.
  std::vector<Hero> Heroes() const;
  std::vector<QxGukey> IDs(TeamType of) const;
  std::int32_t PowerScore() const;

  /// The player tapped on somebody.
  engine::Callbacks<const Hero&> onTapped;
  /// Shows the wounds that heroes keep between battles.
  std::function<void(CharacterPortraitContainer& portrait, const Character& hero)> showHealth;

 private:
  void Set(std::size_t place, const Hero& hero);

  std::vector<engine::Ref<CharacterPortraitContainer_Clickable_MissionLaunch>> playerContainers_;
  std::vector<Hero> team_;
};

}  // namespace corvane
