#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace schema {

struct Domain;
struct Schema;

/// The C++ of one domain, and what joins them all.
std::string EmitHeader(const Schema& schema, const Domain& domain);
std::string EmitSource(const Schema& schema, const Domain& domain);
std::string EmitRegistry(const Schema& schema);

/// The form with a part in the place of each @.
std::string Fill(std::string_view form, std::initializer_list<std::string_view> parts);
/// The form with the same part in the place of every @.
std::string FillAll(std::string_view form, std::string_view part);

}  // namespace schema
