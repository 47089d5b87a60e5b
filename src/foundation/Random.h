#pragma once

#include <bit>
#include <cstdint>
#include <random>

namespace corvane {

/// The random source of the game. The system seeds it; tests, benchmarks and reproduced battles use a fixed seed and
/// get the same results in every build. Not for keys and secrets. Main thread only.
class Random {
 public:
  static void Seed(std::uint64_t seed) { state = {Mix(seed), Mix(seed)}; }
  /// Includes both limits.
  static std::int64_t Between(std::int64_t low, std::int64_t high) {
    const std::uint64_t range = static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low) + 1;
    const std::uint64_t part = range == 0 ? Next() : static_cast<std::uint64_t>(Wide{Next()} * range >> 64);
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(low) + part);
  }
  /// Returns an index into a list, which must not be empty.
  static std::size_t Index(std::size_t count) {
    return static_cast<std::size_t>(Between(0, static_cast<std::int64_t>(count) - 1));
  }
  /// Returns 0.00 to 0.99 in steps of 0.01. A chance succeeds if the roll is below it.
  static float rollPercent() { return static_cast<float>(Between(0, 99)) / 100.0f; }

 private:
  __extension__ using Wide = unsigned __int128;
  struct State {
    std::uint64_t a;
    std::uint64_t b;
  };

  /// Advances the seed and mixes its bits.
  static std::uint64_t Mix(std::uint64_t& seed) {
    std::uint64_t z = seed += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return z ^ (z >> 31);
  }
  static std::uint64_t Next() {
    const std::uint64_t result = std::rotl(state.a + state.b, 17) + state.a;
    const std::uint64_t b = state.a ^ state.b;
    state = {std::rotl(state.a, 49) ^ b ^ (b << 21), std::rotl(b, 28)};
    return result;
  }
  static State FromSystem() {
    std::random_device device;
    std::uint64_t seed = std::uint64_t{device()} << 32 | device();
    return {Mix(seed), Mix(seed)};
  }

  static inline State state = FromSystem();

 public:
  /// Uses a fixed seed while this object exists. The previous sequence then continues.
  class Seeded {
   public:
    explicit Seeded(std::uint64_t seed) : before_(state) { Seed(seed); }
    ~Seeded() { state = before_; }
    Seeded(const Seeded&) = delete;
    Seeded& operator=(const Seeded&) = delete;

   private:
    const State before_;
  };
};

}  // namespace corvane
