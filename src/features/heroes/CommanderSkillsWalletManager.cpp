#include "features/heroes/CommanderSkillsWalletManager.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "features/heroes/events.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

/// Updates the stats of all heroes that the skill affects.
void TellOfChange(const QxCommanderSkills_Requirement& requirement) {
  for (const auto* heroes : {&LocalPlayer().getAllHeroes(), &LocalPlayer().getAllInactiveHeroes()})
    for (const auto& hero : *heroes)
      if (hero->IsElement(requirement.element, true) && hero->IsFaction(requirement.faction, true))
        hero->GrowthChanged();
  EventManager::Fire(CommanderSkillsChanged());
}

bool IsLocalPlayer(const QxGukey& owner) {
  return Session::Current().HasLocalPlayer() && LocalPlayer().KesplayerGukey() == owner;
}

}  // namespace

CommanderSkillsWalletManager::CommanderSkillsWalletManager()
    : login_(EventManager::Listen<PlayerDidLoginMessage>([this](const auto&) { LoadQuietly(); })) {}

const CommanderSkillsManager* CommanderSkillsWalletManager::GetWalletForOwner(const QxGukey& owner) const {
  const auto wallet = wallets_.find(owner);
  return wallet == wallets_.end() ? nullptr : &wallet->second;
}

const CommanderSkillsManager* CommanderSkillsWalletManager::GetWalletForLocalPlayer() const {
  return GetWalletForOwner(LocalPlayer().KesplayerGukey());
}

void CommanderSkillsWalletManager::RequestSkillWalletForKesplayer(const QxGukey& owner, GetWalletDelegate callback) {
  if (!callback) callback = [](const auto*) {};
  const auto* known = GetWalletForOwner(owner);
  if (known || owner.IsEmpty()) return callback(known);
  Load(owner, std::move(callback));
}

void CommanderSkillsWalletManager::LoadQuietly() { Load(LocalPlayer().KesplayerGukey(), nullptr, TapShieldType::None); }

void CommanderSkillsWalletManager::Load(const QxGukey& owner, GetWalletDelegate callback, TapShieldType shield) {
  QxAccount_CommanderSkillsWalletRequest request;
  request.playerID = owner;
  CommsManager::Instance().Request(
      // Each login loads the player's own skills, and others are shown without them.
      request, {.shield = shield, .isRepeated = true},
      Bound(this, [this, owner, shield, callback = std::move(callback)](
                      ResponseResult result, QxAccount_CommanderSkillsWalletResponse* response) {
        if (result == ResponseResult::FAILURE) {
          Logger::Error("CommanderSkillsManager got a failed QxAccount_CommanderSkillsWalletResponse",
                        Logger::LocalAndRemote, {{"failReasonStr", "timeout"}});
          if (shield == TapShieldType::None) return AskAgainLater(*this, [this] { LoadQuietly(); });
          Dialogs::Current().PresentMessage("Error", "timeout");
        }
        const bool isThere = response && response->success && UpdateWallet(response->wallet);
        if (isThere && IsLocalPlayer(owner)) TellOfChange({});
        if (callback) callback(isThere ? GetWalletForOwner(response->wallet.commanderID) : nullptr);
      }));
}

bool CommanderSkillsWalletManager::UpdateWallet(const QxCommanderSkills_SkillWallet& wallet) {
  const QxGukey& owner = wallet.commanderID;
  if (owner.IsEmpty()) return false;
  wallets_[owner].Init(wallet);
  return true;
}

void CommanderSkillsWalletManager::RequestSkillUpgrade(
    const std::string& stat, const QxCommanderSkills_Requirement& requirement,
    std::function<void(bool success, const QxCommanderSkills_Skill& skill)> callback) {
  QxAccount_CommanderSkillsUpgradeRequest request;
  request.affectedStat = stat;
  request.requirement = requirement;
  CommsManager::Instance().Request(
      request, {},
      Bound(this, [this, callback = std::move(callback)](ResponseResult result,
                                                         QxAccount_CommanderSkillsUpgradeResponse* response) {
        if (!response || !response->success) TellFailure(result, response);
        if (result == ResponseResult::FAILURE) Load(LocalPlayer().KesplayerGukey());  // the skill may be raised
        if (!response) return;
        if (response->success) {
          if (!UpdateWallet(response->wallet)) wallets_[LocalPlayer().KesplayerGukey()].UpdateSkill(response->skill);
          TellOfChange(response->skill.requirement);
        } else {
          Logger::Error("CommanderSkillsManager got a failed QxAccount_CommanderSkillsUpgradeRequest: " +
                        response->failReasonStr);
        }
        if (callback) callback(response->success, response->skill);
      }));
}

}  // namespace corvane
