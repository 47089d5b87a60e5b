#pragma once

#include <functional>
#include <unordered_map>

#include "features/heroes/CommanderSkillsManager.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"

namespace corvane {

/// The commander skills of the player, which come with the login, and of other players whose heroes are met.
class CommanderSkillsWalletManager final : public IService, public Tracked {
 public:
  CommanderSkillsWalletManager();

  /// Null when they have not been loaded. Valid until the logout.
  const CommanderSkillsManager* GetWalletForOwner(const QxGukey& owner) const;
  const CommanderSkillsManager* GetWalletForLocalPlayer() const;

  using GetWalletDelegate = std::function<void(const CommanderSkillsManager* wallet)>;
  /// Asks the server once. Calls back in any case; null when it does not say.
  void RequestSkillWalletForKesplayer(const QxGukey& owner, GetWalletDelegate callback = nullptr);

  /// Buys the next level. Calls back when the server answers; `CommanderSkillsChanged` tells when the player has it.
  void RequestSkillUpgrade(const std::string& stat, const QxCommanderSkills_Requirement& requirement,
                           std::function<void(bool success, const QxCommanderSkills_Skill& skill)> callback = nullptr);

  void OnLogout() override { wallets_.clear(); }

 private:
  void Load(const QxGukey& owner, GetWalletDelegate callback = nullptr);
  /// False for a wallet that belongs to nobody.
  bool UpdateWallet(const QxCommanderSkills_SkillWallet& wallet);

  std::unordered_map<QxGukey, CommanderSkillsManager> wallets_;
  Subscription login_;
};

}  // namespace corvane
