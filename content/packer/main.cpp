#include <cstdio>
#include <string_view>

#include "content/packer/Pack.h"

/// Usage: content_packer FOLDER TARGET [--small]
int main(int count, char** arguments) {
  try {
    using Packing = corvane::Bundle::Packing;
    const bool isSmall = count == 4 && std::string_view(arguments[3]) == "--small";
    if (count != 3 && !isSmall) throw std::invalid_argument("content_packer FOLDER TARGET [--small]");
    corvane::content::Pack(arguments[1], arguments[2], isSmall ? Packing::Small : Packing::Quick);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
