#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Replaces a phone's address book: reads a file of vCards and returns one record per person.
std::vector<std::string> ReadAddressBook(std::string_view vCards);

}  // namespace corvane
