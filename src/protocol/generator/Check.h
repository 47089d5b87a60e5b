#pragma once

namespace schema {

struct Schema;

/// Throws std::runtime_error with everything in the schema that cannot be right.
void Check(const Schema& schema);

}  // namespace schema
