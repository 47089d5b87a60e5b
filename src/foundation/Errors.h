#pragma once

#include <stdexcept>
#include <string>

namespace corvane {

/// Base of all errors of this client. Derived classes exist where callers handle them differently.
class Error : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A caller passed an unusable argument. The message names it.
class ArgumentError : public Error {
 public:
  using Error::Error;
};

/// A key, row or member does not exist. The message names it.
class KeyError : public Error {
 public:
  using Error::Error;
};

/// A text or stored value has the wrong format.
class FormatError : public Error {
 public:
  using Error::Error;
};

/// A number or date does not fit its type.
class OverflowError : public Error {
 public:
  using Error::Error;
};

/// The code used something missing: a destroyed object, an unregistered service, or the local player before the login.
class NullError : public Error {
 public:
  using Error::Error;
};

}  // namespace corvane
