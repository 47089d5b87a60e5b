#include "foundation/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace corvane {

std::string TypeName(const std::type_info& type) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                    std::free);
  return name ? name.get() : type.name();
}

std::string ClassName(const std::type_info& type) {
  const std::string name = TypeName(type);
  const std::size_t end = name.rfind("::");
  return end == std::string::npos ? name : name.substr(end + 2);
}

}  // namespace corvane
