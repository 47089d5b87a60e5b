#include "realm/game/Player.h"

#include "foundation/Errors.h"
#include "realm/game/Link.h"
#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

std::uint64_t Mix(std::string_view text, std::uint64_t hash) {
  for (const char c : text) hash = (hash ^ static_cast<std::uint8_t>(c)) * 0x100000001b3;
  return hash;
}

}  // namespace

void Player::BeginSession(std::vector<QxLogin_ClientInfo> device) {
  account.lastClientInfo = std::exchange(device_, std::move(device));
  account.previousLastSessionStartDate = std::exchange(sessionStart_, Clock::UtcNow());
}

double Player::RateOf(const std::string& name) const {
  const auto rate = rates.find(name);
  if (rate == rates.end()) throw KeyError("The table of new players has no \"" + name + "\".");
  return rate->second;
}

void Player::Push(const QxNetMessageBase& message) {
  const auto link = link_.lock();
  if (!link) return;
  std::vector<std::uint8_t> frame;
  WriteFrame(message, frame);
  link->Send(frame);
}

void Player::After(double seconds, std::function<void(Player&)> action) {
  loop_.After(seconds, [weak = weak_from_this(), action = std::move(action)] {
    if (const auto self = weak.lock()) action(*self);
  });
}

bool Player::Pay(std::string_view currency, std::int64_t amount) {
  std::int64_t& balance = currencies[std::string(currency)];
  if (balance < amount) return false;
  balance -= amount;
  QxAccount_CurrencyUpdateMessage update;
  update.accountCurrencyData = Balances();
  Push(update);
  return true;
}

QxCurrency_Data Player::Balances() const {
  QxCurrency_Data data;
  for (const auto& [key, amount] : currencies) {
    QxCurrency_Pair& pair = data.currencyPairs.emplace_back();
    pair.currencyKey = key;
    pair.currencyAmount = amount;
  }
  return data;
}

Player& Players::OfDevice(std::string_view identity) {
  std::shared_ptr<Player>& player = players_[std::string(identity)];
  if (!player) {
    const QxGukey id(Mix(identity, 0xcbf29ce484222325), Mix(identity, 0x84222325cbf29ce4));
    player = std::make_shared<Player>(loop_, id);
    if (equip) equip(*player);
  }
  return *player;
}

std::shared_ptr<Player> Players::Find(const QxGukey& id) const {
  for (const auto& [device, player] : players_)
    if (player->id == id) return player;
  return nullptr;
}

}  // namespace corvane::realm
