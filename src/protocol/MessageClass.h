#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "protocol/EnumNames.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

enum class FieldKind : std::uint8_t {
  Boolean,
  Int8,
  UInt8,
  Int16,
  UInt16,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,
  Gukey,
  Date,
  String,
  Enum,
  Record
};

/// Functions that access a list of records without knowing their class.
struct RecordVector {
  std::size_t (*size)(const void* list);
  void (*resize)(void* list, std::size_t size);
  QxNetMessageBase& (*at)(void* list, std::size_t index);

  template <class T>
  static const RecordVector Of;
};

/// Describes a field of the schema.
struct MessageField {
  std::string_view name;  ///< the name in JSON and debug texts
  FieldKind kind;
  bool list;
  bool secret;
  std::uint8_t order;                     ///< position among the fields of its class in the binary format
  std::uint16_t offset;                   ///< offset in the object, in bytes
  EnumNames names = {};                   ///< only for enums
  const MessageClass* record = nullptr;   ///< only for nested classes
  const RecordVector* records = nullptr;  ///< only for lists of nested classes
};

/// Describes a class of the schema.
struct MessageClass {
  std::string_view qualifiedName;
  std::uint16_t typeId;  ///< 0 for records
  bool fixedSize;
  std::size_t size;  ///< body size in bytes; the smallest one if it varies
  bool clientReads;
  bool realmReads;
  std::unique_ptr<QxNetMessageBase> (*make)();
  const MessageClass* base;
  const MessageClass* answer;            ///< the response to a request
  std::span<const MessageField> fields;  ///< the fields of the class itself, in display order

  template <class T>
  static std::unique_ptr<QxNetMessageBase> Make() {
    return std::make_unique<T>();
  }
};

template <class T>
inline constexpr RecordVector RecordVector::Of = {
    [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); },
    [](void* list, std::size_t size) { *static_cast<std::vector<T>*>(list) = std::vector<T>(size); },
    [](void* list, std::size_t index) -> QxNetMessageBase& { return (*static_cast<std::vector<T>*>(list))[index]; }};

}  // namespace corvane
