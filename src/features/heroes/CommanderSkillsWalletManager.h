#pragma once

#include <functional>
#include <unordered_map>

#include "features/heroes/CommanderSkillsManager.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"
#include "net/TapShieldType.h"

namespace corvane {

/// Commander skills of the player, which are loaded after the login, and of other players whose heroes are shown.
class CommanderSkillsWalletManager final : public IService, public Tracked {
 public:
  CommanderSkillsWalletManager();

  /// Returns null if the skills are not loaded. Valid until logout.
  const CommanderSkillsManager* GetWalletForOwner(const QxGukey& owner) const;
  const CommanderSkillsManager* GetWalletForLocalPlayer() const;

  using GetWalletDelegate = std::function<void(const CommanderSkillsManager* wallet)>;
  /// Asks the server only if the skills are not loaded yet. The callback always runs, with null after an error.
  void RequestSkillWalletForKesplayer(const QxGukey& owner, GetWalletDelegate callback = nullptr);

  /// Buys the next level. The callback runs when the server answers. `CommanderSkillsChanged` is fired once the player
  /// has the level.
  void RequestSkillUpgrade(const std::string& stat, const QxCommanderSkills_Requirement& requirement,
                           std::function<void(bool success, const QxCommanderSkills_Skill& skill)> callback = nullptr);

  void OnLogout() override { wallets_.clear(); }

 private:
  /// Loads the player's own skills, maybe during a battle.
  void LoadQuietly();
  void Load(const QxGukey& owner, GetWalletDelegate callback = nullptr, TapShieldType shield = TapShieldType::Show);
  /// Returns false if the wallet has no owner.
  bool UpdateWallet(const QxCommanderSkills_SkillWallet& wallet);

  std::unordered_map<QxGukey, CommanderSkillsManager> wallets_;
  Subscription login_;
};

}  // namespace corvane
