#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Somebody in the phone's address book.
struct Contact {
  struct Phone {
    std::string Number, Type;
  };
  struct Email {
    std::string Address, Type;
  };
  std::string Id = {}, Name = {};
  std::string Photo = {};  ///< a picture's file; empty: none
  std::vector<Phone> Phones = {};
  std::vector<Email> Emails = {};
  std::vector<std::string> Connections = {};

  /// As the phone hands it over. Throws FormatError for bytes that end too soon.
  static Contact FromBytes(std::string_view bytes);
};

/// The phone's address book, as far as the player opens it to the game.
struct Contacts {
  /// False when there is none to be had.
  static bool LoadContactList();
  /// Those with an address that an invitation can go to.
  static inline std::vector<Contact> EmailContactsList;
};

}  // namespace corvane
