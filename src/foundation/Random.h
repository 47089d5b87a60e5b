#pragma once

#include <cstdint>
#include <random>

namespace corvane {

/// The one source of chance, seeded by the system; tests and benchmarks seed it by a number to see the same again. Not
/// for keys and secrets. Main thread only.
class Random {
 public:
  static void Seed(std::uint32_t seed) { Source().seed(seed); }
  /// From `low` to `high`, both included.
  static std::int64_t Between(std::int64_t low, std::int64_t high) {
    return std::uniform_int_distribution(low, high)(Source());
  }

 private:
  static std::mt19937& Source() {
    static std::mt19937 source{std::random_device()()};
    return source;
  }
};

}  // namespace corvane
