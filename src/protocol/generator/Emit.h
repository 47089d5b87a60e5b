#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace schema {

struct Domain;
struct Schema;

/// Generate the C++ code of one domain and of the registry.
std::string EmitHeader(const Schema& schema, const Domain& domain);
std::string EmitSource(const Schema& schema, const Domain& domain);
std::string EmitRegistry(const Schema& schema);

/// Replaces each @ with the next part.
std::string Fill(std::string_view form, std::initializer_list<std::string_view> parts);
/// Replaces each @ with the same part.
std::string FillAll(std::string_view form, std::string_view part);

}  // namespace schema
