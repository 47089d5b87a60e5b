#pragma once

namespace schema {

struct Schema;

/// Throws std::runtime_error with all errors of the schema.
void Check(const Schema& schema);

}  // namespace schema
