/*
 * Converts messages to and from JSON by visiting the fields that their schema classes describe.
 * WriteRecord and ReadRecord are counterparts: they call Written and ReadValue for each field,
 * which call them again for nested records. ToJSON goes one way only, through Pictured, and adds
 * facts about the class to the fields.
 */
#include "protocol/MessageJson.h"

#include <concepts>

#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "protocol/Fields.h"

namespace corvane {
namespace {

template <class T>
JsonValue Written(const T& value) {
  if constexpr (std::is_arithmetic_v<T> || std::same_as<T, std::string>) {
    return value;
  } else if constexpr (std::same_as<T, QxGukey>) {
    return value.ToString();
  } else if constexpr (std::same_as<T, DateTime>) {
    return TimeTools::GetUnixTimeStampUTC(value);
  } else if constexpr (std::same_as<T, EnumField<const std::uint8_t>>) {
    const std::string_view name = value.names.toText(value.value);
    // Values unknown to the schema appear as their decimal number, so the text is never empty.
    return name.empty() ? std::to_string(value.value) : std::string(name);
  } else if constexpr (std::derived_from<T, QxNetMessageBase>) {
    return WriteRecord(value);
  } else {
    // Handles std::vector and RecordField alike, as both have size() and an index operator.
    JsonArray array;
    for (std::size_t i = 0; i < value.size(); ++i) array.Add(Written(value[i]));
    return array;
  }
}

// Declared early because ReadList and ReadValue call each other.
template <class T>
void ReadValue(const JsonValue& json, T& value, std::string_view name);

template <class List>
void ReadList(const JsonValue& json, List& list, std::string_view name) {
  const JsonArray* array = json.AsArray();
  if (!array) throw FormatError("\"" + std::string(name) + "\" is not an array");
  // For records this creates new default objects, so members missing in the JSON do not keep
  // values of the former elements.
  list.resize(array->Size());
  for (std::size_t i = 0; i < array->Size(); ++i) ReadValue(array->At(i), list[i], name);
}

template <class T>
void ReadValue(const JsonValue& json, T& value, std::string_view name) {
  if constexpr (std::is_arithmetic_v<T> || std::same_as<T, std::string>) {
    value = json.To<T>(name);
  } else if constexpr (std::same_as<T, QxGukey>) {
    const std::string text = json.To<std::string>(name);
    // An empty text gives a default key and is not parsed.
    value = text.empty() ? QxGukey() : QxGukey(text);
  } else if constexpr (std::same_as<T, DateTime>) {
    value = TimeTools::JavaMillisecondsToDateTime(json.To<std::int64_t>(name));
  } else if constexpr (std::derived_from<T, QxNetMessageBase>) {
    const JsonObject* object = json.AsObject();
    if (!object) throw FormatError("\"" + std::string(name) + "\" is not an object");
    ReadRecord(value, *object);
  } else {
    ReadList(json, value, name);
  }
}

template <class T>
JsonValue Pictured(const T& value) {
  if constexpr (std::same_as<T, std::string>) {
    return value;
  } else if constexpr (std::same_as<T, QxGukey>) {
    return value.ToString();
  } else if constexpr (std::is_arithmetic_v<T>) {
    return JsonValue(value).template To<std::int32_t>();
  } else if constexpr (std::same_as<T, EnumField<const std::uint8_t>>) {
    // Unlike Written, this gives the number of an enum and not its name.
    return value.value;
  } else if constexpr (std::same_as<T, DateTime>) {
    // VisitField instantiates its visitor for every kind of field, so this branch must compile
    // even for messages without dates. It throws only when a date is really visited; an empty list
    // of dates passes.
    throw OverflowError("A date is not a 32-bit number");
  } else if constexpr (std::derived_from<T, QxNetMessageBase>) {
    return ToJSON(value);
  } else {
    JsonArray array;
    for (std::size_t i = 0; i < value.size(); ++i) array.Add(Pictured(value[i]));
    return array;
  }
}

}  // namespace

JsonObject WriteRecord(const QxNetMessageBase& record) {
  JsonObject json;
  VisitFields(record, [&](const MessageField& field, const auto& value) { json.Put(field.name, Written(value)); });
  return json;
}

// Fields are assigned one by one, base class first. If a member is invalid, the fields before it
// have already changed.
void ReadRecord(QxNetMessageBase& record, const JsonObject& json) {
  VisitFields(record, [&]<class T>(const MessageField& field, T& value) {
    const JsonValue* member = json.Find(field.name);
    if (!member) return;
    // An EnumField is a temporary pair of a reference and a name table, so the value is assigned
    // through the reference.
    if constexpr (std::same_as<T, EnumField<std::uint8_t>>)
      value.value = value.names.toValue(member->To<std::string>(field.name));
    else
      ReadValue(*member, value, field.name);
  });
}

JsonObject ToJSON(const QxNetMessageBase& message) {
  JsonObject json;
  const MessageClass& own = message.GetClass();
  // Records have no type id of their own.
  if (own.typeId != 0) json.Put("messageId", own.typeId);
  json.Put("fixedSize", own.fixedSize ? 1 : 0);
  if (own.fixedSize) json.Put("binarySize", static_cast<std::int32_t>(own.size));
  // Goes from the class itself to its bases, the reverse of VisitFields. As names already present
  // are skipped, a derived field wins over a base field of the same name, and the members added
  // above win over both.
  for (const MessageClass* type = &own; type; type = type->base)
    for (const MessageField& field : type->fields)
      if (!field.secret && !json.Has(field.name))
        VisitField(message, field, [&](const auto& value) { json.Put(field.name, Pictured(value)); });
  return json;
}

}  // namespace corvane
