#pragma once

#include "foundation/Json.h"

namespace corvane {

/// A place in a JSON text that moves on over what stands there: blanks, words, numbers and strings. Everything that is
/// none of JSON throws FormatError, saying where.
class JsonScanner {
 protected:
  explicit JsonScanner(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

  /// The character that comes now; 0 at the end, which no text may hold there either.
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
  std::string ReadString();  ///< in either kind of quotes

  [[noreturn]] void FailAtCharacter();
  [[noreturn]] void Fail(const std::string& what);

  const char* begin_;
  const char* at_;
  const char* end_;
  bool comments_ = false;  ///< whether they may stand here

 private:
  void SkipComment();
  void SkipPlain(char quote);
  void ReadEscape(std::string& out);
  void ReadUnicode(std::string& out);
  std::uint32_t ReadHex();
};

}  // namespace corvane
