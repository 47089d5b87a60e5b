#pragma once

#include <stdexcept>
#include <string>

namespace corvane {

/// Root of the errors that this client raises itself. The kinds below exist where somebody tells them apart.
class Error : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A caller gave an argument that cannot be used; the message names it.
class ArgumentError : public Error {
 public:
  using Error::Error;
};

/// A key, row or member that was asked for is not there; the message names it.
class KeyError : public Error {
 public:
  using Error::Error;
};

/// A text or a stored value does not have the form it must have.
class FormatError : public Error {
 public:
  using Error::Error;
};

/// A number or date lies outside what its type can hold.
class OverflowError : public Error {
 public:
  using Error::Error;
};

/// Something was used that is absent: a destroyed object, a missing service, no local player.
class NullError : public Error {
 public:
  using Error::Error;
};

}  // namespace corvane
