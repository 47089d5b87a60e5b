#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"
#include "protocol/MessageClass.h"

namespace corvane {

/// An enum whose type is not known at compile time.
template <class Byte>
struct EnumField {
  Byte& value;
  const EnumNames& names;
};

/// A list of records whose class is not known at compile time.
template <class Record>
class RecordField {
 public:
  RecordField(void* list, const RecordVector& access, const MessageClass& type)
      : type(type), list_(list), access_(access) {}

  std::size_t size() const { return access_.size(list_); }
  Record& operator[](std::size_t index) const { return access_.at(list_, index); }
  /// Replaces the list by new default records.
  void resize(std::size_t size) const { access_.resize(list_, size); }

  const MessageClass& type;

 private:
  void* list_;
  const RecordVector& access_;
};

/// Returns the address of a field. Generated classes have their base at offset 0.
inline char* FieldPlace(const QxNetMessageBase& message, const MessageField& field) {
  return const_cast<char*>(reinterpret_cast<const char*>(&message)) + field.offset;
}

/// Calls `visit` with the value of a field: a number, bool, std::string, QxGukey, DateTime, EnumField or
/// QxNetMessageBase, or a std::vector or RecordField of them. The value is mutable if the message is.
template <class Message, class Visit>
void VisitField(Message& message, const MessageField& field, Visit&& visit) {
  constexpr bool constant = std::is_const_v<Message>;
  using Byte = std::conditional_t<constant, const std::uint8_t, std::uint8_t>;
  char* at = FieldPlace(message, field);
  const auto as = [&]<class T>(std::type_identity<T>) {
    const auto give = [&]<class V>(V& value) {
      if constexpr (constant)
        visit(std::as_const(value));
      else
        visit(value);
    };
    if (field.list)
      give(*reinterpret_cast<std::vector<T>*>(at));
    else
      give(*reinterpret_cast<T*>(at));
  };
  switch (field.kind) {
    case FieldKind::Boolean:
      visit(*reinterpret_cast<std::conditional_t<constant, const bool, bool>*>(at));
      break;
    case FieldKind::Int8:
      as(std::type_identity<std::int8_t>());
      break;
    case FieldKind::UInt8:
      as(std::type_identity<std::uint8_t>());
      break;
    case FieldKind::Int16:
      as(std::type_identity<std::int16_t>());
      break;
    case FieldKind::UInt16:
      as(std::type_identity<std::uint16_t>());
      break;
    case FieldKind::Int32:
      as(std::type_identity<std::int32_t>());
      break;
    case FieldKind::UInt32:
      as(std::type_identity<std::uint32_t>());
      break;
    case FieldKind::Int64:
      as(std::type_identity<std::int64_t>());
      break;
    case FieldKind::UInt64:
      as(std::type_identity<std::uint64_t>());
      break;
    case FieldKind::Float:
      as(std::type_identity<float>());
      break;
    case FieldKind::Gukey:
      as(std::type_identity<QxGukey>());
      break;
    case FieldKind::Date:
      as(std::type_identity<DateTime>());
      break;
    case FieldKind::String:
      as(std::type_identity<std::string>());
      break;
    case FieldKind::Enum:
      visit(EnumField<Byte>{*reinterpret_cast<Byte*>(at), field.names});
      break;
    case FieldKind::Record:
      using Record = std::conditional_t<constant, const QxNetMessageBase, QxNetMessageBase>;
      if (field.list)
        visit(RecordField<Record>(at, *field.records, *field.record));
      else
        visit(*reinterpret_cast<Record*>(at));
      break;
  }
}

/// Calls `visit` with the description and value of every field, beginning with those of the base.
template <class Message, class Visit>
void VisitFields(Message& message, const MessageClass& type, Visit&& visit) {
  if (type.base) VisitFields(message, *type.base, visit);
  for (const MessageField& field : type.fields) VisitField(message, field, [&](auto&& value) { visit(field, value); });
}
template <class Message, class Visit>
void VisitFields(Message& message, Visit&& visit) {
  VisitFields(message, message.GetClass(), visit);
}

}  // namespace corvane
