/*
 * Writes and reads archives whose assets are compressed one by one behind a compressed index. Pack
 * builds the archive in memory. The constructor turns the index into spans that point into the
 * mapped file and checks that the sizes add up to exactly the file's length; Read later expands a
 * single asset into a buffer of its own. ContentHash works on any bytes and does not depend on the
 * format.
 */
#include "assets/Bundle.h"

#include <openssl/evp.h>
#include <zstd.h>

#include <charconv>

#include "foundation/Errors.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

// File format: this mark, the size of the packed index as text, a line feed, the index, and the assets. Each line of
// the index has the name, packed size and size of an asset.
constexpr std::string_view mark = "corvane bundle 1 ";
// Sizes come from the file and decide how much memory is allocated, so the constructor rejects
// assets over 1 GiB and an index over 16 MiB first.
constexpr std::size_t largestAsset = std::size_t{1} << 30;
constexpr std::size_t largestIndex = std::size_t{1} << 24;

std::string Compress(std::string_view data, Bundle::Packing packing) {
  const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
  ZSTD_CCtx_setParameter(context.get(), ZSTD_c_compressionLevel, packing == Bundle::Packing::Small ? 19 : 12);
  // Adds a checksum to the end of each frame, which zstd verifies when it unpacks the whole frame.
  ZSTD_CCtx_setParameter(context.get(), ZSTD_c_checksumFlag, 1);
  // The bound is the worst case for this size, so the output fits even if the data does not
  // shrink.
  std::string packed(ZSTD_compressBound(data.size()), '\0');
  const std::size_t size = ZSTD_compress2(context.get(), packed.data(), packed.size(), data.data(), data.size());
  if (ZSTD_isError(size)) throw Error(std::string("Cannot compress: ") + ZSTD_getErrorName(size));
  packed.resize(size);
  return packed;
}

/// The data must have exactly `size` bytes. Returns false if it is damaged.
bool Expand(std::span<const std::uint8_t> packed, void* target, std::size_t size) {
  // Reusing the context saves its allocation on each read. It is kept per thread because a context
  // must not be used by two threads at once.
  thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
  // Zstd returns errors as values near the top of the size_t range, far above the permitted sizes,
  // so one comparison covers both errors and a wrong length.
  return ZSTD_decompressDCtx(context.get(), target, size, packed.data(), packed.size()) == size;
}

/// Unpacks only the first `size` bytes.
bool ExpandStart(std::span<const std::uint8_t> packed, void* target, std::size_t size) {
  // A context of its own, because the stream is usually abandoned in the middle of a frame.
  const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
  ZSTD_inBuffer in{packed.data(), packed.size(), 0};
  ZSTD_outBuffer out{target, size, 0};
  while (out.pos < size) {
    const std::size_t before = in.pos + out.pos;
    // A step that neither consumes nor produces anything means that the input has ended too early.
    // Without this test the loop would never finish.
    if (ZSTD_isError(ZSTD_decompressStream(context.get(), &out, &in)) || in.pos + out.pos == before) return false;
  }
  return true;
}

/// Reads a number up to `end` and skips `end`.
std::size_t TakeNumber(std::string_view& text, char end) {
  std::size_t number = 0;
  const auto [at, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Overflow counts as an error too. The end of the text is tested before `*at` is read.
  if (error != std::errc() || at == text.data() + text.size() || *at != end) throw FormatError("a number is missing");
  text.remove_prefix(static_cast<std::size_t>(at + 1 - text.data()));
  return number;
}

}  // namespace

Bundle::Bundle(std::string name, engine::MappedFile file) : name_(std::move(name)), file_(std::move(file)) {
  const auto bytes = file_.Bytes();
  std::string_view head(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  try {
    if (!head.starts_with(mark)) throw FormatError("it has no bundle header");
    head.remove_prefix(mark.size());
    const std::size_t packedSize = TakeNumber(head, ' ');
    const std::size_t indexSize = TakeNumber(head, '\n');
    if (indexSize > largestIndex) throw FormatError("its index is too long");
    std::string index(indexSize, '\0');
    // `head` has been shortened only from the front, so its length is also the number of bytes
    // after the header.
    auto rest = bytes.last(head.size());
    if (packedSize > rest.size() || !Expand(rest.first(packedSize), index.data(), index.size()))
      throw FormatError("its index is damaged");
    rest = rest.subspan(packedSize);

    for (std::string_view line = index; !line.empty();) {
      // Without a tab, `find` returns npos and the minimum keeps the cut inside the line. The text
      // is then used up, and TakeNumber throws.
      const std::size_t nameEnd = std::min(line.find('\t'), line.size() - 1);
      std::string asset(line.substr(0, nameEnd));
      line.remove_prefix(nameEnd + 1);
      const std::size_t packed = TakeNumber(line, '\t'), size = TakeNumber(line, '\n');
      if (packed > rest.size() || size > largestAsset) throw FormatError("it ends inside '" + asset + "'");
      // The index stores no offsets; each asset starts where the previous one ends. Packed sizes
      // of 10 and 5 give the bytes 0 to 9 and 10 to 14 after the index. If a name occurs twice,
      // the first entry stays, but its successor's bytes are still skipped.
      places_.emplace(std::move(asset), Place{rest.first(packed), size});
      rest = rest.subspan(packed);
    }
    if (!rest.empty()) throw FormatError("it is too long");
  } catch (const FormatError& error) {
    throw FormatError("'" + name_ + "' is not a valid bundle: " + error.what());
  }
}

BundlePtr Bundle::Open(const std::string& name, const std::filesystem::path& file) {
  auto mapped = engine::MappedFile::Open(file);
  return mapped ? std::make_shared<const Bundle>(name, *std::move(mapped)) : nullptr;
}

AssetData Bundle::Read(std::string_view asset, std::size_t most) const {
  const auto place = places_.find(LowerCase(asset));
  if (place == places_.end()) return {};
  const auto& [packed, wholeSize] = place->second;
  const std::size_t size = std::min(wholeSize, most);
  const std::shared_ptr<std::uint8_t[]> data(new std::uint8_t[size]);
  // Expand accepts only the exact full size. With `most` at 65536, an asset of 200000 bytes goes
  // through ExpandStart, while one of 40000 bytes is unpacked completely and its checksum
  // verified.
  if (!(size < wholeSize ? ExpandStart : Expand)(packed, data.get(), size))
    throw FormatError("'" + place->first + "' in the bundle '" + name_ + "' is damaged");
  // The buffer is its own owner, so the result does not depend on the bundle or its mapping.
  return {data, {data.get(), size}};
}

std::vector<std::string> Bundle::Names() const {
  std::vector<std::string> names;
  for (const auto& [name, place] : places_) names.push_back(name);
  return names;
}

std::string Bundle::Pack(const std::map<std::string, std::string_view>& assets, Packing packing) {
  std::string index, content;
  for (const auto& [name, data] : assets) {
    const std::string packed = Compress(data, packing);
    // Lower case is required because Read converts the requested name before it searches. Index
    // lines and contents must be appended in the same order, as positions follow from the sizes
    // alone.
    index += LowerCase(name) + '\t' + std::to_string(packed.size()) + '\t' + std::to_string(data.size()) + '\n';
    content += packed;
  }
  const std::string packedIndex = Compress(index, packing);
  return std::string(mark) + std::to_string(packedIndex.size()) + ' ' + std::to_string(index.size()) + '\n' +
         packedIndex + content;
}

std::string ContentHash(std::string_view content) {
  std::uint8_t digest[EVP_MAX_MD_SIZE];
  if (!EVP_Digest(content.data(), content.size(), digest, nullptr, EVP_sha256(), nullptr))
    throw Error("Cannot compute a hash");
  std::string text;
  // Uses the first 16 of the 32 bytes of the SHA-256 digest, with the high half of each byte
  // first: 0xA7 becomes "a7".
  for (int i = 0; i < 16; ++i)
    for (const int half : {digest[i] >> 4, digest[i] & 15}) text += "0123456789abcdef"[half];
  return text;
}

}  // namespace corvane
