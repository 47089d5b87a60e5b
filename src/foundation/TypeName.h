#pragma once

#include <string>
#include <typeinfo>

namespace corvane {

/// The name of a class as the code spells it, for messages.
std::string TypeName(const std::type_info& type);
/// The same without its namespaces.
std::string ClassName(const std::type_info& type);

}  // namespace corvane
