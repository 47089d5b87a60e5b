#pragma once

#include "foundation/Json.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// The form in which the server puts records into texts, such as a new item: members are called like the fields; keys
/// are texts, enums names, dates milliseconds since 1970.
JsonObject WriteRecord(const QxNetMessageBase& record);

/// Reads the same. What is absent keeps its value; what cannot be read throws and names the member.
void ReadRecord(QxNetMessageBase& record, const JsonObject& json);

/// An image of a message for people who look at what a screen waits for: every value a text or a 32-bit number. Throws
/// OverflowError for what is neither, such as a date. Secrets are left out.
JsonObject ToJSON(const QxNetMessageBase& message);

}  // namespace corvane
