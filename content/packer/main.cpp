#include <cstdio>

#include "content/packer/Pack.h"

/// content_packer FOLDER TARGET
int main(int count, char** arguments) {
  try {
    if (count != 3) throw std::invalid_argument("content_packer FOLDER TARGET");
    corvane::content::Pack(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
