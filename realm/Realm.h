#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "realm/WebServices.h"
#include "realm/WorldFile.h"
#include "realm/chat/ChatServer.h"
#include "realm/game/GameServer.h"
#include "realm/web/Loop.h"

namespace corvane::realm {

/// Replaces all servers of the client: launch service, game server, content network, chat, log and telemetry services.
/// It only listens on an address of this machine. Without a world file it forgets everything at its end.
///
///   Realm realm;
///   ... the client launches through realm.LaunchRoot() ...
///   realm.Disturb({.kind = Fault::Kind::Drop, .request = &QxPerformance_PingRequest::Class});
///
/// It runs on its own thread. The functions here wait for that thread, which also calls all handlers and actions.
class Realm {
 public:
  struct Options {
    std::string address = {};            ///< 127.x.x.x; if empty, the first free one of 127.0.1.x
    std::filesystem::path content = {};  ///< folder of the content bundles to serve
    std::string newPlayer = {};          ///< the JSON table for the start of new players; empty for the built-in one
    std::filesystem::path world = {};    ///< the file that stores the world between runs; empty for none
  };
  Realm() : Realm(Options()) {}
  explicit Realm(Options options);
  ~Realm();

  const std::string& Address() const { return address_; }
  /// Addresses for the client's settings. Each ends with a slash.
  std::string LaunchRoot() const { return web_->Root() + "/launch/"; }
  std::string LogRoot() const { return web_->Root() + "/bulk/"; }
  std::string TelemetryRoot() const { return web_->Root() + "/telemetry/"; }
  /// True if players must read the system message, because they start a new game although they have a saved one.
  bool HasTrouble() const { return world_.Trouble(); }
  /// A page that returns the caller's address.
  std::string AddressPage() const { return web_->Root() + "/address"; }

  // --- game server; see GameServer ---
  template <class Request, class Handler>
  void On(Handler handler) {
    loop_.Do([&] { game_->On<Request>(std::move(handler)); });
  }
  void Disturb(Fault fault) {
    loop_.Do([&] { game_->Disturb(std::move(fault)); });
  }
  std::size_t Calm() {
    return loop_.Do([&] { return game_->Calm(); });
  }
  /// See `GameServer::onAsked`.
  void OnAsked(std::function<void(const MessageClass& request, Player& player)> hear) {
    loop_.Do([&] { game_->onAsked = std::move(hear); });
  }
  void Push(const QxNetMessageBase& message) {
    loop_.Do([&] { game_->Push(message); });
  }
  void PushBytes(std::span<const std::uint8_t> bytes) {
    loop_.Do([&] { game_->PushBytes(bytes); });
  }
  void HangUp() {
    loop_.Do([&] { game_->HangUp(); });
  }
  /// Calls `action` with the players.
  template <class Action>
  auto WithPlayers(Action action) {
    return loop_.Do([&] { return action(players_); });
  }

  /// Calls `action` with the chat server.
  template <class Action>
  auto WithChat(Action action) {
    return loop_.Do([&] { return action(*chat_); });
  }

  // --- web services ---
  /// `edit` can change every launch reply.
  void EditLaunch(std::function<void(JsonObject& reply)> edit) {
    loop_.Do([&] { web_->editLaunch = std::move(edit); });
  }
  /// Delays launches ("/launch/") or a bundle. Without seconds, all are on time again.
  void DelayWeb(const std::string& path, double seconds = 0) {
    loop_.Do([&] { web_->late = {path, seconds}; });
  }
  void FailReplays(int times) {
    loop_.Do([&] { web_->replayFaults = times; });
  }
  /// Returns everything posted to paths that start with `path`, oldest first: "/bulk/" for log records, "/telemetry/"
  /// for events.
  std::vector<std::string> Posted(std::string_view path);

 private:
  void Open(const std::string& address, const std::filesystem::path& content);
  void SaveNowAndThen();
  /// Tells players if the world can no longer be saved.
  void Save();

  Loop loop_;
  const Content content_;
  WorldFile world_;
  Players players_;
  std::string address_;
  Socket probe_;
  std::unique_ptr<GameServer> game_;
  std::unique_ptr<WebServices> web_;
  std::unique_ptr<ChatServer> chat_;
};

}  // namespace corvane::realm
