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
  Head head;
  if (data.size() < sizeof head || std::memcmp(data.data(), head.mark, sizeof head.mark) != 0)
    return engine::ReadImage(data);
  std::memcpy(&head, data.data(), sizeof head);
  const auto pixels = data.subspan(sizeof head);
  if (head.width < 1 || head.height < 1 || head.width > largestSide || head.height > largestSide ||
      pixels.size() != std::size_t(head.width) * std::size_t(head.height) * 4)
    throw corvane::FormatError("Broken picture: its size is wrong");
  return {head.width, head.height, {pixels.begin(), pixels.end()}};
}

}  // namespace corvane
