/*
 * Splits a schema file into words and comments in the Tokens constructor, then hands the words out
 * one by one. next_ marks the next word and only moves forward; a mismatch in Expect, Name, Number
 * or Value ends in Fail, which throws. The words also feed the caller's Digest, so files that
 * share one add up to a single hash, which depends on their order and ignores comments.
 */
#include "protocol/generator/Tokens.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <fstream>
#include <stdexcept>

namespace schema {

void Digest::Add(std::string_view word) {
  for (const char c : word) {
    a_ = (a_ ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    b_ = (b_ + static_cast<unsigned char>(c)) * 0xff51afd7ed558ccd;
    b_ ^= b_ >> 32;
  }
  // Without the mark, "ab" "c" and "a" "bc" would leave the same a_.
  a_ = (a_ ^ 0xff) * 0x100000001b3;  // marks the end of a word
}

std::string Digest::ToString() const {
  // Two halves of 16 hex digits and the final zero. The padding keeps leading zeros, so the length
  // never varies.
  char text[33];
  std::snprintf(text, sizeof text, "%016llx%016llx", static_cast<unsigned long long>(a_),
                static_cast<unsigned long long>(b_));
  return text;
}

Tokens::Tokens(const std::filesystem::path& file, Digest& digest) : file_(file.filename().string()) {
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);) {
    const std::size_t before = words_.size();
    comments_.push_back(ReadLine(line));
    // A line with a bare # has an empty comment, so it counts as blank and ends a block for
    // CommentAbove.
    alone_.push_back(words_.size() == before && !comments_.back().empty());
  }
  for (const Word& word : words_) digest.Add(word.text);
}

/// Adds the words of a line and returns its comment.
std::string Tokens::ReadLine(std::string_view line) {
  const auto isLetter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.'; };
  // The constructor adds a line's comment after this call returns, so the size is the index of the
  // current line, counted from 0.
  const std::size_t number = comments_.size();
  const auto fail = [&](const char* what) {
    throw std::runtime_error(file_ + ":" + std::to_string(number + 1) + ": " + what + " " + std::string(line));
  };
  for (;;) {
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    if (line.empty()) return {};
    if (line[0] == '#') return std::string(line.substr(std::min(line.find_first_not_of("# "), line.size())));

    std::size_t length = 1;
    if (line[0] == '"') {
      // Without a closing quote, find returns npos and the sum wraps to 0. A # between quotes
      // stays part of the text.
      length = line.find('"', 1) + 1;
      if (length == 0) fail("a text without end:");
    } else if (line.starts_with("->") || line.starts_with("[]")) {
      // Must be tested before the single '-', which starts words such as -5.
      length = 2;
    } else if (isLetter(line[0]) || line[0] == '-') {
      while (length < line.size() && isLetter(line[length])) ++length;
    } else if (std::string_view("{}:=").find(line[0]) == std::string_view::npos) {
      fail("cannot read");
    }
    words_.push_back({std::string(line.substr(0, length)), number});
    line.remove_prefix(length);
  }
}

std::string Tokens::Where() const { return file_ + (AtEnd() ? ": end" : ":" + std::to_string(words_[next_].line + 1)); }

// Moves on only after a match. The word must not be empty: Peek() is empty at the end, and a match
// there would push next_ past the last word.
bool Tokens::Has(std::string_view word) {
  const bool found = Peek() == word;
  next_ += found;
  return found;
}

void Tokens::Expect(std::string_view word) {
  if (!Has(word)) Fail(word, Peek());
}

std::string Tokens::Name() {
  const std::string_view word = Peek();
  if (word.empty() || !(std::isalpha(static_cast<unsigned char>(word[0])) || word[0] == '_')) Fail("a name", word);
  return Take();
}

// Looks at the first character only, so -5 is no number here, but Value accepts it.
bool Tokens::IsNumber() const { return !AtEnd() && std::isdigit(static_cast<unsigned char>(Peek()[0])); }

int Tokens::Number() {
  if (!IsNumber()) Fail("a number", Peek());
  return std::stoi(Take());
}

std::string Tokens::Value() {
  const std::string_view word = Peek();
  const bool known = word == "true" || word == "false" || IsNumber() || word.starts_with('"') || word.starts_with('-');
  if (!known) Fail("a value", word);
  return Take();
}

std::string Tokens::CommentAbove() const {
  if (AtEnd()) return {};
  std::string text;
  const std::size_t line = words_[next_].line;
  std::size_t first = line;
  while (first > 0 && alone_[first - 1]) --first;
  for (; first < line; ++first) text += (text.empty() ? "" : " ") + comments_[first];
  return text;
}

// Needs at least one word to have been read. If another word follows on the same line, the result
// is empty, as the comment belongs to that later word.
std::string Tokens::CommentBehind() const {
  const std::size_t line = words_[next_ - 1].line;
  return AtEnd() || words_[next_].line != line ? comments_[line] : std::string();
}

void Tokens::Fail(std::string_view wanted, std::string_view found) const {
  throw std::runtime_error(Where() + ": \"" + std::string(found) + "\" instead of " + std::string(wanted));
}

}  // namespace schema
