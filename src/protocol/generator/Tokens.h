#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace schema {

/// A 128-bit hash of the schema.
class Digest {
 public:
  void Add(std::string_view word);
  std::string ToString() const;

 private:
  std::uint64_t a_ = 0xcbf29ce484222325, b_ = 0x9e3779b97f4a7c15;
};

/// Reads the words of a schema file.
class Tokens {
 public:
  Tokens(const std::filesystem::path& file, Digest& digest);

  bool AtEnd() const { return next_ == words_.size(); }
  std::string_view Peek() const { return AtEnd() ? std::string_view() : std::string_view(words_[next_].text); }
  std::string Where() const;

  bool Has(std::string_view word);
  void Expect(std::string_view word);
  std::string Name();
  bool IsNumber() const;
  int Number();
  /// Reads a quoted text, a number, true or false.
  std::string Value();

  /// Returns the comment lines directly above the next word.
  std::string CommentAbove() const;
  /// Returns the comment after the last word on the same line.
  std::string CommentBehind() const;

  [[noreturn]] void Fail(std::string_view wanted, std::string_view found) const;

 private:
  std::string ReadLine(std::string_view line);

  struct Word {
    std::string text;
    std::size_t line;
  };
  std::string Take() { return AtEnd() ? std::string() : words_[next_++].text; }

  std::string file_;
  std::vector<Word> words_;
  std::vector<std::string> comments_;  // one per line
  std::vector<bool> alone_;            // true for lines that contain only a comment
  std::size_t next_ = 0;
};

}  // namespace schema
