/*
 * Sends the local player's guild requests to the server and tells the outcome in dialogs. Leaving,
 * disbanding and answering a request to join go through AskFirst, which wants a confirmation
 * before it sends; the other requests go out at once. The handlers tell a null response, which
 * leaves the outcome open, from a response without success. Local guild data is removed, edited or
 * reloaded through AccountGuild only once the request has ended.
 */
#include "features/guilds/GuildActions.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guilds/events.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GuildLookups.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Returns the text key for a reason, or the general one if the reason has no text.
std::string JoinRefusal(std::string_view reason) {
  // Only these reasons have a text of their own, so a further one must be added here together with
  // its text. "guildFull" gives "guild_join_request_failure_message_guildFull".
  constexpr std::string_view known[] = {"guildFull", "alreadyMember"};
  const std::string general = "guild_join_request_failure_message";
  return std::ranges::count(known, reason) > 0 ? general + "_" + std::string(reason) : general;
}

// The outcome becomes part of the text keys: "success" gives "guild_join_request_success_title".
// An empty message falls back to the outcome's own message key.
void TellOfRequest(const std::string& outcome, const std::string& message = "") {
  const std::string key = "guild_join_request_" + outcome;
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = key + "_title",
                                                   .message = message.empty() ? key + "_message" : message,
                                                   .confirmButtonTitle = key + "_confirm_button"});
}

void TellWhyNotCreated(std::string_view reason) {
  // Starts with the general texts and replaces those that can be more exact. Only an unavailable
  // name changes the title as well; an unknown reason keeps all the general texts.
  BasicDialogContent content{.title = "guild_create_failure_title",
                             .message = "guild_create_failure_message",
                             .confirmButtonTitle = "guild_create_failure_confirm_button"};
  if (reason == QxGuild_ErrorConstants::NAME_UNAVAILABLE) {
    content.title = "guild_create_failure_name_unavailable_title";
    content.message = "guild_create_failure_name_unavailable_message";
  } else if (reason == QxGuild_ErrorConstants::MOTTO_UNAVAILABLE) {
    content.message = "guild_create_failure_motto_unavailable_message";
  } else if (reason == QxGuild_ErrorConstants::ANNOUNCEMENT_UNAVAILABLE) {
    content.message = "guild_create_failure_announcement_unavailable_message";
  }
  BasicDialogPresenter::PresentDefaultBasicDialog(std::move(content));
}

void EnterNewGuild() {
  // The dialogs go first, so that none is left on top of the guild screen.
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PushScreenWithKey("GuildMain");
}

/// Asks for confirmation and sends the request. The dialog stays open without buttons until the answer arrives.
template <class Request, class Answered>
void AskFirst(BasicDialogContent question, Request request, Answered answered) {
  question.showsCancelButton = true;
  BasicDialogPresenter::PresentDefaultBasicDialog(std::move(question), [=](BasicDialogController& dialog) {
    // The dialog is closed by hand instead, on cancelling or when the answer arrives.
    dialog.DismissAutomatically = false;
    const engine::Ref<BasicDialogController> shown(&dialog);
    const auto close = [shown] {
      // The dialog may be gone by the time the answer arrives, so the reference is tested first.
      if (shown) ScreenDirector::Director().Close(*shown);
    };
    dialog.onCancelled = close;
    dialog.onConfirmed = [=] {
      // From here on the player can neither confirm twice nor cancel a request that is already on
      // its way. The divider click and the cancel callback are switched off for the same reason.
      SafeSetActive(shown->ConfirmButton, false);
      SafeSetActive(shown->CancelButton, false);
      shown->CancelOnDialogDividerClick = false;
      shown->onCancelled = nullptr;
      NullSafeSetTextFromLoc(shown->DialogMessage, "Processing Request...");
      // The captured request is const inside this lambda, so a copy of it is sent.
      CommsManager::Instance().Request(Request(request), {}, [=](ResponseResult, typename Request::Response* response) {
        // The question closes before the outcome is handled, so that the handler can open its own
        // dialogs or replace the screen without this one in the way.
        close();
        answered(response);
      });
    };
  });
}

void TellOfGift(const std::string& offerID, const QxGuild_DoContributionResponse& response) {
  using Kind = GuildNews::Kind;
  const std::int32_t level = GuildLevelForXP(response.guildXPTotal);
  // Levels are compared rather than XP, so a gift that stays within a level fires nothing. A gift
  // that lifts the guild from level 3 to 5 fires one event, with 5.
  if (level > GuildLevelForXP(response.prevGuildXPTotal))
    EventManager::Fire(GuildNews(Kind::LevelReached, {}, {}, level));
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID, true);
  const auto isGems = [](const QxCurrency_Pair& pair) {
    return pair.currencyKey == "hard_currency" && pair.currencyAmount > 0;
  };
  // An offer that is no longer found, is free or costs another currency fires no news about gems.
  if (offer && std::ranges::any_of(offer->price.currencyPairs, isGems)) EventManager::Fire(GuildNews(Kind::GemsGiven));
}

/// Shows the quest for joining a guild, if it is active. Closes the search dialog, which would cover it.
void TellOfQuest() {
  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey("side_guild_join");
  using enum QuestInstanceState;
  // A quest that is already completed still counts here, so it is shown as well.
  if (!quest || (quest->state != NewlyActive && quest->state != Active && quest->state != Completed)) return;
  ScreenDirector::Director().PopAllDialogs();
  StoryQuestSummaryDialog::PushQuestDialog(quest);
}

/// Removes the guild data and returns to the outpost.
void GoOnWithout(const BasicDialogContent& farewell) {
  // The data goes before the outpost opens, so that the new screen finds no guild any more. The
  // farewell is handed over as a callback, because the old screen is still in place at this point.
  LocalPlayer().Get<AccountGuild>().removeGuildData();
  ScreenDirector::Director().ReplaceRootScreenWithKey(
      "Outpost", [farewell] { BasicDialogPresenter::PresentDefaultBasicDialog(farewell); });
}

}  // namespace

void GuildActions::Contribute(const std::string& offerID, std::function<void()> onDone) {
  QxGuild_DoContributionRequest request;
  request.contributionOfferID = offerID;
  // Every branch ends in onDone, with or without a response, so the caller must not take it as a
  // sign of success. It runs last, after any dialog has been requested.
  const auto take = [offerID, onDone = std::move(onDone)](ResponseResult result,
                                                          QxGuild_DoContributionResponse* response) {
    if (!response) {
      Logger::Log("guild contrib failure timeout");
      // The login restores a lost connection.
      if (result == ResponseResult::FAILURE) Dialogs::Current().PresentBasicConnectionErrorDialog("");
    } else if (!response->success) {
      Logger::Log("guild contrib failure");
      TellFailure(result, response);
    } else {
      // Comes before the offers are requested again, so that the price is looked up in the offers
      // as they were when the player contributed.
      TellOfGift(offerID, *response);
      LocalPlayer().Get<StoreManager>().RequestOffers();
      // The reward dialog takes a reward definition, so each received item is turned into a
      // currency pair. A quantity of 5 becomes an amount of 5 under the same key.
      QxReward_RewardDefinition thanks;
      for (const QxItem_ItemDefinition& item : response->items) {
        QxCurrency_Pair& pair = thanks.currencyAwarded.emplace_back();
        pair.currencyKey = item.currencyKey;
        pair.currencyAmount = item.quantity;
      }
      ScreenDirector::Director().PushDialogWithKey("ItemRewardDialog", [thanks](ItemRewardDialog& dialog) {
        dialog.show(thanks, ItemRewardDialogStyle::Voucher);
      });
    }
    onDone();
  };
  CommsManager::Instance().Request(std::move(request), {}, take);
}

void GuildActions::AnswerRequest(const QxAccount_PlayerSummary& asker, bool accept) {
  const std::string texts = accept ? "guild_join_request_accept" : "guild_join_request_reject";
  QxGuild_ManageGuildRequestsRequest request;
  request.playerIDs = {asker.playerID};
  request.accept = accept;
  // The ID and the name are copied, because asker is a reference and may be gone before the player
  // confirms and the server answers.
  const auto take = [texts, accept, asked = asker.playerID,
                     name = asker.accountName](QxGuild_ManageGuildRequestsResponse* response) {
    // Fetched when the answer arrives and not captured earlier, since the guild data may be
    // reloaded or removed in the meantime. If it is null, the members are not updated, but the
    // request is still removed.
    PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
    if (!response || !response->success) {
      // When accepting, a refusal leads to "guild_join_request_accept_failure_title" and a missing
      // answer to "guild_join_request_accept_failure_timeout_title". A full guild uses the message
      // that joining players get.
      const std::string failure = texts + (response ? "_failure" : "_failure_timeout");
      const bool isFull = response && response->failReasonStr == "guildFull";
      return Dialogs::Current().PresentMessage(failure + "_title",
                                               isFull ? JoinRefusal("guildFull") : failure + "_message");
    }
    for (const std::string& id : response->playerIDsAffected) {
      // Only accepted players whom the server names as affected are added. Those already in the
      // list are skipped, so that nobody appears twice.
      if (!accept || !guild || guild->FindMember(id)) continue;
      QxGuildMembership& member = guild->members.emplace_back();
      member.playerID = id;
      member.guildID = guild->guildID.ToString();
      member.grade = convertToString(QxGuild_Grade::member);
      GlobalDataCache::removePlayerSummary(id);  // the cached summary has the old guild
      EventManager::Fire(GuildNews(GuildNews::Kind::MemberAccepted, name, id));
    }
    // If another officer answered first, nobody is affected, but the request is gone as well.
    LocalPlayer().Get<AccountGuild>().RemoveGuildRequest(asked);
    EventManager::Fire(RemoveGuildRequestsEvent({asked}));
  };
  AskFirst({.title = texts + "_confirm_title",
            .message = Localized(texts + "_confirm_message", {AsTyped(asker.accountName)})},
           std::move(request), take);
}

void GuildActions::Leave() {
  QxGuild_RemoveGuildMembersRequest request;
  // Leaving is sent as the removal of a single member, the local player.
  request.playerIDs = {LocalPlayer().KesplayerGukey().ToString()};
  AskFirst({.title = "guild_leave_confirm_title", .message = "guild_leave_confirm_message"}, std::move(request),
           [](const QxGuild_RemoveGuildMembersResponse* response) {
             // Without a confirmed success the guild data stays, since the player may still be a
             // member.
             if (!response)
               return Dialogs::Current().PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
             if (!response->success) return Dialogs::Current().PresentMessage("refusal_title", response->failReasonStr);
             GoOnWithout({.title = "guild_leave_success_title", .message = "guild_leave_success_message"});
           });
}

void GuildActions::Disband() {
  AskFirst({.title = "guild_disband_confirm_title",
            .message = "guild_disband_confirm_message",
            .confirmButtonTitle = "guild_disband_confirm_confirm_button",
            .cancelButtonTitle = "guild_disband_confirm_cancel_button"},
           QxGuild_DisbandGuildRequest(), [](const QxGuild_DisbandGuildResponse* response) {
             // One base key serves the title, message and button, so each of the three outcomes
             // needs all three texts. A missing answer, for example, uses
             // "guild_disband_failure_timeout_title".
             const std::string key = !response           ? "guild_disband_failure_timeout"
                                     : response->success ? "guild_disband_success"
                                                         : "guild_disband_failure";
             const BasicDialogContent outcome{
                 .title = key + "_title", .message = key + "_message", .confirmButtonTitle = key + "_confirm_button"};
             // On success the dialog is left to GoOnWithout, which shows it with the outpost.
             // Shown here, it would belong to the screen being replaced.
             if (response && response->success) return GoOnWithout(outcome);
             BasicDialogPresenter::PresentDefaultBasicDialog(outcome);
             // The guild may have been disbanded.
             if (!response) LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
           });
}

void GuildActions::Join(const std::string& guildID) {
  QxGuild_AutoJoinGuildRequest request;
  request.guildID = guildID;
  const auto take = [](ResponseResult result, QxGuild_AutoJoinGuildResponse* response) {
    if (result == ResponseResult::CANCELLED) return;  // the guild is loaded at the next login
    // The player may have joined even if the answer was lost.
    const std::string outcome = !response ? "failure_timeout" : response->success ? "" : "failure";
    // Only a refusal has a response to read a reason from. After a timeout the message stays
    // empty, and TellOfRequest uses the general one for that outcome.
    const std::string message = outcome == "failure" ? JoinRefusal(response->failReasonStr) : "";
    // The reloaded data decides, not the answer: if the player has a guild now, the join counts as
    // done, even after a timeout or a refusal such as "alreadyMember". A failure is told only if
    // there is still no guild.
    LocalPlayer().Get<AccountGuild>().reloadGuildInformation([outcome, message](bool) {
      if (LocalPlayer().Get<AccountGuild>().HasGuild()) return TellOfQuest();
      if (!outcome.empty()) TellOfRequest(outcome, message);
    });
  };
  CommsManager::Instance().Request(std::move(request), {}, take);
}

void GuildActions::AskToJoin(const std::string& guildID, std::function<void()> onAsked) {
  QxGuild_JoinGuildRequest request;
  request.guildID = guildID;
  const auto take = [guildID, onAsked = std::move(onAsked)](ResponseResult, QxGuild_JoinGuildResponse* response) {
    if (!response) {
      Logger::Log("guild join request failed timeout");
      TellOfRequest("failure_timeout");
    } else if (response->success) {
      Logger::Log("guild join request success");
      // Noted before onAsked runs, so that a caller who redraws its list there already finds the
      // guild among those asked. Unlike onDone in Contribute, onAsked runs only on success.
      LocalPlayer().Get<AccountGuild>().askedGuilds.insert(guildID);
      onAsked();
      TellOfRequest("success");
    } else {
      Logger::Log("guild join request failed");
      TellOfRequest("failure", JoinRefusal(response->failReasonStr));
    }
  };
  CommsManager::Instance().Request(std::move(request), {}, take);
}

bool GuildActions::CheckName(const std::string& name) {
  // The search finds nothing in an empty name or in one made of spaces, so both are refused.
  // Spaces around other characters are accepted, and the name is not trimmed.
  if (name.find_first_not_of(' ') != std::string::npos) return true;
  TellPlayer("guild_create_empty_name_title", "guild_create_empty_name_message");
  return false;
}

void GuildActions::Create(QxGuild_CreateGuildRequest request) {
  const auto take = [](ResponseResult result, QxGuild_CreateGuildResponse* response) {
    // Tested before the null check, so that a cancelled request without a response gets its own
    // message instead of the general connection error.
    if (result == ResponseResult::CANCELLED) return TellPlayer("connection_lost_title", "guild_create_unclear_message");
    if (!response) {
      Logger::Log("create guild failure timeout");
      return Dialogs::Current().PresentBasicConnectionErrorDialog("");
    }
    if (!response->success) return TellWhyNotCreated(response->failReasonStr);
    ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
    // The callback keeps its own copy of the hold, so the shield outlasts this function until the
    // reload has ended. It is released before any dialog opens, and the lambda is mutable for that
    // reset.
    LocalPlayer().Get<AccountGuild>().reloadGuildInformation([waiting](bool success) mutable {
      waiting.reset();
      // The guild exists, but is only loaded at the next login.
      if (!success) return Dialogs::Current().PresentBasicConnectionErrorDialog("");
      // The guild screen opens only when the player confirms, and by then the guild data has been
      // loaded.
      BasicDialogPresenter::PresentDefaultBasicDialog({.title = "guild_create_success_title",
                                                       .message = "guild_create_success_message",
                                                       .onConfirmed = EnterNewGuild,
                                                       .confirmButtonTitle = "guild_create_success_confirm_button"});
    });
  };
  CommsManager::Instance().Request(std::move(request), {}, take);
}

}  // namespace corvane
