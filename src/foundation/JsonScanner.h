#pragma once

#include "foundation/Json.h"

namespace corvane {

/// A position in a JSON text that advances over blanks, words, numbers and strings. Throws FormatError with the
/// position if the text is not valid JSON.
class JsonScanner {
 protected:
  explicit JsonScanner(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

  /// The next character, or 0 at the end. Valid JSON does not contain 0.
  char Next() const { return at_ != end_ ? *at_ : '\0'; }

  void SkipBlanks() {
    while (at_ != end_) {
      if (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')
        ++at_;
      else if (*at_ == '/' && comments_)
        SkipComment();
      else
        return;
    }
  }

  void ReadWord(std::string_view word);
  void ReadNumber(JsonValue& value);
  std::string ReadString();  ///< in single or double quotes

  [[noreturn]] void FailAtCharacter();
  [[noreturn]] void Fail(const std::string& what);

  const char* begin_;
  const char* at_;
  const char* end_;
  bool comments_ = false;  ///< true where comments are allowed

 private:
  void SkipComment();
  void SkipPlain(char quote);
  void ReadEscape(std::string& out);
  void ReadUnicode(std::string& out);
  std::uint32_t ReadHex();
};

}  // namespace corvane
