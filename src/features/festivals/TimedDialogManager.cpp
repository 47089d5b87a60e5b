/*
 * Picks a scheduled dialog and shows it when a main screen asks. Login subscribes to the server's
 * list and then requests it; a status message replaces the list. TriggerNextDialog checks the
 * global switches and the interval, then walks the list in a circle from the last position,
 * testing dialogs with CanTriggerDialog and handing them to ShowDialog until one reports success.
 * When a dialog appears, NoteShown restarts the interval and informs the server; except for bundle
 * offers, the position moves too.
 */
#include "features/festivals/TimedDialogManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "features/festivals/EventActions.h"
#include "features/festivals/EventDialog.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "features/rewards/CalendarDialogs.h"
#include "features/store/DualStoreScreenController.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "services/Telemetry.h"
#include "session/BuildConfig.h"
#include "ui/screens/PopUpManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using OnShown = std::function<void()>;

Row RowOf(const std::string& dialogID) { return GameData::Current().timedDialogsData.Find(dialogID); }

/// Takes "offer" or "offer|category". The category is the part of the store that the dialog leads to.
bool ShowBundleOffer(const std::string& param, const OnShown& shown) {
  const auto& store = LocalPlayer().Get<StoreManager>();
  const auto parts = SplitAll(param, '|');
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(parts[0]);
  // An unknown offer, or one with no redeems left, counts as nothing to show, so TriggerNextDialog
  // goes on to the next dialog.
  if (!offer || store.GetRedeemsRemainingForLimitedOffer(parts[0]) < 1) return false;
  shown();
  // The text "pack|gems" leads to "worldmap|store|gems" on confirmation, while "pack" alone leads
  // to "worldmap|store|limited".
  const std::string category(parts.size() > 1 ? parts[1] : "limited");
  DisplayConfirmOfferDialogWithOfferAndName(
      *offer, "PopupShowOffer", {.onConfirmed = [category] { PerformAction("worldmap|store|" + category); }});
  return true;
}

bool ShowQuest(const std::string& questKey, const OnShown& shown) {
  if (questKey.empty()) return false;
  const auto quest = LocalPlayer().Get<QuestManager>().getOrMakeQuestInstance(questKey);
  if (!quest) {
    Logger::Error("quest instance is null for story quest summary", Logger::LocalAndRemote, {{"questKey", questKey}});
    return false;
  }
  // The lambda copies what it captures, so it does not depend on the locals of this function. It
  // calls shown() when the dialog is set up, not when it is requested.
  ScreenDirector::Director().PushDialogWithKey("StoryQuestSummary", [=](StoryQuestSummaryDialog& dialog) {
    dialog.InitWithQuest(quest);
    dialog.SetAllowCancel(true);
    shown();
  });
  return true;
}

/// Shows several offers side by side.
bool ShowStorePopUp(const std::string& param, const OnShown& shown) {
  const auto& store = LocalPlayer().Get<StoreManager>();
  std::vector<QxStore_OfferItem> offers;
  for (const std::string_view id : Split(param, '|'))
    if (const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(id)) offers.push_back(*offer);
  // One limited offer with redeems left is enough to open the pop-up, which then gets all offers
  // that were found, even used up ones. Having found no offer also ends here, since none_of is
  // true for an empty list.
  if (std::ranges::none_of(offers, [&](const QxStore_OfferItem& offer) {
        return store.IsLimitedOffer(offer.offerID) && store.GetRedeemsRemainingForLimitedOffer(offer.offerID) > 0;
      }))
    return false;
  ScreenDirector::Director().PushDialogWithKey(
      offers.size() == 1 ? "SingleOfferPopUp" : "DualOfferPopUp", [=](DualStoreScreenController& dialog) {
        dialog.onConfirmed = [] { ScreenDirector::Director().PopAllDialogs(); };
        dialog.Init(offers);
        shown();
      });
  return true;
}

}  // namespace

void TimedDialogManager::LocalPlayerDidLogin() {
  // Listen before the request below is sent, so that its answer finds the listener.
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxTimedDialogs_StatusMessage>(
      [this](const auto& message) { OnDialogsUpdate(message); }));
  POP_UP_FREQ_SECONDS = GameData::Current().gameDefs.Get<std::int32_t>("timed_dialog_interval_seconds");
  CommsManager::Instance().SendServerMessage(QxTimedDialogs_StatusRequest());
}

void TimedDialogManager::OnDialogsUpdate(const QxTimedDialogs_StatusMessage& message) {
  curInd_ = 0;
  dialogsScheduled_ = message.dialogIDs;
}

std::string TimedDialogManager::TriggerNextDialog(std::string_view location) {
  if (!PopUpManager::AllowPopups() || !BuildConfig::GetBoolConfigValue("ENABLE_TIMED_DIALOGS") ||
      !CanTriggerAnyDialog())
    return {};
  const std::size_t count = dialogsScheduled_.size();
  for (std::size_t i = 0; i < count; ++i) {
    // With 4 dialogs and curInd_ 2 the order is 3, 0, 1, 2, so the last one shown is tried last.
    // An empty list skips the loop, so the modulo never divides by zero.
    const std::size_t index = (curInd_ + i + 1) % count;
    const std::string id = dialogsScheduled_[index].dialogID;
    if (!CanTriggerDialog(dialogsScheduled_[index], location) || !ShowDialog(index)) continue;
    Telemetry::Track("showtimeddialog", {{"dialog_id", id}});
    return id;
  }
  return {};
}

bool TimedDialogManager::CanTriggerAnyDialog() const {
  // With an interval of 20, a dialog shown at 12:00:00 blocks others up to and including 12:00:20.
  return ClientTime::CurrentTime() > lastDialogShownTime_ + TimeSpan::FromSeconds(POP_UP_FREQ_SECONDS);
}

bool TimedDialogManager::CanTriggerDialog(const Dialog& dialog, std::string_view location) const {
  const Row row = RowOf(dialog.dialogID);
  // Without a minimum in the row -1 applies, which a level of 0 or more passes.
  if (!row || account_.AccountLevel() < row.GetOr("accountMinLevel", -1) ||
      account_.AccountVIPLevel() < row.GetOr("vipMinLevel", -1) ||
      !ConditionsChecker::HasMetAllConditions(row.GetOr("conditions", "")))
    return false;
  const std::string offer = row.GetOr("isOfferAvailable", "");
  if (!offer.empty() && !account_.Get<StoreManager>().IsStoreOfferPurchasable(offer, true)) return false;
  const auto pause = TimeSpan::FromSeconds(row.GetOr("repeatFrequency", 0));
  // The pause does not matter for a dialog with no showings. With a pause of 3600, one shown at
  // 10:00 is allowed again from 11:00. Count and time come from the server's list; NoteShown does
  // not update them here.
  if (dialog.numShown > 0 && dialog.lastShown + pause > ClientTime::CurrentTime()) return false;
  const std::string places = row.GetOr("location", "");
  // A row without a location fits everywhere.
  if (!places.empty() && std::ranges::count(Split(places, '|'), location) == 0) return false;
  if (!AreAnyTimesWithinTimespan(row.GetOr("activeTimespans", ""), true)) return false;
  const auto& quests = account_.Get<QuestManager>();
  const std::string missions = row.GetOr("prereqMissions", "");
  // Quests outside the player's tutorial flow do not block the dialog; those inside it must have
  // reached the state Rewarded.
  return std::ranges::all_of(Split(missions, ','), [&](std::string_view quest) {
    return !quests.QuestBelongsToPlayersTutorialFlow(quest) ||
           quests.GetStateForQuest(quest) == QuestInstanceState::Rewarded;
  });
}

bool TimedDialogManager::ShowDialog(std::size_t index) {
  const std::string id = dialogsScheduled_[index].dialogID;
  const Row row = RowOf(id);
  const std::string type = row.GetOr("dialogType", ""), param = row.GetOr("dialogParam", "");
  // Types that push a screen with a callback run this from there, so position and interval change
  // when the dialog is set up. The index refers to the list as it was when the dialog was
  // requested.
  const OnShown shown = Bound(this, [this, id, index] {
    curInd_ = index;
    NoteShown(id);
  });
  if (type == "eventannounce") {
    EventDialog::SpawnFromData(param, true);
    shown();
  } else if (type == "rategame") {
    ScreenDirector::Director().PushDialogWithKey("RateGameDialog", [shown](ScreenDialogController&) { shown(); });
  } else if (type == "bundleoffer") {
    return ShowBundleOffer(param, [this, id] { NoteShown(id); });  // does not affect which dialog is next
  } else if (type == "dailyloginbonus") {
    ScreenDirector::Director().PushDialogWithKey("DailyLoginRewards", [shown](ScreenDialogController& calendar) {
      // The reference cast throws std::bad_cast if the screen under this key does not implement
      // IRewardCalendar.
      dynamic_cast<IRewardCalendar&>(calendar).AnimateNewRewards(1);
      shown();
    });
  } else if (type == "quest") {
    return ShowQuest(param, shown);
  } else if (EqualsIgnoringCase(type, "storepopup")) {
    return ShowStorePopUp(param, shown);
  } else if (EqualsIgnoringCase(type, "herorescue")) {
    const auto parts = Split(param, '|');
    if (parts.empty()) return false;
    HeroRescueDialogController::PushHeroRescueDialog(std::string(parts.front()));
    shown();
  } else {
    Logger::Error("Unknown dialog type", Logger::LocalAndRemote, {{type, type}});
    return false;
  }
  return true;
}

void TimedDialogManager::NoteShown(const std::string& dialogID) {
  lastDialogShownTime_ = ClientTime::CurrentTime();
  QxTimedDialogs_ShowRequest request;
  request.dialogID = dialogID;
  CommsManager::Instance().SendServerMessage(std::move(request));
}

void TimedDialogManager::Debug_ListAllDialogs(bool scheduledOnly) const {
  std::string lines = "Printing  dialogs:\n";
  if (scheduledOnly)
    for (const Dialog& dialog : dialogsScheduled_)
      lines += "-" + dialog.dialogID + ", shown " + std::to_string(dialog.numShown) + " times\n";
  else
    for (const Row row : GameData::Current().timedDialogsData) lines += "-" + std::string(row.Key()) + '\n';
  Logger::Log(lines);
}

}  // namespace corvane
