#pragma once

#include <string>
#include <typeinfo>

namespace corvane {

/// Returns the qualified class name for messages.
std::string TypeName(const std::type_info& type);
/// Returns the class name without namespaces.
std::string ClassName(const std::type_info& type);

}  // namespace corvane
