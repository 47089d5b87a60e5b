/*
 * Converts the text of vCards into binary records. ReadAddressBook joins folded lines, ReadField
 * splits each line into name, type and value, and RecordOf packs the fields gathered since the
 * last "begin" when "end" arrives. A record holds id and name, then the counted phone numbers and
 * mail addresses, each followed by its type.
 */
#include "services/AddressBookStandIn.h"

#include <algorithm>

#include "foundation/TextTools.h"

namespace corvane {
namespace {

struct Field {
  std::string name, type, value;  // for example "email", "home" and the address
};

/// Reads a line such as "item1.EMAIL;TYPE=home:ida@example.org".
Field ReadField(std::string_view line) {
  // A line without a colon is all name and has no value.
  const std::size_t colon = std::min(line.find(':'), line.size());
  Field field;
  // If '.' or '=' is missing, npos + 1 wraps to 0 and the whole word is kept. "TEL;CELL" thus
  // gives "tel" and "cell".
  for (const std::string_view part : SplitAll(line.substr(0, colon), ';')) {
    const std::string word = LowerCase(part);
    if (field.name.empty())
      field.name = word.substr(word.find('.') + 1);
    else if (field.type.empty())
      field.type = word.substr(word.find('=') + 1);
  }
  for (std::size_t i = colon + 1; i < line.size(); ++i) {
    if (line[i] == '\\' && i + 1 < line.size()) ++i;  // escaped character, for example a comma
    field.value += line[i];
  }
  return field;
}

// Two bytes, the low one first: 1000 is 0x03E8 and becomes E8 03. The number must be below 65536.
void WriteNumber(std::size_t number, std::string& record) {
  record += static_cast<char>(number & 0xFF);
  record += static_cast<char>(number >> 8);
}
void WriteText(std::string_view text, std::string& record) {
  constexpr std::size_t longest = 1000;
  // The length must be cut like the text, or a reader would lose its place in the record.
  WriteNumber(std::min(text.size(), longest), record);
  record += text.substr(0, longest);
}

std::string RecordOf(const std::vector<Field>& person) {
  std::string record;
  for (const char* name : {"uid", "fn"}) {
    const auto field = std::ranges::find(person, name, &Field::name);
    // A missing field is written as an empty text, since fields are found by position.
    WriteText(field == person.end() ? "" : field->value, record);
  }
  WriteNumber(0, record);  // no picture
  for (const char* name : {"tel", "email"}) {
    WriteNumber(static_cast<std::size_t>(std::ranges::count(person, name, &Field::name)), record);
    for (const Field& field : person)
      if (field.name == name) WriteText(field.value, record), WriteText(field.type, record);
  }
  WriteNumber(0, record);  // no connections
  return record;
}

}  // namespace

std::vector<std::string> ReadAddressBook(std::string_view vCards) {
  std::string text;
  for (std::size_t i = 0; i < vCards.size(); ++i) {
    if (vCards[i] == '\r') continue;
    if (vCards[i] == '\n' && i + 1 < vCards.size() && vCards[i + 1] == ' ')
      ++i;  // long lines continue on the next one
    else
      text += vCards[i];
  }
  std::vector<std::string> records;
  std::vector<Field> person;
  for (const std::string_view line : Split(text, '\n')) {
    Field field = ReadField(line);
    // Comes before push_back, which moves the field away.
    if (field.name == "begin") person.clear();
    if (field.name == "end") records.push_back(RecordOf(person));
    person.push_back(std::move(field));
  }
  return records;
}

}  // namespace corvane
