/*
 * Checks that pixels survive being written as PNG and read back, that broken files are refused
 * with a FormatError, and that an off-screen display reports changes for as long as the returned
 * hold exists.
 */
#include "engine/drawing/Display.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace engine {
namespace {

TEST(Images, KeepAllPixelsInAPng) {
  Pixels pixels{3, 2, {}};
  for (int i = 0; i < 24; ++i) pixels.data.push_back(static_cast<std::uint8_t>(i * 37));
  const Pixels read = ReadImage(WritePng(pixels));
  EXPECT_EQ(read.width, 3);
  EXPECT_EQ(read.height, 2);
  EXPECT_EQ(read.data, pixels.data);
}

TEST(Images, RefuseBrokenFiles) {
  Pixels noise{64, 64, {}};
  // Noise hardly compresses, so the PNG of these 16384 bytes is longer than the 5000 bytes at
  // which it is cut below.
  for (std::uint32_t i = 0, value = 1; i < 64 * 64 * 4; ++i)
    noise.data.push_back(static_cast<std::uint8_t>((value = value * 1664525 + 1013904223) >> 24));
  const std::vector<std::uint8_t> png = WritePng(noise);
  const std::string bitmap = "BM......";
  const std::vector<std::uint8_t> cases[] = {
      {}, {0x89, 'P', 'N', 'G'}, {bitmap.begin(), bitmap.end()}, {png.begin(), png.begin() + 5000}};
  for (const auto& bytes : cases) EXPECT_THROW(ReadImage(bytes), corvane::FormatError) << bytes.size() << " bytes";
}

TEST(Display, ReportsChangesOfSizeAndSafeArea) {
  const auto display = Display::OffScreen({200, 100});
  EXPECT_EQ(display->SafeArea(), (Rect{0, 0, 200, 100}));
  std::vector<Rect> seen;
  auto hold = display->OnResize([&] { seen.push_back(display->SafeArea()); });
  display->SetSafeArea({20, 5, 170, 95});
  display->SetSize({400, 100});
  hold.reset();
  display->SetSize({100, 100});
  // Widening by 200 keeps the margins, so the area's width grows from 170 to 370. Once the hold is
  // gone, nothing more is added.
  EXPECT_EQ(seen, (std::vector<Rect>{{20, 5, 170, 95}, {20, 5, 370, 95}}));
  EXPECT_EQ(display->Picture().width, 100);
}

}  // namespace
}  // namespace engine
