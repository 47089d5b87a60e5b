/*
 * Implements log text, equality and hashing once for all message classes, driven by the field
 * descriptions from GetClass. TextWriter, SameFields and HashFields each go through the base class
 * first and recurse into lists and nested records. Equality and hashing belong together: values
 * that Same treats as equal must get equal hashes, so a change to one usually needs a change to
 * the other.
 */
#include "protocol/QxNetMessageBase.h"

#include <charconv>
#include <concepts>

#include "protocol/Fields.h"
#include "protocol/Wire.h"

namespace corvane {

namespace {

using Records = RecordField<const QxNetMessageBase>;

// True for both forms in which VisitField passes a list: RecordField for records and std::vector
// for other values.
template <class T>
constexpr bool isList = std::same_as<T, Records>;
template <class T>
constexpr bool isList<std::vector<T>> = true;

/// Appends values in the format of the logs.
class TextWriter {
 public:
  void Message(const QxNetMessageBase& message) { Fields(message, message.GetClass()); }

  std::string text;

 private:
  // The fields of a base form their own group in braces before those of the class. With a base
  // field id = 1 and an own field name = "x", the text is `{ { id = 1; }name = "x"; }`. A class
  // without visible fields gives `{ }`.
  void Fields(const QxNetMessageBase& message, const MessageClass& type) {
    text += "{ ";
    if (type.base) Fields(message, *type.base);
    const char* separator = "";
    for (const MessageField& field : type.fields) {
      if (field.secret) continue;
      text.append(separator).append(field.name).append(" = ");
      VisitField(message, field, [&](const auto& value) { Value(value, true); });
      separator = "; ";
    }
    // The separator is still empty if no field was written.
    text += *separator ? "; }" : "}";
  }

  template <class T>
  void Value(const T& value, bool quoted) {
    if constexpr (std::same_as<T, bool>) {
      text += value ? "True" : "False";
    } else if constexpr (std::is_arithmetic_v<T>) {
      char digits[32];
      // to_chars ignores the locale, writes 8-bit integers as numbers and not as characters, and
      // gives floats the shortest digits that read back as the same value.
      text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    } else if constexpr (std::same_as<T, std::string>) {
      // Texts are quoted as direct fields but not as list elements.
      quoted ? text.append("\"").append(value).append("\"") : text.append(value);
    } else if constexpr (std::same_as<T, QxGukey>) {
      text += value.ToString();
    } else if constexpr (std::same_as<T, DateTime>) {
      char date[32];
      std::snprintf(date, sizeof date, "%04d-%02d-%02d %02d:%02d:%02d", value.Year(), value.Month(), value.Day(),
                    value.Hour(), value.Minute(), value.Second());
      text += date;
    } else if constexpr (std::derived_from<T, QxNetMessageBase>) {
      Message(value);
    } else if constexpr (std::same_as<T, EnumField<const std::uint8_t>>) {
      const std::string_view name = value.names.toText(value.value);
      name.empty() ? Value(value.value, false) : static_cast<void>(text += name);
    } else {
      text += "[";
      for (std::size_t i = 0; i < value.size(); ++i) {
        if (i > 0) text += ", ";
        Value(value[i], false);
      }
      text += "]";
    }
  }
};

template <class T>
bool Same(const T& a, const T& b) {
  if constexpr (std::same_as<T, float>) {
    // NaN differs from itself under ==. Treating two NaNs as equal lets a message equal its own
    // copy.
    return a == b || (a != a && b != b);
  } else if constexpr (isList<T>) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
      if (!Same(a[i], b[i])) return false;
    return true;
  } else {
    // For nested records this operator calls Equals, which also compares their classes.
    return a == b;
  }
}

// Both messages must be of class `type` or derived from it, because the field offsets are applied
// to both. Equals ensures this.
bool SameFields(const QxNetMessageBase& a, const QxNetMessageBase& b, const MessageClass& type) {
  if (type.base && !SameFields(a, b, *type.base)) return false;
  for (const MessageField& field : type.fields) {
    bool same = true;
    // VisitField handles one message at a time, so the value in `b` is found by its address and
    // read with the type that the visitor receives for `a`.
    const void* other = FieldPlace(b, field);
    VisitField(a, field, [&]<class T>(const T& value) {
      if constexpr (std::same_as<T, EnumField<const std::uint8_t>>)
        same = value.value == *static_cast<const std::uint8_t*>(other);
      else if constexpr (std::same_as<T, Records>)
        same = Same(value, Records(const_cast<void*>(other), *field.records, *field.record));
      else
        same = Same(value, *static_cast<const T*>(other));
    });
    if (!same) return false;
  }
  return true;
}

// Each step computes hash * 23 + next in wrapping unsigned arithmetic, so the order of values
// matters. Two enum fields with the values 1 and 2 give (17 * 23 + 1) * 23 + 2 = 9018. An empty
// list gives 17.
constexpr std::uint32_t HashStart = 17;
constexpr std::uint32_t HashStep = 23;

std::uint32_t HashFields(const QxNetMessageBase& message);

template <class T>
std::uint32_t Hash(const T& value) {
  if constexpr (std::same_as<T, QxGukey>) {
    return static_cast<std::uint32_t>(value.GetHashCode());
  } else if constexpr (std::derived_from<T, QxNetMessageBase>) {
    return HashFields(value);
  } else if constexpr (std::same_as<T, EnumField<const std::uint8_t>>) {
    return value.value;
  } else if constexpr (isList<T>) {
    std::uint32_t hash = HashStart;
    for (std::size_t i = 0; i < value.size(); ++i) hash = hash * HashStep + Hash(value[i]);
    return hash;
  } else if constexpr (std::same_as<T, float>) {
    // 0.0 and -0.0 are equal in Same, and std::hash also gives them the same result.
    return value != value ? 1 : static_cast<std::uint32_t>(std::hash<float>()(value));  // all NaNs are equal
  } else {
    // Results of std::hash depend on the standard library, so these hashes are not suited for
    // storing or sending.
    return static_cast<std::uint32_t>(std::hash<T>()(value));
  }
}

std::uint32_t HashFields(const QxNetMessageBase& message) {
  std::uint32_t hash = HashStart;
  // The class itself is not hashed. Messages of different classes can share a hash, and Equals
  // tells them apart.
  VisitFields(message, [&](const MessageField&, const auto& value) { hash = hash * HashStep + Hash(value); });
  return hash;
}

}  // namespace

std::uint16_t QxNetMessageBase::TypeId() const { return GetClass().typeId; }
bool QxNetMessageBase::IsFixedSize() const { return GetClass().fixedSize; }
std::string_view QxNetMessageBase::QualifiedName() const { return GetClass().qualifiedName; }

// WriteBody does not check the space, so GetBinarySize must return exactly the number of bytes
// that it writes.
void QxNetMessageBase::ToBinary(WireWriter& writer) const { WriteBody(writer.Extend(GetBinarySize())); }

std::string QxNetMessageBase::ToString() const {
  TextWriter writer;
  writer.Message(*this);
  // A member of a local object is not moved implicitly, so without std::move the text would be
  // copied.
  return std::move(writer.text);
}

bool QxNetMessageBase::Equals(const QxNetMessageBase& other) const {
  // Compares descriptions by address, which relies on one MessageClass object per class.
  return &GetClass() == &other.GetClass() && SameFields(*this, other, GetClass());
}

std::int32_t QxNetMessageBase::GetHashCode() const { return static_cast<std::int32_t>(HashFields(*this)); }

}  // namespace corvane
