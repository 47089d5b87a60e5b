#include "features/guildwar/DeployedAirshipChooser.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ShowWounds(CharacterPortraitContainer& portrait, const QxGukey& heroID) {
  QxGuildWar2_CharacterDamageData damage;
  damage.characterID = heroID;
  damage.healthPerc = 1;
  if (const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar())
    if (const auto its = war->GetDamageDataForPlayerCharacters().find(heroID);
        its != war->GetDamageDataForPlayerCharacters().end())
      damage = its->second;
  portrait.SetCharacterDamageData(damage);
}

void DeployedAirshipPortrait::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("characterPortraits", characterPortraits_, engine::Need::Required, 5);
  bind("timerLabel", timerLabel_);
  bind("selectedFrame", selectedFrame_, engine::Need::Optional);
}

void DeployedAirshipPortrait::SetTask(const QxGuildWar2_DeployedAirshipTask& task, bool isSelected) {
  SafeSetActive(selectedFrame_, isSelected);
  for (std::size_t i = 0; i < characterPortraits_.size(); ++i) {
    const auto hero = i < task.participantIDs.size() ? LocalPlayer().getHeroByID(task.participantIDs[i]) : nullptr;
    SafeSetActive(characterPortraits_[i], hero != nullptr);
    characterPortraits_[i]->setCharacter(hero);
    characterPortraits_[i]->setBusy(false);
    if (hero) ShowWounds(*characterPortraits_[i], hero->uniqueID);
  }
  end_ = task.endTime;
  nextRefresh_ = 0;
}

void DeployedAirshipPortrait::UpdateTimeSensitiveContent() {
  const double now = engine::Driver::Current().UnscaledTime();
  if (now < nextRefresh_) return;
  nextRefresh_ = now + 1;
  NullSafeSetText(timerLabel_, TimeTools::GetPrettyStringForTime(end_ - ClientTime::CurrentTime()));
}

void DeployedAirshipChooser::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind.List("scrollView", scrollView_).Cells<DeployedAirshipPortrait>(this);
  bind("sortDirectionButton", sortDirectionButton_, Optional);
  bind("sortDirectionImage", sortDirectionImage_, Optional);
}

void DeployedAirshipChooser::OnCreated() {
  Listen<GuildWar2RefreshMessage>([this](const auto&) { Refresh(); });
  Listen<GuildWar2RefreshTerritory>([this](const auto& event) {
    if (event.territoryID == territoryID_) Refresh();
  });
  Listen<QxGuildWar2CharacterDamageUpdatedMessage>([this](const auto&) { scrollView_->ReconfigureAllCells(); });
  if (!sortDirectionButton_) return;
  sortDirectionButton_->onClick.Add([this] {
    isAscending_ = !isAscending_;
    const float way = isAscending_ ? 1 : -1;
    if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
    Refresh();
  });
}

void DeployedAirshipChooser::Init(DeployedTaskSelectFunc func, std::string territoryID) {
  onSelected_ = std::move(func);
  territoryID_ = std::move(territoryID);
  selectedID_ = {};
  Refresh();
}

void DeployedAirshipChooser::Refresh() {
  const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  const auto* territory = war ? war->getTerritoryByID(territoryID_) : nullptr;
  if (!territory) return;
  std::vector<QxGuildWar2_DeployedAirshipTask> its = territory->deployedAirships;
  std::erase_if(its, [player = LocalPlayer().KesplayerGukey(), now = ClientTime::CurrentTime()](const auto& task) {
    return task.playerID != player || task.endTime <= now;
  });
  std::ranges::stable_sort(its, {}, &QxGuildWar2_DeployedAirshipTask::endTime);
  if (!isAscending_) std::ranges::reverse(its);
  RefreshItems(*scrollView_, std::move(its));
}

void DeployedAirshipChooser::Selected(const QxGuildWar2_DeployedAirshipTask& task) {
  selectedID_ = task.airshipID;
  scrollView_->ReconfigureAllCells();
  if (onSelected_) onSelected_(task.airshipID);
}

}  // namespace corvane
