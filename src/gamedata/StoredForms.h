#pragma once

#include "gamedata/Fields.h"

namespace corvane {

/// A record whose class is not known at compile time.
class AnyRecord {
 public:
  template <Described T>
  AnyRecord(T& record) : record_(&record), describe_([](void* r, Fields& f) { static_cast<T*>(r)->Describe(f); }) {}
  void Describe(Fields& fields) const { describe_(record_, fields); }

 private:
  void* record_;
  void (*describe_)(void*, Fields&);
};

// Readers throw FormatError with file and position if data is invalid. Writers omit only absent records and lists.

void ReadXmlRecord(AnyRecord record, std::string_view root, std::string_view text, std::string_view file);
std::string WriteXmlRecord(AnyRecord record, std::string_view root);
void ReadJsonRecord(AnyRecord record, std::string_view text, std::string_view file);
std::string WriteJsonRecord(AnyRecord record);

template <Described T>
T FromXml(std::string_view text, std::string_view file) {
  T record;
  ReadXmlRecord(record, T::XmlRoot, text, file);
  return record;
}
template <Described T>
std::string ToXml(const T& record) {
  return WriteXmlRecord(const_cast<T&>(record), T::XmlRoot);  // writers do not change the record
}
template <Described T>
T FromJson(std::string_view text, std::string_view file) {
  T record;
  ReadJsonRecord(record, text, file);
  return record;
}
template <Described T>
std::string ToJson(const T& record) {
  return WriteJsonRecord(const_cast<T&>(record));
}

}  // namespace corvane
