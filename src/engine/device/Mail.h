#pragma once

#include <string>
#include <string_view>

namespace engine {

/// A text as a part of an address: "a b" is "a%20b".
std::string Escaped(std::string_view text);

/// Opens a mail in which the player only has to say to whom. No system takes a long one: its text lies on the clipboard
/// then, and the mail says so.
void WriteMail(const std::string& subject, const std::string& body);

}  // namespace engine
