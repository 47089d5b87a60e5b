#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Serves where there is no phone: what its address book would hand over, one record a person, out of a file of vCards.
std::vector<std::string> ReadAddressBook(std::string_view vCards);

}  // namespace corvane
