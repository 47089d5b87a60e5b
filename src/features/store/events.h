#pragma once

#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Something was bought in the contextual store.
struct StoreOfferRequestCompletedMessage : EventManagerEvent {
  explicit StoreOfferRequestCompletedMessage(bool success) : success(success) {}
  bool success;
};

/// The time of a contextual offer that is on the screen has run out.
struct StoreContextualOfferExpiredMessage : EventManagerEvent {
  explicit StoreContextualOfferExpiredMessage(std::string contextualOfferID)
      : contextualOfferID(std::move(contextualOfferID)) {}
  std::string contextualOfferID;
};

/// The cell that a tutorial waits for shows its offer.
struct OfferCellIsReadyEvent : EventManagerEvent {
  explicit OfferCellIsReadyEvent(std::string offerID) : offerID(std::move(offerID)) {}
  std::string offerID;
};

/// The player bought something that brings gifts to the whole guild.
struct GuildGiftBought : EventManagerEvent {};

}  // namespace corvane
