// Teams in the lobby: the player's choice, and the partner's team.
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/coop/CoopHeroFilter.h"
#include "features/coop/CoopLobbySlot.h"
#include "features/coop/MissionLaunch2VBossScreenController.h"
#include "features/heroes/LeaderAbilityTabControl.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/TeamSlots.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButton.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {

using Lobby = MissionLaunch2VBossScreenController;

Rules<CharacterFilter> Lobby::CharacterFilters() const {
  auto filters = MissionLaunchBaseScreenController::CharacterFilters();
  filters.push_back(CoopHeroFilter());
  return filters;
}

void Lobby::toggleCharacter(const Hero& hero, bool selected) {
  const bool isOwn = hero && LocalPlayer().checkHeroIDExists(hero->uniqueID);
  if (isOwn && !isLocked_ && !gameAttemptedToStart_) MissionLaunchBaseScreenController::toggleCharacter(hero, selected);
}

void Lobby::OnTeamChanged() {
  MissionLaunchBaseScreenController::OnTeamChanged();
  characterChooser->SetLockDuplicates(teamSlots->Heroes());
  ReportTeam();
  ShowLeaders();
}

/// Reports each change of the team once. The first team is always reported.
void Lobby::ReportTeam() {
  std::vector<QxGukey> places;
  QxMultiplayer_ReportTeamGukeysMessage report;
  for (const Hero& hero : teamSlots->Team()) {
    if (hero) {
      report.heroGukeys.push_back(hero->uniqueID);
      report.indices.push_back(static_cast<std::int32_t>(places.size()));
    }
    places.push_back(hero ? hero->uniqueID : QxGukey());
  }
  if (reported_ == places || gameAttemptedToStart_) return;
  reported_ = std::move(places);
  report.reportID.reporter = LocalPlayer().KesplayerGukey();
  report.reportID.id = reportID_++;
  CommsManager::Instance().SendServerMessage(std::move(report));
}

/// Shows the team that the server knows if it differs, since that one will fight.
void Lobby::TakeTeam(const QxMultiplayer_Team& team) {
  Heroes heroes(teamSlots->Team().size());
  for (std::size_t i = 0; i < std::min(team.heroes.size(), team.indices.size()); ++i) {
    const QxGukey& id = team.heroes[i].hero.uniqueID;
    const auto place = static_cast<std::size_t>(team.indices[i]);  // negative values become too large and are skipped
    if (place < heroes.size() && LocalPlayer().checkHeroIDExists(id)) heroes[place] = LocalPlayer().getHeroByID(id);
  }
  if (heroes == teamSlots->Team()) return;
  Logger::Log("Team from server does not sync with local list");
  teamSlots->Show(heroes);
  reported_.clear();
  for (const Hero& hero : heroes) reported_.push_back(hero ? hero->uniqueID : QxGukey());
  OnTeamChanged();
}

// --- partner ---

/// The partner's team can change often, so it is updated once per second.
engine::Routine Lobby::FollowPartner() {
  while (true) {
    ShowPartnersTeam();
    co_await engine::RealSeconds(1);
  }
}

void Lobby::ShowPartnersTeam() {
  const QxMultiplayer_Team* known = onResult_ ? TeamOf(Other()->key()) : nullptr;
  const QxMultiplayer_Team team = known ? *known : QxMultiplayer_Team();
  if (team == shownTeam_) return;
  shownTeam_ = team;
  Heroes heroes(Other()->teamSlots->Team().size());
  for (std::size_t i = 0; i < std::min(team.heroes.size(), team.indices.size()); ++i)
    if (const auto place = static_cast<std::size_t>(team.indices[i]); place < heroes.size())
      heroes[place] = GlobalDataCache::CharacterOf(team.heroes[i]);
  Other()->teamSlots->Show(heroes);
  ShowLeaders();
}

/// Heroes of both teams that wear the same crown as a leader add to its effect.
void Lobby::ShowLeaders() {
  Heroes others;
  for (const Slot& slot : {leader_, follower_}) {
    const Heroes& team = slot->teamSlots->Team();
    if (!team.empty()) others.insert(others.end(), team.begin() + 1, team.end());
  }
  std::erase(others, nullptr);
  for (const Slot& slot : {leader_, follower_}) {
    if (!slot->leaderSkillPanel) continue;
    const Heroes& team = slot->teamSlots->Team();
    Heroes led{team.empty() ? nullptr : team.front()};
    led.insert(led.end(), others.begin(), others.end());
    SafeSetActive(slot->leaderSkillPanel, led.front() && ShowLeader(*slot->leaderSkillPanel, led));
  }
}

void Lobby::OnTabSelected(const TabButton& tab) {
  const bool isPartners = &tab == partnerTab_.Get();
  characterChooser->SetLockDuplicates(isPartners ? Heroes() : teamSlots->Heroes());
  if (!isPartners) return MissionLaunchBaseScreenController::OnTabSelected(tab);
  SafeSetActive(characterChooser, true);
  ShowPartnersBarracks({});
  Services::Get<BarracksManager>().GetAllHeroesFromUserGukey(
      Other()->key(), Bound(this, [this, player = Other()->key()](Heroes heroes) {
        const bool isAsked = player == Other()->key() && chooserTabButtonGroup &&
                             chooserTabButtonGroup->CurrentlySelectedTabButton() == partnerTab_.Get();
        if (isAsked) ShowPartnersBarracks(std::move(heroes));
      }));
}

/// Shows the partner's heroes. They cannot be selected.
void Lobby::ShowPartnersBarracks(Heroes heroes) {
  characterChooser->Init({.maxSelected = 0,
                          .optionsContext = SortingContext(),
                          .selectFunc = [](const Hero&, bool) {},
                          .listFunc = [heroes = std::move(heroes)] { return heroes; },
                          .filters = MissionLaunchBaseScreenController::CharacterFilters()});
}

void Lobby::LockTeam(bool locked) {
  isLocked_ = locked;
  characterChooser->checkFunc = [locked] { return !locked; };
  cancelButton_->SetInteractable(!locked);
  confirmButton->SetInteractable(!locked && CanBeReady());
}

}  // namespace corvane
