#include "realm/game/Vouchers.h"

#include <algorithm>

#include "foundation/Clock.h"
#include "gamedata/GameData.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/Players.h"
#include "realm/game/Seasons.h"

namespace corvane::realm {

static bool IsFestivalOn(const Player& player, const std::string& festival) {
  const Row row = player.Data().festivalsData.Find(festival);
  return row && IsOpen(row.GetOr("timespan", ""), Now());
}

/// Deletes expired vouchers. The time of letters that came while the player was away begins now. Earlier versions kept
/// purchases for only a month: even expired ones now stay as long as new ones, because the player paid for them.
static void DeleteExpired(Player& player) {
  auto& vouchers = player.Of<Vouchers>();
  for (Voucher& voucher : vouchers) {
    const bool isBought = !voucher.record.offerDisplayID.empty();
    DateTime& end = voucher.record.expirationTime;
    if (isBought && end < Now() + TimeSpan::FromDays(365)) end = Now() + purchasesStay;
    if (!isBought) end = std::min(end, Now() + lettersStay);
  }
  std::erase_if(vouchers, [](const Voucher& voucher) { return voucher.record.expirationTime < Now(); });
}

void AnswerVouchers(GameServer& server) {
  server.On<QxVoucher_VoucherDataRequest>([&players = server.GetPlayers()](const auto&, Player& player) {
    DeleteExpired(player);
    for (const Voucher& voucher : player.Of<Vouchers>()) {
      QxVoucher_UpdateMessage news;
      news.voucher = voucher.record;
      player.Push(news);
    }
    RewardPlaces(players, player);  // for weeks that ended while the player was offline
    return QxVoucher_VoucherDataResponse();
  });
  server.On<QxVoucher_RedeemRequest>([](const QxVoucher_RedeemRequest& ask, Player& player) {
    auto& kept = player.Of<Vouchers>();
    const auto find = [&](const QxGukey& id) {
      return std::ranges::find(kept, id, [](const Voucher& voucher) { return voucher.record.uniqueID; });
    };
    for (const QxGukey& id : ask.uniqueIDs)
      if (find(id) == kept.end()) throw Refusal("giftbox_claim_error_message");
    QxVoucher_RedeemResponse answer;
    for (const QxGukey& id : ask.uniqueIDs) {
      const auto found = find(id);
      if (found == kept.end()) continue;  // listed twice
      if (!found->waitsFor.empty() && !IsFestivalOn(player, found->waitsFor)) {
        answer.currentlyUnredeemableVouchers.push_back(found->waitsFor);
        answer.uniqueIDs.push_back(id);
        continue;
      }
      const Voucher voucher = *found;
      kept.erase(found);
      answer.uniqueIDs.push_back(OpenVoucher(player, voucher));
    }
    return answer;
  });
}

}  // namespace corvane::realm
