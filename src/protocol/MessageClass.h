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

/// How a list of one class of records is reached without knowing the class.
struct RecordVector {
  std::size_t (*size)(const void* list);
  void (*resize)(void* list, std::size_t size);
  QxNetMessageBase& (*at)(void* list, std::size_t index);

  template <class T>
  static const RecordVector Of;
};

/// One field as the schema describes it.
struct MessageField {
  std::string_view name;  ///< as people and JSON see it
  FieldKind kind;
  bool list;
  bool secret;
  std::uint8_t order;                     ///< its place on the wire among the fields of its class
  std::uint16_t offset;                   ///< in the object
  EnumNames names = {};                   ///< of an enum
  const MessageClass* record = nullptr;   ///< of a nested class
  const RecordVector* records = nullptr;  ///< of a list of them
};

/// What the schema says of one class.
struct MessageClass {
  std::string_view qualifiedName;
  std::uint16_t typeId;  ///< 0 for records
  bool fixedSize;
  std::size_t size;  ///< of the body; of the shortest one when it varies
  bool clientReads;
  bool realmReads;
  std::unique_ptr<QxNetMessageBase> (*make)();
  const MessageClass* base;
  const MessageClass* answer;            ///< what the server answers a request with
  std::span<const MessageField> fields;  ///< its own, in the order for people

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
