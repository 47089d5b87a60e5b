#pragma once

#include <utility>

#include "protocol/base.h"

namespace corvane {

/// Creates a named number for the property list of a message.
inline QxProperty CreateQxProperty(std::string key, std::int32_t value) {
  QxProperty property;
  property.key = std::move(key);
  property.value = value;
  return property;
}

}  // namespace corvane
