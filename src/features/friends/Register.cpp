/*
 * Connects the friends feature to the rest of the program by adding its managers, screens,
 * dialogs, components, event action and examples. The template names are the keys by which screens
 * and dialogs are opened: the representative hero panel pushes "FriendsShareHero", for instance,
 * so a name must change in both places.
 */
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/friends/Contacts.h"
#include "features/friends/FriendsManager.h"
#include "features/friends/FriendsPanels.h"
#include "features/friends/FriendsScreenController.h"
#include "features/friends/FriendsSearchScreenController.h"
#include "features/friends/ReferralDialogs.h"
#include "features/friends/ReferralPanels.h"
#include "features/friends/RepresentativeHero.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RegisterFriends() {
  using engine::Templates;
  // The panels reach these managers through LocalPlayer().Get, so both have to be added here.
  FeatureManager::Add<FriendsManager>();
  FeatureManager::Add<ReferAFriendManager>();
  Templates::Register<FriendsScreenController>("Friends");
  Templates::Register<FriendsSearchScreenController>("FriendsSearch");
  Templates::Register<FriendsScreenController2>("FriendsRefer");
  Templates::Register<FriendsRepresentativeHeroChooser>("FriendsShareHero");
  Templates::Register<ContactsDialogController>("FriendsContacts");
  Templates::Register<PlayerFoundDialogController>("PlayerFound");
  Templates::Register<ReferralRewardInfoDialogController>("ReferAFriendRewardInfo");
  // These are registered by type alone, without a template name, because they are parts of screens
  // and are not pushed themselves.
  Templates::Components<FriendRequestsCountControl, FriendsListPanel, FriendsRequestPanel, FriendsAddPanel,
                        FriendsRepresentativeHeroPanel, ReferAFriendPanel, ReferAFriendReferralsPanel,
                        ReferAFriendRewardsPanel, FriendReferralBadgeCounter>();
  EventActions::Add(
      "friends",
      [](const EventActions::Action& action) {
        // The action is captured by value, so it stays valid if the screen becomes ready after
        // this handler has returned.
        ScreenDirector::Director().PushScreenWithKey("Friends", [action](FriendsScreenController& screen) {
          if (action.subData == "refer") screen.ShowReferFriend();
          // Called for every subData, so the action is reported as done whether or not the
          // referral part was opened.
          action.onDone();
        });
      },
      "Friends");

  Examples::Add([](ContactsDialogController& dialog) {
    // Replaces the shared contact list before BeginScreen runs, so the example does not depend on
    // a phone's address book.
    Contacts::EmailContactsList = {{.Name = "Ida Fogbound", .Emails = {{"ida@example.org", "home"}}},
                                   {.Name = "Old Tam", .Emails = {{"tam@example.org", "home"}}}};
    dialog.BeginScreen();
  });
  Examples::Add([](ReferralRewardInfoDialogController& dialog) { dialog.SetInfo("mystical_scroll", -1, 1); });
  Examples::Add([](PlayerFoundDialogController& dialog) {
    // Uses the local player's own ID, so the example needs no second player.
    dialog.SetFriend(LocalPlayer().KesplayerGukey().ToString(), "friend_found", "friend_referrer_confirm");
  });
}

}  // namespace corvane
