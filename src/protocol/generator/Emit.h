#pragma once

#include <string>

namespace schema {

struct Domain;
struct Schema;

/// The C++ of one domain, and what joins them all.
std::string EmitHeader(const Schema& schema, const Domain& domain);
std::string EmitSource(const Schema& schema, const Domain& domain);
std::string EmitRegistry(const Schema& schema);

}  // namespace schema
