#include "features/guildwar/WarFreeArtifact.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/events.h"
#include "features/raids/QxTask.h"
#include "features/rewards/ItemRewardDialog.h"
#include "net/CommsManager.h"
#include "ui/controls/MultiRadialFill.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

template <class War>
void WarFreeArtifact<War>::Bind(engine::Binding& bind) {
  bind("radialFill", radialFill_);
  bind("badge", badge_);
  bind("badgeCount", badgeCount_);
  bind("progressText", progressText_);
  bind.Action("OnClaimClicked", [this] { OnClaimClicked(); });
}

template <class War>
void WarFreeArtifact<War>::OnCreated() {
  Listen<WarRefreshed<War>>([this](const auto&) { Refresh(); });
  Refresh();
}

template <class War>
void WarFreeArtifact<War>::Refresh() {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  const float progress = war ? war->playerData.GetFreeArtifactProgress() : 0, cores = std::floor(progress);
  SafeSetActive(badge_, cores >= 1);
  radialFill_->setFill(progress - cores);
  if (!war) return;
  NullSafeSetTextFromLoc(badgeCount_, "label_number", {static_cast<std::int32_t>(cores)});
  NullSafeSetText(progressText_, std::to_string(war->playerData.FreeArtifactPoints) + '/' +
                                     std::to_string(war->playerData.TotalMaxArtifactPoints));
}

template <class War>
void WarFreeArtifact<War>::OnClaimClicked() {
  const auto* war = LocalPlayer().Get<typename War::Manager>().guildWar();
  if (!war || !war->playerData.CanClaimFreeArtifactCore())
    return TellPlayer("guildwar_claim_free_artifact_title", "guildwar_claim_free_artifact_not_enough_points");
  using Request = typename War::ClaimFreeArtifactCoreRequest;
  CommsManager::Instance().Request(Request(), {}, [](ResponseResult, const auto* response) {
    if (!IsGranted(response, "GuildWarFreeArtifact got a failed QxGuildWar_ClaimFreeArtifactCoreResponse")) return;
    LocalPlayer().Get<typename War::Manager>().ClearLastRefreshTime();  // new points follow with the next state
    if (QxRewardDefinitionExtensions::RewardCount(response->rewards) == 0) return;
    ScreenDirector::Director().PushDialogWithKey("ItemRewardDialog",
                                                 [rewards = response->rewards](ItemRewardDialog& dialog) {
                                                   dialog.show(rewards, ItemRewardDialogStyle::NeverFloaty);
                                                 });
  });
}

template class WarFreeArtifact<FirstWar>;
template class WarFreeArtifact<SecondWar>;

}  // namespace corvane
