#include "features/corvaneraids/CorvaneRaidBountySelect.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Gold.h"
#include "account/LeaderboardDataSource.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/CorvaneRaidBoard.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/RaidRules.h"
#include "features/guilds/GuildMainScreenController.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "features/summon/SummonOffers.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

CorvaneRaidManager& Raids() { return LocalPlayer().Get<CorvaneRaidManager>(); }

/// Each quality has its own kind of warrant.
std::optional<QxCorvaneRaid_BountyCoreQuality> CoreQualityOf(std::string_view offerID) {
  for (const auto& [quality, name] : QxCorvaneRaid_BountyCoreQuality_Names)
    if (offerID == LowerCase(name) + "_bounty_summon") return quality;
  return std::nullopt;
}

std::int64_t GoldIn(const QxStore_OfferItem& offer) {
  std::int64_t sum = 0;
  for (const QxCurrency_Pair& pair : offer.price.currencyPairs)
    if (pair.currencyKey == gold) sum += pair.currencyAmount;
  return sum;
}

void OpenShop() { PresentStoreContextualDialog("StoreContextual", "Raids Contextual"); }

}  // namespace

void CorvaneRaidBountySelect::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenController::Bind(bind);
  bind("vipText", vipText_, Need::Optional);
  bind("bossHealthText", bossHealthText_);
  bind("timeElapsedText", timeElapsedText_);
  bind("bountiesCount", bountiesCount_, Need::Optional);
  bind("characterPortraitContainer", characterPortraitContainer_);
  bind("itemsPanel", itemsPanel_);
  bind("summonButton", summonButton_);
  bind("contextualShop", contextualShop_, Need::Optional);
  bind.List("bountyScrollView", bountyScrollView_).Cells<CorvaneRaidBountySelectScrollViewContentCell>(this);
  bind("corvaneBoard", corvaneBoard_);
  bind("globalBoard", globalBoard_);
  bind("primaryTabGroup", primaryTabGroup_);
  ExpectTabs(primaryTabGroup_, {{"bounties", &bountyScrollView_->Object()},
                                {"corvaneLeaderboard", &corvaneBoard_->Object()},
                                {"globalLeaderboard", &globalBoard_->Object()}});
  bind.Action(
      "OnFavourClick", [] { Director().PushDialogWithKey("CorvaneRaidVIPDialog"); }, Need::Optional);
}

void CorvaneRaidBountySelect::OnCreated() {
  itemsPanel_->SetOnSelectCallback([this](bool, bool) { ShowPrice(); });
  summonButton_->onClick.Add([this] { OnBountyCoreSummonClick(); });
  if (contextualShop_) contextualShop_->onClick.Add([] { OpenShop(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
  Listen<CorvaneRaidManager::Updated>([this](const auto&) { OnStateUpdated(); });
  Listen<StoreManager::Updated>([this](const auto&) { ShowPrice(); });
  ShowPrice();
}

void CorvaneRaidBountySelect::Init(const QxCorvaneRaid_RaidBoss& boss, std::shared_ptr<Character> bossHero,
                                   OnBountySelect callbackBounty) {
  boss_ = boss;
  bossHero_ = std::move(bossHero);
  bossIsCurrent_ = true;
  callbackBounty_ = std::move(callbackBounty);
  characterPortraitContainer_->setCharacter(bossHero_);
  ShowHealth(boss_);
  itemsPanel_->SelectDefault();
  Refresh();
}

// --- raid ---

void CorvaneRaidBountySelect::ScreenDidAppear() {
  if (!boss_.raidId.empty()) Refresh();
}

void CorvaneRaidBountySelect::Refresh() {
  OnStateUpdated();
  Raids().RequestState();
  NullSafeSetTextFromLoc(vipText_, "corvane_raid_vip_level_short", {LocalPlayer().CorvaneRaidVIPLevel()});
  corvaneBoard_->Load(boss_, LeaderboardSubtype::CORVANE_BOSS_INDIVIDUAL_SCORE);
  globalBoard_->Load(boss_, LeaderboardSubtype::GLOBAL_BOSS_CORVANE_TIME_ELAPSED);
}

void CorvaneRaidBountySelect::OnStateUpdated() {
  const CorvaneRaidManager& raids = Raids();
  if (boss_.raidId.empty() || !raids.HasData()) return;
  NullSafeSetTextFromLoc(bountiesCount_, "corvane_raid_bounties_count", {raids.CurrentBounties(), raids.MaxBounties()});
  const QxCorvaneRaid_RaidBoss& now = raids.CurrentBoss();
  if (bossIsCurrent_ && !now.raidId.empty()) {
    if (now.raidId != boss_.raidId || now.hp < 1)
      ShowDeadBoss();
    else
      ShowHunt(now);
  }
  ShowPrice();
  bountyScrollView_->RecreateAllCells();
}

void CorvaneRaidBountySelect::ShowHunt(const QxCorvaneRaid_RaidBoss& boss) {
  ShowHealth(boss);
  if (boss.hp == boss.maxHp) return ShowTimeElapsed(0);
  if (countingUp_.Running() || !ActiveAndEnabled()) return;  // a covered screen is refreshed when it appears again
  // Reload, since the cached data may be from before the first attack.
  GetLeaderboardForIDBoss(LeaderboardSubtype::GLOBAL_BOSS_CORVANE_START, boss_)
      .loadRanksWithCallback(Bound(this,
                                   [this](const LeaderboardDataSource& board, bool success) {
                                     if (success && bossIsCurrent_) ShowTimeElapsed(board.entityScore);
                                   }),
                             true);
}

void CorvaneRaidBountySelect::ShowHealth(const QxCorvaneRaid_RaidBoss& boss) {
  characterPortraitContainer_->SetCharacterHealthFraction(HealthFraction(boss), true);
  NullSafeSetTextFromLoc(bossHealthText_, "corvane_raid_boss_health", {GetPlayerFacingHPForBoss(boss)});
}

void CorvaneRaidBountySelect::ShowTimeElapsed(std::int32_t startedAt) {
  constexpr std::int32_t year = 365 * 24 * 60 * 60;  // a time near 1970 means unset
  countingUp_.Stop();
  if (startedAt < year) return NullSafeSetTextFromLoc(timeElapsedText_, "corvane_raid_time_elapsed_not_started");
  countingUp_ = Run(CountUp(TimeTools::FromDouble(startedAt)));
}

engine::Routine CorvaneRaidBountySelect::CountUp(DateTime start) {
  while (true) {
    const double seconds = std::floor((ClientTime::CurrentTime() - start).TotalSeconds());
    NullSafeSetTextFromLoc(timeElapsedText_, "corvane_raid_time_elapsed",
                           {TimeTools::GetPrettyStringForSeconds(std::max(seconds, 0.0))});
    co_await engine::RealSeconds(1);
  }
}

void CorvaneRaidBountySelect::ShowDeadBoss() {
  bossIsCurrent_ = false;
  countingUp_.Stop();
  QxCorvaneRaid_RaidBoss dead = boss_;
  dead.hp = 0;
  ShowHealth(dead);
  // The board of durations only contains the guild's best hunt.
  const auto load = [this](LeaderboardSubtype type, std::function<void(std::int32_t time)> then) {
    GetLeaderboardForIDBoss(type, boss_)
        .loadRanksWithCallback(Bound(this,
                                     [then = std::move(then)](const LeaderboardDataSource& board, bool success) {
                                       if (success) then(board.entityScore);
                                     }),
                               true);
  };
  load(LeaderboardSubtype::GLOBAL_BOSS_CORVANE_END, [this, load](std::int32_t end) {
    load(LeaderboardSubtype::GLOBAL_BOSS_CORVANE_START, [this, end](std::int32_t start) {
      NullSafeSetTextFromLoc(timeElapsedText_, "corvane_raid_time_elapsed",
                             {TimeTools::GetPrettyStringForSeconds(end - start)});
    });
  });
}

// --- rows: resting heroes, then bounties, then empty slots ---

int CorvaneRaidBountySelect::NumberOfCellsInTable() {
  if (boss_.raidId.empty()) return 0;
  return Raids().CurrentBounties() > 0 ? Raids().MaxBounties() : 0;
}

void CorvaneRaidBountySelect::ConfigureCellForIndex(CorvaneRaidBountySelectScrollViewContentCell& cell, int index) {
  const auto& tasks = Raids().Tasks();
  const auto& bounties = Raids().Bounties();
  const auto row = static_cast<std::size_t>(index);
  if (row < tasks.size())
    cell.Init(tasks[row], bossIsCurrent_);
  else if (row < tasks.size() + bounties.size())
    cell.Init(bounties[row - tasks.size()], bossIsCurrent_, callbackBounty_);
  else
    cell.SetEmpty();
}

// --- new bounties ---

void CorvaneRaidBountySelect::ShowPrice() {
  const std::string& offerID = itemsPanel_->GetSummonOfferId();
  const QxStore_OfferItem* offer =
      offerID.empty() ? nullptr : LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID, true);
  summonButton_->SetInteractable(offer != nullptr);
  const engine::Ref<engine::Text> label = GetTextLabel(summonButton_);
  if (offer && GoldIn(*offer) > 0)
    NullSafeSetTextFromLocOverride(label, "corvane_raid_bountySelect_summonBtn", {GoldIn(*offer)});
  else
    NullSafeSetTextFromLocOverride(label, "corvane_raid_bountySelect_summonBtn_default");
}

void CorvaneRaidBountySelect::OnBountyCoreSummonClick() {
  const std::string offerID = itemsPanel_->GetSummonOfferId();
  const auto& store = LocalPlayer().Get<StoreManager>();
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID);
  if (!offer) return;
  if (!store.CanAffordStoreOffer(offerID)) {
    if (HasGold(GoldIn(*offer))) return OpenShop();
    return void(PresentStoreContextualDialogForCurrencyID(gold));
  }
  if (Raids().CanSummonMoreBounties()) return Summon(offerID);
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "corvane_raid_bountySelect_cannot_summon_bounties_title",
       .message = "corvane_raid_bountySelect_cannot_summon_bounties_noslots"});
}

void CorvaneRaidBountySelect::Summon(const std::string& offerID) {
  QxCorvaneRaid_SummonBountyCoreRequest request;
  const auto quality = CoreQualityOf(offerID);
  if (!quality) return Logger::Error("Unknown bounty quality of offer " + offerID, Logger::LocalAndRemote);
  request.quality = *quality;
  request.offerId = offerID;
  summonButton_->SetInteractable(false);  // until the state is updated
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this](ResponseResult result, const QxCorvaneRaid_SummonBountyCoreResponse* response) {
        ShowPrice();
        if (result == ResponseResult::FAILURE) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
        if (!response) return;
        if (!response->success) return TellPlayer("refusal_title", response->failReasonStr);
        Raids().RequestState(Bound(this, [this, uid = response->bounty.uid](bool success) {
          if (success) ShowSummoned(uid);
        }));
      }));
}

void CorvaneRaidBountySelect::ShowSummoned(const QxGukey& uid) {
  const auto& bounties = Raids().Bounties();
  const auto found = std::ranges::find(bounties, uid, &QxItem_RaidBountyItem::uid);
  if (found == bounties.end()) return;
  const int row = static_cast<int>(Raids().Tasks().size()) + static_cast<int>(found - bounties.begin());
  bountyScrollView_->ScrollToIndexWithTransition(std::min(row, Raids().MaxBounties() - 1), 100, 0);
}

}  // namespace corvane
