#include "features/guildwar/GuildWar2AirshipManagerContentCell.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/guildwar/DeployedAirshipChooser.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/events.h"
#include "features/raids/QxTask.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/PercentText.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

const GuildWar2Data* RunningWar() { return LocalPlayer().Get<GuildWar2Manager>().guildWar(); }

/// The task of an airship that is travelling or has arrived. Valid until the war changes.
struct WarAirship {
  const QxGuildWar2_DeployingAirshipTask* flight = nullptr;
  const QxGuildWar2_DeployedAirshipTask* station = nullptr;

  explicit operator bool() const { return flight || station; }
  const QxWorldMap_TimedTask& Task() const {
    return flight ? static_cast<const QxWorldMap_TimedTask&>(*flight) : *station;
  }
  const std::string& TerritoryID() const { return flight ? flight->endTerritoryID : station->territoryID; }
  bool IsOwn() const { return (flight ? flight->playerID : station->playerID) == LocalPlayer().KesplayerGukey(); }
};

WarAirship Find(const QxGukey& id) {
  const GuildWar2Data* war = RunningWar();
  if (!war || id.IsEmpty()) return {};
  if (const auto flight = war->GetDeployingAirships().find(id); flight != war->GetDeployingAirships().end())
    return {.flight = &flight->second};
  for (const QxGuildWar2_Territory& territory : war->territories()) {
    const auto& stations = territory.deployedAirships;
    const auto station = std::ranges::find(stations, id, &QxGuildWar2_DeployedAirshipTask::airshipID);
    if (station != stations.end()) return {.station = &*station};
  }
  return {};
}

/// The result arrives as pushes.
template <class Request>
void Send(const QxGukey& airshipID, const char* whatFailed) {
  Request request;
  request.airshipID = airshipID;
  CommsManager::Instance().Request(
      std::move(request), {}, [whatFailed](ResponseResult, const auto* response) { IsGranted(response, whatFailed); });
}

bool IsOver() {
  if (RunningWar() && !RunningWar()->times.hasEnded()) return false;
  TellPlayer("refusal_title", "guildwar_over_message");
  return true;
}

void SpeedUp(const QxGukey& airshipID) {
  QxGuildWar2_SpeedUpDeployingAirshipRequest request;
  request.airshipID = airshipID;
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto* response) {
    if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("worldmap_speedup_error");
    if (!response->success) TellPlayer("worldmap_speedup_error", response->failReasonStr);
  });
}

void OfferToSpeedUp(const QxGukey& airshipID) {
  if (!Find(airshipID).flight || IsOver()) return;
  const auto price = [airshipID] {
    const auto* flight = Find(airshipID).flight;
    return flight ? std::optional(GuildWar2Data::GetSpeedUpCostForDeployingTask(*flight)) : std::nullopt;
  };
  QxTask::OfferSpeedUp(price, [airshipID] { SpeedUp(airshipID); });
}

}  // namespace

void GuildWar2AirshipManagerContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("characterPortraits", characterPortraits_, Required, 5);
  bind("territoryNameText", territoryNameText_);
  bind("removeTeamButton", removeTeamButton_);
  bind("speedUpButton", speedUpButton_);
  bind("speedUpCostText", speedUpCostText_, Optional);
  bind("progressBar", progressBar_, Optional);
  bind("progressPercentText", progressPercentText_, Optional);
  bind("progressStatusText", progressStatusText_);
  bind.Action(
      "OnViewTerritoryClicked", [this] { OnViewTerritoryClicked(); }, Optional);
}

void GuildWar2AirshipManagerContentCell::OnCreated() {
  if (progressBar_) progressBar_->SetReadOnly(true);
  speedUpButton_->onClick.Add([this] { OfferToSpeedUp(airshipID_); });
  removeTeamButton_->onClick.Add([this] { OnRemoveTeamClicked(); });
}

void GuildWar2AirshipManagerContentCell::configure(const QxGukey& airshipID) {
  airshipID_ = airshipID;
  const WarAirship airship = Find(airshipID);
  Object().SetActive(bool(airship));
  if (!airship) return;
  NullSafeSetText(territoryNameText_, RunningWar()->getNameForTerritory(airship.TerritoryID()));
  const std::vector<QxGukey>& heroes = airship.Task().participantIDs;
  for (std::size_t i = 0; i < characterPortraits_.size(); ++i) {
    const auto hero = i < heroes.size() ? GlobalDataCache::getCharacterForKey(heroes[i]) : nullptr;
    SafeSetActive(characterPortraits_[i], hero != nullptr);
    characterPortraits_[i]->setCharacter(hero);
    if (hero && airship.IsOwn()) ShowWounds(*characterPortraits_[i], heroes[i]);
  }
  SafeSetActive(removeTeamButton_, airship.IsOwn());
  Refresh();
}

void GuildWar2AirshipManagerContentCell::OnStep() {
  if (engine::Driver::Current().UnscaledTime() >= nextRefresh_) Refresh();
}

void GuildWar2AirshipManagerContentCell::Refresh() {
  nextRefresh_ = engine::Driver::Current().UnscaledTime() + 1;
  const WarAirship airship = Find(airshipID_);
  if (!airship) return Object().SetActive(false);
  SafeSetActive(speedUpButton_, airship.flight && airship.IsOwn());  // only while it is travelling
  const bool isFought = !RunningWar()->times.inPostPhase();
  removeTeamButton_->SetInteractable(isFought);
  speedUpButton_->SetInteractable(isFought);
  if (!isFought) return;
  const QxWorldMap_TimedTask& task = airship.Task();
  const DateTime now = ClientTime::CurrentTime();
  const double whole = (task.endTime - task.startTime).TotalSeconds();
  const auto done = static_cast<float>(whole > 0 ? (now - task.startTime).TotalSeconds() / whole : 1);
  if (progressBar_) progressBar_->SetValue(done);
  NullSafeSetText(progressPercentText_, PercentText(done));
  NullSafeSetTextFromLoc(progressStatusText_, "ooa_time_remaining",
                         {TimeTools::GetPrettyStringForTime(task.endTime - now)});
  if (airship.flight)
    NullSafeSetTextFromLoc(speedUpCostText_, "worldmap_speedup_price_text",
                           {GuildWar2Data::GetSpeedUpCostForDeployingTask(*airship.flight)});
}

void GuildWar2AirshipManagerContentCell::OnViewTerritoryClicked() const {
  if (const WarAirship airship = Find(airshipID_))
    EventManager::Fire(GuildWar2TerritoryClickedMessage(airship.TerritoryID()));
}

void GuildWar2AirshipManagerContentCell::OnRemoveTeamClicked() const {
  const WarAirship airship = Find(airshipID_);
  if (!airship || IsOver()) return;
  if (airship.flight)
    Send<QxGuildWar2_CancelDeployingAirshipRequest>(airshipID_, "Guild War 2 cancel deploying failed");
  else
    Send<QxGuildWar2_ReturnDeployedAirshipRequest>(airshipID_, "Guild War 2 return deployed failed");
}

}  // namespace corvane
