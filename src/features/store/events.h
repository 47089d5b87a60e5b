#pragma once

#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired after a successful purchase in the contextual store.
struct StoreOfferRequestCompletedMessage : EventManagerEvent {
  explicit StoreOfferRequestCompletedMessage(bool success) : success(success) {}
  bool success;
};

/// Fired when a visible contextual offer has expired.
struct StoreContextualOfferExpiredMessage : EventManagerEvent {
  explicit StoreContextualOfferExpiredMessage(std::string contextualOfferID)
      : contextualOfferID(std::move(contextualOfferID)) {}
  std::string contextualOfferID;
};

/// Fired when the cell for which a tutorial waits is visible.
struct OfferCellIsReadyEvent : EventManagerEvent {
  explicit OfferCellIsReadyEvent(std::string offerID) : offerID(std::move(offerID)) {}
  std::string offerID;
};

/// Fired when the player has bought gifts for the whole guild.
struct GuildGiftBought : EventManagerEvent {};

}  // namespace corvane
