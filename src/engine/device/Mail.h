#pragma once

#include <string>

namespace engine {

/// Opens a mail in which the player only has to say to whom. No system takes a long one: its text lies on the clipboard
/// then, and the mail says so.
void WriteMail(const std::string& subject, const std::string& body);

}  // namespace engine
