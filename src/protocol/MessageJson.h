#pragma once

#include "foundation/Json.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// Converts between records and the JSON that the server puts into texts, for example for a new item. Members have the
/// names of the fields. Keys and enums are texts, dates are milliseconds since 1970.
JsonObject WriteRecord(const QxNetMessageBase& record);

/// Fields without a member keep their value. Throws an error with the member's name for invalid values.
void ReadRecord(QxNetMessageBase& record, const JsonObject& json);

/// A readable form of a message for debug tools. All values are texts or 32-bit numbers. Throws OverflowError for other
/// values, such as dates. Omits secrets.
JsonObject ToJSON(const QxNetMessageBase& message);

}  // namespace corvane
