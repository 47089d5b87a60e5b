// Encodes and decodes 1,000 hero records with the generated codec, a hand-written one for this record, and protobuf.
#include <benchmark/benchmark.h>

#include "heroes.pb.h"
#include "protocol/Wire.h"
#include "protocol/heroes.h"

namespace {

using corvane::BenchHero;
using corvane::BenchHeroes;
using corvane::BenchStat;
using Bytes = std::vector<std::uint8_t>;

/// A codec as one would write it by hand: same format, every read checked, texts copied unchanged.
namespace hand {

struct Stat {
  std::string key;
  float value = 0;
};

struct Hero {
  std::array<std::uint8_t, 16> id{};
  std::int32_t stars = 0, level = 0;
  std::string name, element, role, faction;
  std::int32_t xp = 0, rank = 0, power = 0, speed = 0, attack = 0, defense = 0;
  std::vector<Stat> stats;
};

// Writes over the vector from its beginning. The vector's size is the room available and size_ the
// part in use, so the vector has its true length only after the destructor has cut it.
class Writer {
 public:
  explicit Writer(Bytes& out) : out_(out) {}
  ~Writer() { out_.resize(size_); }

  void Raw(const void* data, std::size_t size) {
    // Doubling keeps resizes rare: if 100 bytes fill the buffer and 16 more come, it grows to 232.
    // A buffer reused for the same data already has the full length and does not grow at all.
    if (out_.size() - size_ < size) out_.resize((size_ + size) * 2);
    std::memcpy(out_.data() + size_, data, size);
    size_ += size;
  }
  void Int(std::uint32_t value) {
    // The format puts the highest byte first, so on a little-endian machine the value 1 is swapped
    // and written as 00 00 00 01.
    value = __builtin_bswap32(value);
    Raw(&value, sizeof value);
  }
  void Float(float value) { Int(std::bit_cast<std::uint32_t>(value)); }
  // Writes seven bits per byte, the lowest first, with the high bit set while more bytes follow.
  // 1000 becomes E8 07: the low seven bits are 104, or 68 in hex, plus the high bit, and 1000 >> 7
  // is 7.
  void Count(std::size_t value) {
    std::uint8_t bytes[4];
    std::size_t size = 0;
    // After three such bytes the fourth takes eight bits without a mark, so a count must fit into
    // 3 * 7 + 8 = 29 bits.
    for (; size < 3 && value >= 0x80; value >>= 7) bytes[size++] = static_cast<std::uint8_t>(value | 0x80);
    bytes[size++] = static_cast<std::uint8_t>(value);
    Raw(bytes, size);
  }
  void Text(const std::string& text) {
    Count(text.size());
    Raw(text.data(), text.size());
  }

 private:
  Bytes& out_;
  std::size_t size_ = 0;
};

// Reads in the order in which Writer wrote. The bytes are not copied, so they must outlive the
// reader.
class Reader {
 public:
  explicit Reader(const Bytes& bytes) : at_(bytes.data()), end_(at_ + bytes.size()) {}
  bool failed = false;

  bool Raw(void* data, std::size_t size) {
    // A failed read leaves data and position as they were. The flag is never reset, so a caller
    // can read on and check it once at the end.
    if (static_cast<std::size_t>(end_ - at_) < size) return failed = true, false;
    std::memcpy(data, at_, size);
    at_ += size;
    return true;
  }
  std::int32_t Int() {
    // The zero is what the caller gets if the bytes have run out.
    std::uint32_t value = 0;
    Raw(&value, sizeof value);
    return static_cast<std::int32_t>(__builtin_bswap32(value));
  }
  float Float() { return std::bit_cast<float>(Int()); }
  // Reverses Writer::Count: for E8 07 the first byte gives 104 and the second adds 7 << 7 = 896,
  // which makes 1000.
  std::size_t Count() {
    std::size_t value = 0;
    for (int i = 0; i < 4; ++i) {
      std::uint8_t byte = 0;
      // Raw has set the flag already, and a count of 0 lets the caller's loop end at once.
      if (!Raw(&byte, 1)) return 0;
      // The fourth byte is the last in any case, so all its eight bits belong to the value.
      if (i == 3) return value | static_cast<std::size_t>(byte) << 21;
      value |= static_cast<std::size_t>(byte & 0x7F) << (7 * i);
      if (byte < 0x80) break;
    }
    if (value > static_cast<std::size_t>(end_ - at_)) return failed = true, 0;
    return value;
  }
  void Text(std::string& text) {
    const std::size_t size = Count();
    text.assign(reinterpret_cast<const char*>(at_), size);
    at_ += size;
  }

 private:
  const std::uint8_t* at_;
  const std::uint8_t* end_;
};

// The order of the fields is the format. It must match Decode and the generated codec, with which
// EncodeByHand compares the bytes.
void Encode(const std::vector<Hero>& heroes, Bytes& out) {
  Writer w(out);
  w.Count(heroes.size());
  for (const Hero& h : heroes) {
    // The id has a fixed size, so no count precedes it.
    w.Raw(h.id.data(), h.id.size());
    w.Int(h.stars), w.Int(h.level);
    w.Text(h.name), w.Text(h.element), w.Text(h.role), w.Text(h.faction);
    w.Int(h.xp), w.Int(h.rank), w.Int(h.power), w.Int(h.speed), w.Int(h.attack), w.Int(h.defense);
    w.Count(h.stats.size());
    for (const Stat& s : h.stats) w.Text(s.key), w.Float(s.value);
  }
}

bool Decode(const Bytes& bytes, std::vector<Hero>& heroes) {
  Reader r(bytes);
  heroes.resize(r.Count());
  for (Hero& h : heroes) {
    r.Raw(h.id.data(), h.id.size());
    // The comma operator evaluates from left to right, which keeps the reads in the order of the
    // format.
    h.stars = r.Int(), h.level = r.Int();
    r.Text(h.name), r.Text(h.element), r.Text(h.role), r.Text(h.faction);
    h.xp = r.Int(), h.rank = r.Int(), h.power = r.Int(), h.speed = r.Int(), h.attack = r.Int(), h.defense = r.Int();
    h.stats.resize(r.Count());
    for (Stat& s : h.stats) r.Text(s.key), s.value = r.Float();
  }
  // After a failure the heroes may be partly filled, so they are only usable if this returns true.
  return !r.failed;
}

}  // namespace hand

const char* const elements[] = {"Fire", "Water", "Wind", "Light", "Dark"};
const char* const statKeys[] = {"attack", "defense", "speed", "critRate"};

// Depends on nothing but the index, so all codecs get the same data in every run. Hero 7, for
// example, has 2 stars, level 7 and the element Wind.
BenchHeroes MakeHeroes() {
  BenchHeroes all;
  all.heroes.resize(1000);
  for (int i = 0; i < 1000; ++i) {
    BenchHero& h = all.heroes[i];
    // The product is computed in unsigned 64-bit arithmetic and may wrap, which gives ids with
    // varied bytes instead of mostly zeros.
    h.id = corvane::QxGukey(i * 0x9E3779B97F4A7C15u, i);
    h.stars = i % 6 + 1, h.level = i % 60;
    h.name = "hero_" + std::to_string(i), h.element = elements[i % 5], h.role = "Defender", h.faction = "Northern";
    h.xp = i * 977, h.rank = i % 5, h.power = i * 31, h.speed = 90 + i % 40, h.attack = 300 + i, h.defense = 200 + i;
    for (const char* key : statKeys) {
      BenchStat& stat = h.stats.emplace_back();
      stat.key = key, stat.value = i * 0.25f;
    }
  }
  return all;
}

Bytes Encoded(const BenchHeroes& heroes) {
  Bytes bytes;
  corvane::WireWriter writer(bytes);
  heroes.ToBinary(writer);
  return bytes;
}

// Converts the same heroes field by field, so that the protobuf figures can be compared with the
// others.
pb::Heroes MakeProtobuf() {
  pb::Heroes all;
  for (const BenchHero& from : MakeHeroes().heroes) {
    pb::Hero& h = *all.add_heroes();
    const auto id = from.id.ToBytes();
    h.set_id(id.data(), id.size());
    h.set_stars(from.stars), h.set_level(from.level);
    h.set_name(from.name), h.set_element(from.element), h.set_role(from.role), h.set_faction(from.faction);
    h.set_xp(from.xp), h.set_rank(from.rank), h.set_power(from.power);
    h.set_speed(from.speed), h.set_attack(from.attack), h.set_defense(from.defense);
    for (const BenchStat& stat : from.stats) {
      pb::Stat& s = *h.add_stats();
      s.set_key(stat.key), s.set_value(stat.value);
    }
  }
  return all;
}

void EncodeGenerated(benchmark::State& state) {
  const BenchHeroes heroes = MakeHeroes();
  Bytes out;
  for (auto _ : state) {
    // Clearing keeps the capacity, so the buffer of the first round serves the later ones.
    out.clear();
    corvane::WireWriter writer(out);
    heroes.ToBinary(writer);
    benchmark::DoNotOptimize(out.data());
  }
}

void EncodeByHand(benchmark::State& state) {
  const Bytes wire = Encoded(MakeHeroes());
  std::vector<hand::Hero> heroes;
  // The heroes come from the bytes of the generated codec, so the comparison after the loop tests
  // both hand-written directions against it.
  hand::Decode(wire, heroes);
  Bytes out;
  for (auto _ : state) {
    hand::Encode(heroes, out);
    benchmark::DoNotOptimize(out.data());
  }
  if (out != wire) state.SkipWithError("the codecs differ");
}

void EncodeProtobuf(benchmark::State& state) {
  const pb::Heroes heroes = MakeProtobuf();
  // Kept outside the loop so that its memory is reused, like the buffers of the other encoders.
  std::string out;
  for (auto _ : state) {
    heroes.SerializeToString(&out);
    benchmark::DoNotOptimize(out.data());
  }
}

void DecodeGenerated(benchmark::State& state) {
  const Bytes wire = Encoded(MakeHeroes());
  for (auto _ : state) {
    // A new object in each round means that allocating and freeing all texts and lists is part of
    // the measured time, as in the other two decoders.
    BenchHeroes heroes;
    corvane::WireReader reader(wire);
    heroes.FromBinary(reader);
    if (reader.Failed() || heroes.heroes.size() != 1000) state.SkipWithError("cannot decode");
  }
}

void DecodeByHand(benchmark::State& state) {
  const Bytes wire = Encoded(MakeHeroes());
  for (auto _ : state) {
    std::vector<hand::Hero> heroes;
    if (!hand::Decode(wire, heroes)) state.SkipWithError("cannot decode");
  }
}

void DecodeProtobuf(benchmark::State& state) {
  // Protobuf has its own format, so it decodes its own bytes and not those of the shared format.
  const std::string wire = MakeProtobuf().SerializeAsString();
  for (auto _ : state) {
    pb::Heroes heroes;
    if (!heroes.ParseFromString(wire)) state.SkipWithError("cannot decode");
  }
}

BENCHMARK(EncodeGenerated);
BENCHMARK(EncodeByHand);
BENCHMARK(EncodeProtobuf);
BENCHMARK(DecodeGenerated);
BENCHMARK(DecodeByHand);
BENCHMARK(DecodeProtobuf);

}  // namespace
