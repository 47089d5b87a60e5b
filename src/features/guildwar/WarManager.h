#pragma once

#include <array>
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

  /// In the order in which the guilds take part.
  void SetColors(std::array<engine::Color, 3> guilds, engine::Color neutral) { colors_ = guilds, neutral_ = neutral; }
  engine::Color getColorForGuild(const QxGukey& guildID) const;  ///< nobody's for who takes no part
  engine::Color getColorForNoGuild() const { return neutral_; }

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
  template <class State>
  void Take(const State& state);
  void OnMajorityChanged(const typename War::MajorityChanged& change);

  bool maintenanceActive_ = false;
  std::optional<double> lastMessage_;  // when it came
  std::array<engine::Color, 3> colors_;
  engine::Color neutral_;
};

class GuildWarManager final : public WarManager<FirstWar> {
 public:
  using WarManager::WarManager;
  void LocalPlayerDidLogin() override;
};

}  // namespace corvane
