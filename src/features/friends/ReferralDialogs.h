#pragma once

#include <set>
#include <string>

#include "engine/drawing/Sprite.h"
#include "features/rewards/RewardItemVis.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Toggle;
}  // namespace engine

namespace corvane {

class PlayerInfoPanel;

/// "PlayerFound": asks whether this is the right player.
class PlayerFoundDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetFriend(const std::string& playerID, const char* titleKey, const char* messageKey);

 private:
  engine::Ref<PlayerInfoPanel> referrerPlayerInfo_;
  engine::Ref<engine::Text> titleLabel_, messageLabel_;
};

/// "ReferAFriendRewardInfo": describes a reward, with its price in the store.
class ReferralRewardInfoDialogController final : public RewardInfoPopUpDialogController {
 public:
  using RewardInfoPopUpDialogController::SetInfo;
  void Bind(engine::Binding& bind) override;
  void SetInfo(const QxStore_OfferItem& offer) override;

 private:
  engine::Ref<engine::Text> offerWorthText_;
};

/// Asks the server to send invitations and shows the result. `emails` is comma-separated.
void SendReferrals(const std::string& emails);

/// A selectable email address.
struct ContactAddress {
  std::string name, address;
  engine::SpritePtr photo;
};

class ContactCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetContact(const ContactAddress& contact, bool selected, bool interactable);

 private:
  engine::Ref<engine::Text> contactName_, email_;
  engine::Ref<engine::Image> contactImage_;
  engine::Ref<engine::SceneObject> tick_;
};

/// "FriendsContacts": selects contacts from the phone's address book to invite.
class ContactsDialogController final : public ScreenDialogController, public ItemsOf<ContactCell, ContactAddress> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Show(ContactCell& cell, const ContactAddress& contact) override;
  void Selected(const ContactAddress& contact) override;
  void ShowCount();
  void OnSelectClicked();

  std::set<std::string> selected_;
  std::size_t maxSelectableCount_ = 0;
  engine::Ref<ScrollViewContentController> contactsScrollView_;
  engine::Ref<engine::Button> sendButton_;
  engine::Ref<engine::Text> currentSelectedCount_;
};

}  // namespace corvane
