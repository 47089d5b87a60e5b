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

/// A kind of guild war as the player's account knows it. It follows the server, and tells by events what has changed.
template <class War>
class WarManager : public FeatureManager {
 public:
  explicit WarManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  /// Null before the server has told of a war. One that has ended stays.
  const typename War::Data* guildWar() const { return guildWar_.get(); }
  bool IsWarActive() const { return guildWar_ != nullptr; }
  bool MaintenanceActive() const { return maintenanceActive_; }
  /// Whether the war can be fought and looked at.
  bool HasGuildWarData() const { return guildWar_ && !maintenanceActive_; }

  /// Calls back in any case. The reason is a text for the player, or the server's key of one.
  using OnGuildWarLoaded = std::function<void(bool success, const std::string& failReason)>;
  void LoadGuildWar(OnGuildWarLoaded callback, TapShieldType shield);
  /// In seconds; endless when there was none.
  double TimeSinceLastGuildWarStatusMessageReceived() const;
  /// So that the screen asks anew.
  void ClearLastRefreshTime() { lastMessage_.reset(); }

  engine::Color getColorForGuild(const QxGukey& guildID) const;  ///< nobody's for who takes no part
  static engine::Color getColorForNoGuild() { return neutralColor; }

  BusyContext OccupiesItemsIn() const override { return War::busyContext; }
  bool IsItemOccupied(const QxGukey& id) const override { return HasGuildWarData() && guildWar_->IsItemOccupied(id); }
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 protected:
  /// The handler hears what the server says unasked, and only while there is a war.
  template <class Message, class Handler>
  void OnPush(Handler handler);

  const ClientAccountData& account_;
  std::unique_ptr<typename War::Data> guildWar_;

 private:
  /// Of the guilds in their order, as their frames have them.
  static constexpr engine::Color guildColors[] = {{0xE2, 0x58, 0x4D}, {0x5A, 0xA9, 0xF0}, {0xFF, 0xC9, 0x61}};
  static constexpr engine::Color neutralColor{0xB8, 0xB0, 0xC8};

  template <class State>
  void Take(const State& state);
  void OnMajorityChanged(const typename War::MajorityChanged& change);

  bool maintenanceActive_ = false;
  std::optional<double> lastMessage_;  // when it came
};

class GuildWarManager final : public WarManager<FirstWar> {
 public:
  using WarManager::WarManager;
  void LocalPlayerDidLogin() override;
};

/// The server tells of it only who has looked at it since the login.
class GuildWar2Manager final : public WarManager<SecondWar> {
 public:
  using WarManager::WarManager;
  void LocalPlayerDidLogin() override;
};

}  // namespace corvane
