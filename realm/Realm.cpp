#include "realm/Realm.h"

#include <poll.h>

#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "realm/Ports.h"
#include "realm/answers/Answers.h"

namespace corvane::realm {

constexpr double secondsBetweenSaves = 10;

Realm::Realm(Options options)
    : content_(options.content),
      world_(std::move(options.world)),
      players_(loop_, content_, NewPlayer(options.newPlayer), world_.Read()) {
  Save();  // finds a full disk before anybody plays
  if (!options.address.empty()) Open(options.address, options.content);
  for (int last = 1; !game_; ++last) {
    try {
      Open("127.0.1." + std::to_string(last), options.content);
    } catch (const PortTaken&) {
      if (last == 254) throw;  // another realm uses this address; try the next one
    }
  }
}

Realm::~Realm() {
  loop_.Stop();
  if (world_.IsKept()) Logger::Guard([this] { world_.Write(players_.World()); });
}

void Realm::SaveNowAndThen() {
  loop_.After(secondsBetweenSaves, [this, clock = Clock::UtcNow()] {
    game_->GoOnFrom(clock);
    SaveNowAndThen();
    Save();
  });
}

void Realm::Save() {
  if (world_.IsKept()) Logger::Guard([this] { world_.Write(players_.World()); });
  const Announcement* trouble = world_.Trouble();
  if (!trouble || trouble->english == players_.announcement.english) return;
  players_.announcement = *trouble;
  if (game_) TellAnnouncement(players_);
}

void Realm::Open(const std::string& address, const std::filesystem::path& content) {
  loop_.Do([&] {
    Socket probe = ListenTcp(address, ProbePort);
    auto game = std::make_unique<GameServer>(loop_, players_, address, GamePort);
    auto web = std::make_unique<WebServices>(loop_, players_, address, WebPort, content, world_.Replays());
    auto chat = std::make_unique<ChatServer>(loop_, players_, address, ChatPort);

    address_ = address;
    probe_ = std::move(probe);
    game_ = std::move(game);
    web_ = std::move(web);
    chat_ = std::move(chat);
    game_->GoOnFrom(world_.LastWritten());
    AnswerAll(*game_);
    if (world_.IsKept()) SaveNowAndThen();
    players_.saveNow = [this] { Save(); };
    game_->Open();
    chat_->Open();
    loop_.Watch(probe_.Handle(), POLLIN, [this](short) {
      while (Accept(probe_)) {
        // clients only measure how long a connection takes
      }
    });
  });
}

std::vector<std::string> Realm::Posted(std::string_view path) {
  return loop_.Do([&] {
    std::vector<std::string> bodies;
    for (const auto& [where, body] : web_->posted)
      if (where.starts_with(path)) bodies.push_back(body);
    return bodies;
  });
}

}  // namespace corvane::realm
