/*
 * Creates battles, gives each its name and display, and advances them from the frame update until
 * they are retired. Background battles begin at once through Begin(), while a visible one is
 * registered first and begins when its stagehand is delivered. Both kinds share one list, from
 * which OnUpdate() ticks one battle per frame. A shutdown event moves a battle to a second list,
 * which keeps it alive until the next update. The manager also keeps the autoplay settings in step
 * with the stored preferences across login and logout.
 */
#include "battle/flow/MissionManager.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstanceCorvaneRaid.h"
#include "battle/flow/events.h"
#include "engine/files/Preferences.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {

namespace {

/// Returns the text key for missions that do not belong to a node of the map.
std::string_view NameKey(MissionType type) {
  switch (type) {
    case MissionType::FriendlyBattle:
      return "friendly_mission_name";
    case MissionType::Arena:
      return "arena_mission_name";
    case MissionType::GuildWarPvE:
    case MissionType::GuildWarPvP:
      return "guildwar_mission_name";
    case MissionType::GuildWar2PvE:
    case MissionType::GuildWar2PvP:
      return "guildwar2_mission_name";
    case MissionType::PathOfTheAncients:
      return "conquest_mission_name";
    case MissionType::CorvaneRaid:
      return "corvaneraid_mission_name";
    default:
      // An empty key tells SetNameAndData() to look for a name elsewhere.
      return {};
  }
}

void SetNameAndData(MissionInfo& info, std::string description) {
  info.missionDescription = std::move(description);
  // The mission type takes precedence over the map node, so an arena battle is never named after a
  // node and cannot be continued even if its ticket has a node key.
  if (const std::string_view key = NameKey(info.missionType); !key.empty()) {
    info.missionName = Localized(key);
    info.allowContinue = false;
  } else if (info.missionType == MissionType::TestBattle) {
    info.missionName = "testing mission";
  } else if (info.missionType == MissionType::Tournament) {
    // Keeps the name that the info already has.
    info.allowContinue = false;
  } else if (const Row node = GameData::Current().nodeTypesData.Find(info.getNodeKey())) {
    info.missionName = Localized(node.GetOr("title", ""));
    info.allowContinue = node.GetOr("allowContinue", false);
    // Replaces the description passed in, so for battles on a node the caller's text is not used.
    info.missionDescription = Session::Current().LocalPlayer().AccountName() + " vs " + info.missionName;
  }
}

/// Stores the player's own choice instead of temporary changes by duels and lessons.
void SaveAutoplaySettings(const MissionManager& battles) {
  engine::Preferences::SetInt("autoplay_speed", static_cast<std::int32_t>(MissionManager::defaultAutoplaySpeed));
  engine::Preferences::SetInt("autoplay_on", battles.DefaultAutoplayState == AutoplayState::Active ? 1 : 0);
}

}  // namespace

MissionManager::MissionManager()
    : step_(engine::Driver::Current().OnStep(engine::Phase::Update, [this] { OnUpdate(); })) {
  subscriptions_.push_back(
      EventManager::Listen<ShutdownMissionEvent>([this](const ShutdownMissionEvent& event) { Retire(*event.info); }));
  subscriptions_.push_back(EventManager::Listen<RequestAutoplayToggleMessage>([this](const auto&) {
    // Without a visible battle there is nothing to toggle, and the stored settings stay as they
    // are.
    if (!visible_) return;
    visible_->requestAutoplayToggleMessage();
    // Copied back after the toggle, because SaveAutoplaySettings() writes the default and not the
    // battle's own state.
    DefaultAutoplayState = visible_->autoPlayState;
    SaveAutoplaySettings(*this);
    EventManager::Fire(AutoplaySettingChangedMessage());
  }));
  subscriptions_.push_back(EventManager::Listen<RequestAutoplaySpeedShiftMessage>([this](const auto&) {
    if (!visible_) return;
    visible_->requestAutoplaySpeedShiftMessage();
    SaveAutoplaySettings(*this);
    EventManager::Fire(AutoplaySpeedSettingChangedMessage());
  }));
  subscriptions_.push_back(EventManager::Listen<PlayerDidLoginMessage>([this](const auto&) {
    defaultAutoplaySpeed = static_cast<AutoplaySpeedSettings>(engine::Preferences::GetInt("autoplay_speed", 1));
    actionCamEnabled = engine::Preferences::GetInt("actioncam_enabled", 1) == 1;
    // Only switches autoplay on. A stored 0 leaves the default, which OnLogout() has reset to Off
    // for the next player.
    if (engine::Preferences::GetInt("autoplay_on") == 1) DefaultAutoplayState = AutoplayState::Active;
  }));
}

MissionManager::~MissionManager() = default;

std::shared_ptr<MissionInfo> MissionManager::CreateMissionInfo(const MissionParams& params) {
  QxMission_MissionInfo permission;
  permission.missionName = params.missionFilename;
  permission.missionXMLString = params.missionXMLString;
  // A random ID keeps battles without a server ticket distinct, which matters because Retire()
  // finds a battle by its ticket ID.
  permission.ticket.ticket = params.ticketID.IsEmpty() ? QxGukey::NewRandom() : params.ticketID;
  permission.ticket.characterIDs = params.characterIDs;
  permission.ticket.nodeID = params.nodeID;
  permission.ticket.regionID = params.regionID;
  permission.ticket.nodeKey = params.nodeKey;
  const auto info = std::make_shared<MissionInfo>(std::move(permission), params.nodeLevel);
  // The constructor receives only the permission and the level, so the type is set afterwards. It
  // must be right before a MissionInstance is created, since that derives its rules for battles
  // between players from it.
  info->missionType = params.missionType;
  info->AddAllyTeams(params.teams);
  return info;
}

MissionManager::Battle MissionManager::SimulateCombat(std::shared_ptr<MissionInfo> info, SimulationOptions options) {
  SetNameAndData(*info, {});
  // Set in a second step because the text contains the mission name, which SetNameAndData() has
  // just chosen.
  info->missionDescription =
      Localized("missiondesc_autobattle", {Session::Current().LocalPlayer().AccountName(), info->missionName});
  // Takes only the callback out of the options. The attack order and the recording flags are still
  // intact for Begin().
  const auto battle = std::make_shared<MissionInstance>(std::move(info), true, std::move(options.resultCallback));
  Begin(battle, std::move(options));
  return battle;
}

MissionManager::Battle MissionManager::SimulateCorvaneRaid(const MissionParams& params,
                                                           const QxCorvaneRaid_RaidBoss& boss, const Row& floor,
                                                           SimulationOptions options) {
  const auto info = CreateMissionInfo(params);
  // Overrides the type from the parameters before the name is chosen, so that the raid's text key
  // applies.
  info->missionType = MissionType::CorvaneRaid;
  SetNameAndData(*info, Localized("missiondesc_corvaneraid",
                                  {Session::Current().LocalPlayer().AccountName(),
                                   Localized("corvane_raid_boss_raid_floor", {floor.GetOr("raid_floor", 0)})}));
  const auto battle =
      std::make_shared<MissionInstanceCorvaneRaid>(info, boss, std::move(options.resultCallback), floor);
  Begin(battle, std::move(options));
  return battle;
}

void MissionManager::Begin(const Battle& battle, SimulationOptions options) {
  battle->lastStageAttackOrder = std::move(options.lastStageAttackOrder);
  // Without a recorder the battle keeps the stagehand from its constructor. A recorder has to be
  // in place before beginMission() so that it is there from the first step.
  if (auto recorder =
          BattleHost::Current().Recorder(battle->missionInfo, options.forceReplaySave, options.limitsReplaySize))
    battle->stagehand = std::move(recorder);
  instances_.push_back(battle);
  battle->beginMission();
}

MissionManager::Battle MissionManager::BeginVisualizedCombat(std::shared_ptr<MissionInfo> info, ShownOptions options) {
  // The check comes before the info is changed or moved, so a refused call leaves the caller's
  // info untouched.
  if (visible_) {
    Logger::Error("BeginCombat() called with visualize = true but we are already visualizing an instance!");
    return nullptr;
  }
  SetNameAndData(*info, std::move(options.missionDescription));
  const auto battle = std::make_shared<MissionInstance>(std::move(info), false);
  battle->lastStageAttackOrder = std::move(options.lastStageAttackOrder);
  battle->autoPlayState = AutoplayState::Off;
  battle->visualizerAttached = true;
  visible_ = battle;
  instances_.push_back(battle);
  // The battle begins only when the callback brings the stagehand, as its first steps already need
  // the display. The callback holds a raw pointer and so does not keep the battle alive; the two
  // lists and the returned pointer do that.
  BattleHost::Current().ShowBattle(
      battle,
      Bound(battle.get(), [battle = battle.get(), options = std::move(options)](std::shared_ptr<Stagehand> stagehand) {
        battle->stagehand = std::move(stagehand);
        battle->beginMission(options.characterHealthFractions, options.enemyHealthFractions);
      }));
  return battle;
}

void MissionManager::OnUpdate() {
  // No tick is running at this point, so battles retired since the last update can be released.
  retired_.clear();
  if (instances_.empty()) return;
  // With three battles the index runs 0, 1, 2 and then wraps from 3 to 0. The check also covers a
  // list that has shrunk since the last frame.
  if (next_ >= instances_.size()) next_ = 0;
  // A copy, not a reference, because the tick can lead to Retire(), which erases the element from
  // the vector.
  const Battle battle = instances_[next_++];
  battle->tick();
}

void MissionManager::Retire(const MissionInfo& info) {
  const auto isIt = [&info](const Battle& battle) { return battle->missionInfo->ticketID() == info.ticketID(); };
  const auto found = std::find_if(instances_.begin(), instances_.end(), isIt);
  if (found == instances_.end())
    return Logger::Error("MissionManager: Got ShutdownMissionEvent for a mission we don't have a ticket for",
                         Logger::LocalAndRemote);
  // Copied before erase() destroys the list's own pointer.
  const Battle battle = *found;
  instances_.erase(found);
  retired_.push_back(battle);
  // Frees the screen, so that BeginVisualizedCombat() accepts another battle.
  if (visible_ == battle) visible_ = nullptr;
  // Comes last, so that anything reacting to the shutdown finds the battle already out of the
  // active list.
  battle->Shutdown();
}

void MissionManager::Stop() {
  visible_ = nullptr;
  // Shutdown() must not lead to a change of instances_ here, as that would invalidate the loop.
  // The battles are then parked in retired_ and not freed, since Stop() may be called from within
  // a tick.
  for (const Battle& battle : instances_) battle->Shutdown();
  retired_.insert(retired_.end(), instances_.begin(), instances_.end());
  instances_.clear();
}

void MissionManager::OnLogout() {
  // Resets only the values in memory. The stored preferences remain and are read again at the next
  // login.
  DefaultAutoplayState = AutoplayState::Off;
  defaultAutoplaySpeed = AutoplaySpeedSettings::Normal;
  actionCamEnabled = true;
  Stop();
}

}  // namespace corvane
