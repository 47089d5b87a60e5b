#pragma once

#include <string>

namespace engine {

/// Opens a mail without a recipient. Long texts do not fit into an address, so they are copied to the clipboard and the
/// mail asks to paste them.
void WriteMail(const std::string& subject, const std::string& body);

}  // namespace engine
