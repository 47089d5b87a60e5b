/*
 * Lets the player put together a team for one bounty and starts the attack on the boss. Initialize
 * stores the raid info, configures the base screen and connects the bounty panel, whose selected
 * chip narrows the list of heroes. Team changes only mark the panel as outdated, and OnStep
 * refreshes it. Confirming leads to Attack, which passes the current team's result to AttackBoss
 * and blocks further attacks until that one fails. The screen also closes itself when its bounty
 * is gone.
 */
#include "features/corvaneraids/MissionLaunchCorvaneRaidScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/BountyLaunchPanel.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/RaidAttack.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/TeamSlots.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void MissionLaunchCorvaneRaidScreenController::Bind(engine::Binding& bind) {
  MissionLaunchBaseScreenController::Bind(bind);
  bind("bountyUI", bountyUI_);
  bind("autoFill", autoFill_);
  bind("noScoreNote", noScoreNote_, engine::Need::Optional);
}

void MissionLaunchCorvaneRaidScreenController::OnCreated() {
  MissionLaunchBaseScreenController::OnCreated();
  SafeSetActive(noScoreNote_, false);
  autoFill_->onClick.Add([this] { OnAutoFillClick(); });
  confirmButton->onClick.Add(
      [this] { CheckRequirements([this](const QxGukey& airshipID) { LaunchMission(airshipID); }, nullptr); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
  Listen<CorvaneRaidManager::Updated>([this](const auto&) { LeaveIfUsed(); });
}

void MissionLaunchCorvaneRaidScreenController::Initialize(CorvaneRaidInfo info) {
  info_ = std::move(info);
  // Cleared before the base is initialized, so that an update of the chooser can't apply the
  // filters of an earlier bounty.
  constraintFilter_.clear();
  MissionLaunchSetup setup;
  setup.type = MissionType::CorvaneRaid;
  setup.context = BusyContext::CorvaneRaid;
  setup.mission = info_.mxml;
  setup.title = Localized("corvane_raid_missionlaunch_title");
  setup.needsAirship = false;
  setup.onResult = [this](const MissionLaunchScreenResult& result) { Attack(result.selectedHeroIDs); };
  // Calls the base overload, chosen by the argument type. The using declaration in the header
  // keeps it visible next to the overload for CorvaneRaidInfo.
  Initialize(std::move(setup));
  SafeSetActive(noScoreNote_, LocalPlayer().Get<CorvaneRaidManager>().HasCompletedBoss(info_.boss.raidId));
  bountyUI_->Init(info_.bounty, [this](Rules<CharacterFilter> filters) {
    constraintFilter_ = std::move(filters);
    UpdateCharacterChooser();
  });
}

void MissionLaunchCorvaneRaidScreenController::UpdateCharacterChooser() {
  MissionLaunchBaseScreenController::UpdateCharacterChooser();
  // Added after the base update, so the chip's rules come on top of the usual ones.
  characterChooser->AddFilters(constraintFilter_);
}

void MissionLaunchCorvaneRaidScreenController::OnTeamChanged() {
  MissionLaunchBaseScreenController::OnTeamChanged();
  // With 4 heroes on 5 places the button works, with 5 it is disabled.
  autoFill_->SetInteractable(static_cast<int>(teamSlots->Heroes().size()) < teamSlots->Places());
  refreshBountyUI_ = true;  // only once per frame, even if several heroes change
}

void MissionLaunchCorvaneRaidScreenController::OnStep() {
  // The flag is reset even if there is no mission yet, because the exchange is evaluated first.
  if (std::exchange(refreshBountyUI_, false) && setup_.mission) bountyUI_->Refresh(teamSlots->Heroes());
}

MissionLaunchBaseScreenController::Heroes MissionLaunchCorvaneRaidScreenController::Candidates() const {
  auto& barracks = Services::Get<BarracksManager>();
  Heroes heroes = barracks.GetHeroesInBarracks(HeroBarracksType::RGBOC);
  const Heroes spirits = barracks.GetHeroesInBarracks(HeroBarracksType::SE);
  heroes.insert(heroes.end(), spirits.begin(), spirits.end());
  // Filters and busy heroes are handled after both barracks are merged, so the same rules apply to
  // spirits. The chip's constraintFilter_ is not applied here, so auto-fill can also serve the
  // bounty's other constraints.
  for (const auto& filter : characterFilters_) filter->filter(heroes);
  const std::vector<QxGukey> busy = GetBusyCharacterIDs();
  std::erase_if(heroes, [&](const Hero& hero) { return std::ranges::count(busy, hero->uniqueID) > 0; });
  std::ranges::sort(heroes, characterChooser->Sorter());
  return heroes;
}

void MissionLaunchCorvaneRaidScreenController::OnAutoFillClick() {
  bountyUI_->Refresh(teamSlots->Heroes());  // the team may have changed in this frame
  // The suggestions are computed once, before the first toggle, so the changes to the team made in
  // the loop don't affect them.
  for (const Hero& hero : SuggestCharacters(bountyUI_->OpenConstraints(), teamSlots->Heroes(), Candidates(),
                                            static_cast<std::size_t>(teamSlots->Places())))
    toggleCharacter(hero, true);
}

void MissionLaunchCorvaneRaidScreenController::CheckRequirements(OnRequirementsMet then,
                                                                 std::function<void()> onFailure) {
  // Passes an empty airship ID, since this launch needs no airship.
  if (!teamSlots->Heroes().empty()) return then({});
  OnlyInform("missionlaunch_title_no_characters", "missionlaunch_text_no_characters", std::move(onFailure));
}

void MissionLaunchCorvaneRaidScreenController::Attack(const std::vector<QxGukey>& chars) {
  // Ignores a second confirmation while an attack is running. The flag is reset only in the
  // failure callback, because success closes the screen.
  if (std::exchange(attacks_, true)) return;
  // A refresh requested by OnTeamChanged may still wait for the next OnStep, and MetConstraints
  // would then describe the previous team.
  bountyUI_->Refresh(teamSlots->Heroes());
  info_.metConstraints = bountyUI_->MetConstraints();
  // The boss may have lost health since the list of bosses was opened.
  const QxCorvaneRaid_RaidBoss& now = LocalPlayer().Get<CorvaneRaidManager>().CurrentBoss();
  // If the boss had 900 health when the list was opened and has 400 now, the battle starts at 400.
  // If it is defeated or another boss is current, the old state is kept and the server's answer
  // decides.
  if (now.raidId == info_.boss.raidId && now.hp >= 1) info_.boss = now;
  AttackBoss(info_, chars, Bound(this, [this] { Director().Close(*this); }), Bound(this, [this] { attacks_ = false; }));
}

void MissionLaunchCorvaneRaidScreenController::LeaveIfUsed() {
  // During an attack its callbacks decide whether to close. An open dialog, such as the one about
  // a missing answer, stays readable, as the check runs again when it is hidden.
  if (attacks_ || !setup_.mission || Director().CurrentDialog()) return;
  const auto& raids = LocalPlayer().Get<CorvaneRaidManager>();
  // Before the raid data has arrived, a missing bounty doesn't prove that it was used.
  if (raids.HasData() && !raids.HasBounty(info_.bounty.uid)) Director().Close(*this);
}

}  // namespace corvane
