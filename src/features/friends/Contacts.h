#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// An entry of the phone's address book.
struct Contact {
  struct Phone {
    std::string Number, Type;
  };
  struct Email {
    std::string Address, Type;
  };
  std::string Id = {}, Name = {};
  std::string Photo = {};  ///< content of the image file, or empty
  std::vector<Phone> Phones = {};
  std::vector<Email> Emails = {};
  std::vector<std::string> Connections = {};

  /// Reads the phone's binary format. Throws FormatError if the data is incomplete.
  static Contact FromBytes(std::string_view bytes);
};

/// The phone's address book, if the player allows access.
struct Contacts {
  /// Returns false if there is no access.
  static bool LoadContactList();
  /// Contacts with an email address.
  static inline std::vector<Contact> EmailContactsList;
};

}  // namespace corvane
