/*
 * Checks when a cache of texture copies lets go, with a budget of two 64-byte textures and three
 * textures to draw. The test keeps its own pointer to each copy, so a use count above 1 means that
 * the cache still holds it.
 */
#include "engine/drawing/TextureCopies.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(TextureCopiesTest, DropsOldCopiesIfMemoryIsFullOrTheTextureIsGone) {
  constexpr std::size_t bytes = 4 * 4 * 4;
  using Copy = std::shared_ptr<int>;
  TextureCopies<Copy> copies(2 * bytes);
  std::shared_ptr<Texture> textures[3];
  Copy made[3];
  for (int i = 0; i < 3; ++i) {
    textures[i] = std::make_shared<Texture>(Pixels{4, 4, std::vector<std::uint8_t>(bytes)});
    made[i] = std::make_shared<int>(i);
  }
  const auto draw = [&](int which) {
    copies.Get(*textures[which], 0, [&](const Pixels&, Texture::Rows, Copy& copy) { copy = made[which]; });
    copies.EndFrame(true);
    corvane::Clock::Skip(corvane::TimeSpan::FromSeconds(11));
    for (int frame = 0; frame < 2; ++frame) copies.EndFrame(true);
  };
  const auto kept = [&] {
    std::string all;
    for (const Copy& copy : made) all += copy.use_count() > 1 ? '1' : '0';
    return all;
  };
  draw(0);
  draw(1);
  EXPECT_EQ(kept(), "110");
  draw(2);
  EXPECT_EQ(kept(), "011") << "the oldest is dropped";
  // This leaves the cache as the copy's last user; the next frames must release it although memory
  // suffices.
  textures[2] = nullptr;
  draw(1);
  EXPECT_EQ(kept(), "010");
}

}  // namespace
}  // namespace engine
