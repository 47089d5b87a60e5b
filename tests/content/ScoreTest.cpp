#include "content/packer/Score.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/sound/Sound.h"
#include "foundation/Errors.h"
#include "foundation/Json.h"

namespace corvane::content {
namespace {

Recording Play(const std::string& score) { return PlayScore(JsonObject::Parse(score)); }

float Loudness(const std::vector<float>& ear, double from, double to) {
  float loudest = 0;
  for (auto i = std::size_t(from * Recording::rate); i < std::size_t(to * Recording::rate); ++i)
    loudest = std::max(loudest, std::abs(ear[i]));
  return loudest;
}

TEST(Score, PlaysNotesAtTheirTimeAndPitch) {
  const Recording played =
      Play(R"({"tempo": 120, "voices": [{"instrument": "bass", "side": -1, "notes": ["-:2 A4:2"]}]})");
  ASSERT_EQ(played.left.size(), 2u * Recording::rate);
  EXPECT_EQ(Loudness(played.left, 0, 0.99), 0);
  EXPECT_EQ(Loudness(played.right, 0, 2), 0);
  int waves = 0;
  for (std::size_t i = Recording::rate * 5 / 4; i < Recording::rate * 7 / 4; ++i)
    waves += played.left[i - 1] < 0 && played.left[i] >= 0;
  EXPECT_NEAR(waves, 220, 1);

  engine::Driver driver({.offScreen = true});
  const std::string file = WriteVorbis(played);
  const std::span bytes(reinterpret_cast<const std::uint8_t*>(file.data()), file.size());
  EXPECT_TRUE(engine::Sound::Current().PlayEffect(std::make_shared<engine::SoundClip>("played", bytes, nullptr)));
}

TEST(Score, ALoopBeginsWithTheEchoOfItsEnd) {
  const std::string voices = R"("voices": [{"instrument": "harp", "notes": ["-:3 C4:1"]}]})";
  EXPECT_GT(Loudness(Play(R"({"loops": true, )" + voices).left, 0, 0.1), 0.05f);
  EXPECT_EQ(Loudness(Play("{" + voices).left, 0, 0.1), 0);
}

TEST(Score, FadesWhileItRingsOut) {
  const Recording played = Play(R"({"ringsOut": 1, "voices": [{"instrument": "harp", "notes": ["C4:0.2"]}]})");
  ASSERT_EQ(played.left.size(), std::size_t(1.2 * Recording::rate));
  EXPECT_GT(Loudness(played.left, 0.4, 0.5), 0.2f);
  EXPECT_LT(Loudness(played.left, 1.1, 1.2), 0.05f);
}

TEST(Score, SaysWhatIsWrong) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"voices": [{"instrument": "kazoo", "notes": []}]})", "'kazoo'"},
      {R"({"voices": [{"instrument": "harp", "notes": ["C4 H4"]}]})", "'H4'"},
      {R"({"loops": true, "voices": [{"instrument": "harp", "notes": ["C4"]}, {"instrument": "bell", "notes": ["C4 C4"]}]})",
       "The harp plays 1"},
      {R"({})", "voices"},
  };
  for (const auto& [score, told] : cases) {
    try {
      Play(score);
      ADD_FAILURE() << score;
    } catch (const Error& error) {
      EXPECT_NE(std::string(error.what()).find(told), std::string::npos) << error.what();
    }
  }
}

}  // namespace
}  // namespace corvane::content
