#include "features/arena/DuelingHallScreenController.h"

#include <algorithm>
#include <optional>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/arena/FriendlyDuels.h"
#include "features/festivals/TimedModifierManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::size_t batchSize = 5;

using Players = std::vector<QxAccount_PlayerSummary>;
using Teams = std::vector<QxPVP_PlayerFullTeam>;

/// Copies the records, since the cache's own are only valid during the callback. Skips unknown players.
template <class T>
auto AnswerInto(engine::Answer<std::optional<std::vector<T>>> answer) {
  return [answer](bool success, const std::vector<const T*>& found) mutable {
    if (!success) return answer.Set(std::nullopt);
    std::vector<T> known;
    for (const T* one : found)
      if (one) known.push_back(*one);
    answer.Set(std::move(known));
  };
}

/// Returns the players that the game features now.
engine::RoutineOf<Players> FeaturedPlayers() {
  const auto duels =
      Services::Get<TimedModifierManager>().GetCurrentModifier<DuelOponentsModifier>(TimedModifierType::DuelOpponents);
  if (!duels) co_return Players();
  engine::Answer<std::optional<Players>> players;
  GlobalDataCache::getPlayerData(duels->Opponents, AnswerInto(players), TapShieldType::None);
  co_return (co_await players.Arrived()).value_or(Players());
}

/// Asks until the server answers, because an empty list would say that nobody can be challenged.
engine::RoutineOf<Teams> TeamsOf(std::vector<std::string> playerIDs) {
  while (true) {
    for (const std::string& id : playerIDs) GlobalDataCache::clearDuelingTeamCacheForPlayer(id);  // teams change
    engine::Answer<std::optional<Teams>> teams;
    GlobalDataCache::getPlayerDuelingTeamData(playerIDs, AnswerInto(teams), TapShieldType::None);
    if (auto arrived = co_await teams.Arrived()) co_return std::move(*arrived);
    co_await engine::RealSeconds(10);
  }
}

bool IsGone(const std::shared_ptr<Character>& hero) { return !LocalPlayer().FindAnyHero(hero->uniqueID); }

}  // namespace

// --- cells ---

void DuelingHallContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("playerInfoPanel", playerInfoPanel_);
  bind("trophyCountText", trophyCountText_, Optional);
  bind("heroes", heroes_, Optional);
  bind("fightButton", fightButton_);
  bind("featuredBg", featuredBg_, Optional);
}

void DuelingHallContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  fightButton_->onClick.Add([this] { FriendlyDuels::BeginDuel(playerID_); });
}

void DuelingHallContentCell::setPlayer(const DuelingHallPlayer& its) {
  playerID_ = its.player.playerID;
  playerInfoPanel_->setPlayer(&its.player);
  SafeSetActive(featuredBg_, its.isFeatured);
  NullSafeSetTextFromLoc(trophyCountText_, "arena_trophies", {its.player.trophyCount});
  std::vector<std::shared_ptr<Character>> team;
  for (const QxItem_PlatformHeroItem& record : its.team.heroes)
    if (auto hero = GlobalDataCache::characterFromPlatformItem(record, false)) team.push_back(std::move(hero));
  ShowCharacters(heroes_, team);
}

// --- screen ---

void DuelingHallScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("setDefenseButton", setDefenseButton_);
  bind("joinGuildRoot", joinGuildRoot_, Optional);
  bind("joinGuildButton", joinGuildButton_, Optional);
  bind("noDefenseText", noDefenseText_, Optional);
  bind("heroContainer", heroContainer_, Optional);
  bind("heroPortraits", heroPortraits_, Optional);
  bind("waitingSpinner", waitingSpinner_, Optional);
  bind.List("scrollView", scrollView_).Cells<DuelingHallContentCell>(this);
}

void DuelingHallScreenController::OnCreated() {
  setDefenseButton_->onClick.Add([] { FriendlyDuels::ChooseDefenders(); });
  if (joinGuildButton_)
    joinGuildButton_->onClick.Add([this] {
      ScreenDirector& director = Director();
      director.Close(*this);
      director.PushDialogWithKey("GuildSearch");
    });
  Listen<CharacterRosterChangeMessage>([this](const auto&) {
    if (std::erase_if(defense_, IsGone) > 0) ShowDefense(defense_);
  });
  for (const auto& part : {joinGuildRoot_, waitingSpinner_, heroContainer_}) SafeSetActive(part, false);
  SafeSetActive(noDefenseText_, false);
}

void DuelingHallScreenController::ScreenDidAppear() {
  LoadDefense();
  loading_.Stop();
  loading_ = Run(LoadPlayers());
}

void DuelingHallScreenController::LoadDefense() {
  const ClientAccountData& player = LocalPlayer();
  Heroes known = player.getHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL);
  std::erase_if(known, IsGone);
  if (!known.empty()) return ShowDefense(std::move(known));
  const auto show = [this](bool success, const std::vector<const QxPVP_PlayerFullTeam*>& teams) {
    if (!success) return AskAgainLater(*this, [this] { LoadDefense(); });
    if (teams.empty() || !teams.front()) return;
    Heroes heroes;
    for (const QxItem_PlatformHeroItem& record : teams.front()->team.heroes)
      if (auto hero = LocalPlayer().getHeroByID(record.hero.uniqueID, true)) heroes.push_back(std::move(hero));
    LocalPlayer().setHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL, heroes);
    ShowDefense(std::move(heroes));
  };
  const std::string own = player.KesplayerGukey().ToString();
  GlobalDataCache::clearDuelingTeamCacheForPlayer(own);
  GlobalDataCache::getPlayerDuelingTeamData({own}, Bound(this, show), TapShieldType::None);
}

void DuelingHallScreenController::ShowDefense(Heroes heroes) {
  defense_ = std::move(heroes);
  SafeSetActive(noDefenseText_, defense_.empty());
  SafeSetActive(heroContainer_, !defense_.empty());
  Character::LoadEquipmentIfNeeded(defense_, Bound(this, [this] { ShowCharacters(heroPortraits_, defense_); }));
}

engine::Routine DuelingHallScreenController::LoadPlayers() {
  std::vector<DuelingHallPlayer> listed;
  ShowItems(*scrollView_, listed);
  const bool hasGuild = LocalPlayer().Get<AccountGuild>().HasGuild();
  SafeSetActive(joinGuildRoot_, !hasGuild);
  SafeSetActive(scrollView_, hasGuild);
  SafeSetActive(waitingSpinner_, hasGuild);
  if (!hasGuild) co_return;

  scrollView_->SetIsLoading(true);  // until then, nobody knows whether the list is empty
  Players candidates;
  const auto add = [&](const Players& players) {
    for (const QxAccount_PlayerSummary& player : players)
      if (!player.playerID.empty() && player.playerID != LocalPlayer().KesplayerGukey().ToString() &&
          std::ranges::count(candidates, player.playerID, &QxAccount_PlayerSummary::playerID) == 0)
        candidates.push_back(player);
  };
  const Players putForward = co_await FeaturedPlayers();
  add(putForward);
  const auto featured = static_cast<std::ptrdiff_t>(candidates.size());
  add(LocalPlayer().Get<AccountGuild>().friendAndGuildmateSummaries());

  for (std::size_t first = 0; first < candidates.size(); first += batchSize) {
    std::vector<std::string> ids;
    for (std::size_t i = first; i < std::min(first + batchSize, candidates.size()); ++i)
      ids.push_back(candidates[i].playerID);
    const Teams teams = co_await TeamsOf(ids);
    for (const QxPVP_PlayerFullTeam& its : teams) {
      const auto player = std::ranges::find(candidates, its.playerID, &QxAccount_PlayerSummary::playerID);
      if (its.team.heroes.empty() || player == candidates.end()) continue;
      listed.push_back({its.team, *player, player - candidates.begin() < featured});
    }
    RefreshItems(*scrollView_, listed);
  }
  scrollView_->SetIsLoading(false);
  SafeSetActive(waitingSpinner_, false);
}

}  // namespace corvane
