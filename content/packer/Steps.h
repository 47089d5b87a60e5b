#pragma once

namespace corvane::content {

class Sources;

// A step turns some of the sources into others. It throws Error, naming the file, for what it cannot use.
// Each is declared here, defined in a file of its own and named in the table in Pack.cpp.

}  // namespace corvane::content
