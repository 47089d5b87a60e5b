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

/// Stands in for everything the client talks to: launch service, game server, content network, chat, log and
/// telemetry services. It listens on an address of this machine alone. Without a file for its world it forgets
/// everything when it ends.
///
///   Realm realm;
///   ... the client launches through realm.LaunchRoot() ...
///   realm.Disturb({.kind = Fault::Kind::Drop, .request = &QxPerformance_PingRequest::Class});
///
/// It runs on a thread of its own; what is called here waits for it. Handlers and actions run on that thread.
class Realm {
 public:
  struct Options {
    std::string address = {};            ///< 127.x.x.x; the first free one of 127.0.1.x when empty
    std::filesystem::path content = {};  ///< folder of the content bundles to serve
    std::string newPlayer = {};          ///< the JSON table of what everybody begins with; empty: a built-in one
    std::filesystem::path world = {};    ///< the file that keeps the world from run to run, if any
  };
  Realm() : Realm(Options()) {}
  explicit Realm(Options options);
  ~Realm();

  const std::string& Address() const { return address_; }
  /// What the client's settings need, each with a slash at the end.
  std::string LaunchRoot() const { return web_->Root() + "/launch/"; }
  std::string LogRoot() const { return web_->Root() + "/bulk/"; }
  std::string TelemetryRoot() const { return web_->Root() + "/telemetry/"; }
  /// Whether players must read the system message: they begin anew although they have a saved game.
  bool HasTrouble() const { return world_.Trouble(); }
  /// A page that tells clients their address.
  std::string AddressPage() const { return web_->Root() + "/address"; }

  // --- the game server; see GameServer for each ---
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
  /// Looks at the players or changes them.
  template <class Action>
  auto WithPlayers(Action action) {
    return loop_.Do([&] { return action(players_); });
  }

  /// Looks at the chat, speaks in it or disturbs it.
  template <class Action>
  auto WithChat(Action action) {
    return loop_.Do([&] { return action(*chat_); });
  }

  // --- the web ---
  /// Has the last word on every launch reply.
  void EditLaunch(std::function<void(JsonObject& reply)> edit) {
    loop_.Do([&] { web_->editLaunch = std::move(edit); });
  }
  void FailReplays(int times) {
    loop_.Do([&] { web_->replayFaults = times; });
  }
  /// The bodies posted to paths that begin so, oldest first: "/bulk/" for log records, "/telemetry/" for events.
  std::vector<std::string> Posted(std::string_view path);

 private:
  void Open(const std::string& address, const std::filesystem::path& content);
  void SaveNowAndThen();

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
