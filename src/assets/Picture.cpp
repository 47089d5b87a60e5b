#include "assets/Picture.h"

#include <cstring>

#include "engine/drawing/Display.h"
#include "foundation/Errors.h"

namespace corvane {
namespace {

struct Head {
  char mark[8] = {'p', 'i', 'c', 't', 'u', 'r', 'e', '1'};
  std::int32_t width = 0;
  std::int32_t height = 0;
};
constexpr std::int32_t largestSide = 1 << 14;

/// Returns nothing for other formats.
std::optional<Head> ReadHead(std::span<const std::uint8_t> data) {
  Head head;
  if (data.size() < sizeof head || std::memcmp(data.data(), head.mark, sizeof head.mark) != 0) return {};
  std::memcpy(&head, data.data(), sizeof head);
  if (head.width < 1 || head.height < 1 || head.width > largestSide || head.height > largestSide)
    throw FormatError("Broken picture: its size is wrong");
  return head;
}
std::size_t BytesOf(const Head& head) { return std::size_t(head.width) * std::size_t(head.height) * 4; }

}  // namespace

std::string StorePicture(const engine::Pixels& pixels) {
  Head head;
  head.width = pixels.width;
  head.height = pixels.height;
  std::string data(sizeof head + pixels.data.size(), '\0');
  std::memcpy(data.data(), &head, sizeof head);
  std::memcpy(data.data() + sizeof head, pixels.data.data(), pixels.data.size());
  return data;
}

engine::Pixels ReadPicture(std::span<const std::uint8_t> data) {
  const auto head = ReadHead(data);
  if (!head) return engine::ReadImage(data);
  const auto pixels = data.subspan(sizeof *head);
  if (pixels.size() != BytesOf(*head)) throw FormatError("Broken picture: its size is wrong");
  return {head->width, head->height, {pixels.begin(), pixels.end()}};
}

std::shared_ptr<const engine::Texture> ReadTexture(std::span<const std::uint8_t> data,
                                                   std::function<engine::Pixels()> again) {
  const auto head = again ? ReadHead(data) : std::nullopt;
  if (head && data.size() - sizeof *head < BytesOf(*head))
    return std::make_shared<const engine::Texture>(engine::Pixels{head->width, head->height, {}}, std::move(again));
  return std::make_shared<const engine::Texture>(ReadPicture(data), std::move(again));
}

}  // namespace corvane
