#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "gamedata/GameData.h"
#include "protocol/store.h"
#include "realm/game/GameServer.h"

namespace corvane::month {

/// A player's account on the realm, with statistics of gains, shortages and progress.
class Account {
 public:
  Account(realm::GameServer& server, realm::Player& player) : player(player), data(player.Data()), server_(server) {}

  realm::Player& player;
  const GameData& data;

  /// Returns null if the realm refuses. Counts refusals due to missing resources.
  template <class Request, class Response = typename Request::Response>
  std::unique_ptr<Response> Ask(const Request& request, const std::string& wish = {}) {
    const auto before = player.currencies;
    auto answer = server_.Ask(player, request);
    for (const auto& [key, now] : player.currencies) {
      const auto had = before.find(key);
      earned[key] += std::max<std::int64_t>(0, now - (had == before.end() ? 0 : had->second));
    }
    if (!wish.empty() && answer->failReasonStr == "store_insufficient_currency") ++lacking[wish];
    if (!answer->failReasonStr.empty()) return nullptr;
    return std::unique_ptr<Response>(static_cast<Response*>(answer.release()));
  }
  bool Buy(const std::string& offer, const std::string& wish = {}) {
    QxStore_PurchaseOfferRequest buy;
    buy.offerID = offer;
    return Ask(buy, wish) != nullptr;
  }

  void Reach(const std::string& goal) {
    if (std::ranges::count(reached, goal, &std::pair<std::string, int>::first) == 0) reached.emplace_back(goal, day);
  }

  int day = 0;
  int steps = 0;  ///< progress: nodes won for the first time, heroes evolved or ascended
  std::vector<std::pair<std::string, int>> reached;
  std::map<std::string, int> lacking;
  std::map<std::string, std::int64_t> earned;

 private:
  realm::GameServer& server_;
};

}  // namespace corvane::month
