#include "features/launch/TeamSlots.h"

#include <algorithm>

#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "ui/heroes/CharacterPortraitKinds.h"

namespace corvane {

void TeamSlots::Bind(engine::Binding& bind) { bind("playerContainers", playerContainers_, engine::Need::Required, 5); }

void TeamSlots::OnCreated() {
  for (std::size_t i = 0; i < playerContainers_.size(); ++i)
    playerContainers_[i]->Button().onClick.Add([this, i] {
      const Hero hero = i < team_.size() ? team_[i] : nullptr;
      if (hero) onTapped(hero);
    });
}

void TeamSlots::Open(int places) {
  team_.assign(std::min(static_cast<std::size_t>(std::max(places, 0)), playerContainers_.size()), nullptr);
  for (std::size_t i = 0; i < playerContainers_.size(); ++i) {
    playerContainers_[i]->setCharacter(nullptr);
    playerContainers_[i]->Object().SetActive(i < team_.size());
  }
}

void TeamSlots::Set(std::size_t place, const Hero& hero) {
  if (team_[place] == hero) return;
  team_[place] = hero;
  playerContainers_[place]->setCharacter(hero);
  if (hero && showHealth) showHealth(*playerContainers_[place], *hero);
}

bool TeamSlots::Put(const Hero& hero) {
  if (std::ranges::find(team_, hero) != team_.end()) return true;
  const auto isReplaced = [ally = hero->teamType == TeamType::Ally](const Hero& one) {
    return ally && one && one->teamType == TeamType::Ally;
  };
  const auto place = std::ranges::find_if(team_, [&](const Hero& one) { return !one || isReplaced(one); });
  if (place == team_.end()) return false;
  const auto index = static_cast<std::size_t>(place - team_.begin());
  for (std::size_t i = index + 1; i < team_.size(); ++i)
    if (isReplaced(team_[i])) Set(i, nullptr);
  Set(index, hero);
  return true;
}

void TeamSlots::Remove(const QxGukey& id) {
  for (std::size_t i = 0; i < team_.size(); ++i)
    if (team_[i] && team_[i]->uniqueID == id) Set(i, nullptr);
}

void TeamSlots::Show(const std::vector<Hero>& team) {
  for (std::size_t i = 0; i < team_.size(); ++i) Set(i, i < team.size() ? team[i] : nullptr);
}

std::vector<TeamSlots::Hero> TeamSlots::Heroes() const {
  std::vector<Hero> heroes = team_;
  std::erase(heroes, nullptr);
  return heroes;
}

std::vector<QxGukey> TeamSlots::IDs(TeamType of) const {
  std::vector<QxGukey> ids;
  for (const Hero& hero : team_)
    if (hero && hero->teamType == of) ids.push_back(hero->uniqueID);
  return ids;
}

std::int32_t TeamSlots::PowerScore() const {
  std::int64_t sum = 0;
  for (const Hero& hero : team_)
    if (hero) sum += hero->GetPowerScore();
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace corvane
