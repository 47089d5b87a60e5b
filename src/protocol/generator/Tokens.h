#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace schema {

/// 128 bits that tell one schema from another.
class Digest {
 public:
  void Add(std::string_view word);
  std::string ToString() const;

 private:
  std::uint64_t a_ = 0xcbf29ce484222325, b_ = 0x9e3779b97f4a7c15;
};

/// The words of one schema file, read one after the other.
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
  /// A text in quotes, a number, true or false.
  std::string Value();

  /// The lines of comment that end right above the next word.
  std::string CommentAbove() const;
  /// The comment behind the last word, on its line.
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
  std::vector<std::string> comments_;  // by line
  std::vector<bool> alone_;            // whether a line has nothing but its comment
  std::size_t next_ = 0;
};

}  // namespace schema
