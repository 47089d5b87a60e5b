#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "features/guildwar/WarData.h"
#include "net/TapShieldType.h"

namespace corvane {

/// The player's access to a kind of guild war. Follows the server's messages and fires events about changes.
template <class War>
class WarManager : public FeatureManager {
 public:
  explicit WarManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  /// Null until the server has sent a war. A war that has ended stays available.
  const typename War::Data* guildWar() const { return guildWar_.get(); }
  bool IsWarActive() const { return guildWar_ != nullptr; }
  bool MaintenanceActive() const { return maintenanceActive_; }
  /// True if the war can be viewed and fought.
  bool HasGuildWarData() const { return guildWar_ && !maintenanceActive_; }

  /// Always called. The reason is a text for the player or a text key.
  using OnGuildWarLoaded = std::function<void(bool success, const std::string& failReason)>;
  void LoadGuildWar(OnGuildWarLoaded callback, TapShieldType shield);
  /// Returns seconds, or infinity if there was no message.
  double TimeSinceLastGuildWarStatusMessageReceived() const;
  /// Makes the screen ask the server again.
  void ClearLastRefreshTime() { lastMessage_.reset(); }

  engine::Color getColorForGuild(const QxGukey& guildID) const;  ///< neutral if the guild does not take part
  static engine::Color getColorForNoGuild() { return neutralColor; }

  BusyContext OccupiesItemsIn() const override { return War::busyContext; }
  bool IsItemOccupied(const QxGukey& id) const override {
    return HasGuildWarData() && TakesPart() && guildWar_->IsItemOccupied(id);
  }
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 protected:
  /// Calls the handler for pushes of the server while there is a war.
  template <class Message, class Handler>
  void OnPush(Handler handler);

  const ClientAccountData& account_;
  std::unique_ptr<typename War::Data> guildWar_;

 private:
  /// In the order of the guilds. The colours match the guilds' frames.
  static constexpr engine::Color guildColors[] = {{0xE2, 0x58, 0x4D}, {0x5A, 0xA9, 0xF0}, {0xFF, 0xC9, 0x61}};
  static constexpr engine::Color neutralColor{0xB8, 0xB0, 0xC8};

  template <class State>
  void Take(const State& state);
  /// Returns false for former members of a guild, whose heroes are free.
  bool TakesPart() const;
  void OnMajorityChanged(const typename War::MajorityChanged& change);

  bool maintenanceActive_ = false;
  std::optional<double> lastMessage_;  // time of the last message
};

class GuildWarManager final : public WarManager<FirstWar> {
 public:
  using WarManager::WarManager;
  void LocalPlayerDidLogin() override;
};

/// Loaded when the player first opens the war, not at login.
class GuildWar2Manager final : public WarManager<SecondWar> {
 public:
  using WarManager::WarManager;
  void LocalPlayerDidLogin() override;
};

}  // namespace corvane
