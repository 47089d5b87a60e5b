/*
 * Plays generated silent clips and follows the volume of the music tracks as the Driver's time
 * runs. PlayMusic crossfades from the old track to the new one, and effects share a limited number
 * of places. Further tests cover the background state, damaged data and signal handling.
 */
#include "engine/sound/Sound.h"

#include <gtest/gtest.h>
#include <signal.h>

#include "engine/Driver.h"

namespace engine {
namespace {

/// Returns a silent clip.
SoundClipPtr Clip(std::string name, double seconds) {
  // With one byte per sample, this is also the number of bytes per second.
  constexpr std::uint32_t rate = 8000;
  const auto length = static_cast<std::uint32_t>(rate * seconds);
  auto file = std::make_shared<std::vector<std::uint8_t>>();
  const auto text = [&](std::string_view letters) { file->insert(file->end(), letters.begin(), letters.end()); };
  // WAV files store numbers with the lowest byte first.
  const auto number = [&](std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file->push_back(static_cast<std::uint8_t>(value >> i * 8));
  };
  // The size after RIFF leaves out the first 8 bytes of the file: 44 header bytes - 8 = 36, plus
  // the samples.
  text("RIFF"), number(36 + length, 4), text("WAVEfmt "), number(16, 4), number(1, 2), number(1, 2);
  number(rate, 4), number(rate, 4), number(1, 2), number(8, 2), text("data"), number(length, 4);
  // Eight-bit WAV samples are unsigned, so silence is 128, not 0.
  file->resize(file->size() + length, 128);
  return std::make_shared<SoundClip>(std::move(name), *file, file);
}

class SoundTest : public testing::Test {
 protected:
  /// Returns tracks with their volumes, such as "old 0.64, new 0.20".
  std::string Playing() const {
    std::string text;
    for (const Sound::Track& track : sound.Playing()) {
      char level[8];
      std::snprintf(level, sizeof level, "%.2f", track.level);
      text += (text.empty() ? "" : ", ") + track.clip->Name() + " " + level;
    }
    return text;
  }

  Driver driver{{.offScreen = true}};
  // Must stay below the driver: members are initialised in order, and the driver has to exist
  // before Sound::Current is asked.
  Sound& sound = Sound::Current();
};

TEST_F(SoundTest, FadesBetweenTracksAndOut) {
  sound.PlayMusic(Clip("main", 1));
  driver.RunFor(0.1);
  EXPECT_EQ(Playing(), "main 0.20");
  driver.RunFor(3);
  EXPECT_EQ(Playing(), "main 1.00");

  sound.PlayMusic(Clip("combat", 1));
  driver.RunFor(0.2);
  // The distance to the target shrinks to 0.8 in 0.1 seconds: the old track has 0.8 * 0.8 = 0.64
  // left after 0.2, and the new one has the rest.
  EXPECT_EQ(Playing(), "main 0.64, combat 0.36");
  sound.PlayMusic(Clip("boss", 1));  // replaces the track that was fading in
  driver.RunFor(0.1);
  // The old track goes on from 0.64 to 0.51, while the new one starts from silence.
  EXPECT_EQ(Playing(), "main 0.51, boss 0.20");
  driver.RunFor(3);
  EXPECT_EQ(Playing(), "boss 1.00");

  sound.FadeOutMusic();
  driver.RunFor(0.2);
  // Fading out is slower than crossfading: 0.9 * 0.9 = 0.81.
  EXPECT_EQ(Playing(), "boss 0.81");
  driver.SetFocused(false);
  driver.RunFor(1);
  // A second in the background leaves the fade where it was.
  EXPECT_EQ(Playing(), "boss 0.81");
  EXPECT_FALSE(sound.PlayEffect(Clip("click", 0.1))) << "the game is in the background";
  driver.SetFocused(true);
  driver.RunFor(6);
  EXPECT_EQ(Playing(), "boss 0.00");
}

TEST_F(SoundTest, SignalsStillEndAProgramWithoutAWindow) {
  sound.PlayMusic(Clip("track", 5));
  struct sigaction action;
  // Without a new action, sigaction just reads the current one. SDL can install its own handler,
  // which turns SIGTERM into a quit event that a program without a window might not handle.
  sigaction(SIGTERM, nullptr, &action);
  EXPECT_EQ(action.sa_handler, SIG_DFL);
}

TEST_F(SoundTest, ABrokenTrackLeavesTheOldOnePlaying) {
  sound.PlayMusic(Clip("main", 1));
  driver.RunFor(3);
  // Static, because the clip gets no owner that would keep these bytes alive.
  static constexpr std::uint8_t noise[] = {1, 2, 3, 4, 5, 6, 7, 8};
  const auto broken = std::make_shared<SoundClip>("broken", noise, nullptr);
  sound.PlayMusic(broken);
  driver.RunFor(1);
  EXPECT_EQ(Playing(), "main 1.00");
  EXPECT_FALSE(sound.PlayEffect(broken));
}

TEST_F(SoundTest, LimitsSimultaneousEffects) {
  const SoundClipPtr click = Clip("click", 0.5);
  int played = 0;
  while (sound.PlayEffect(click) && played < 100) ++played;
  EXPECT_EQ(played, 8);
  // The clips last 0.5 seconds: all places are still taken at 0.4 and free again at 0.6.
  driver.RunFor(0.4);
  EXPECT_FALSE(sound.CanPlayEffect());
  driver.RunFor(0.2);
  EXPECT_TRUE(sound.PlayEffect(click));
}

}  // namespace
}  // namespace engine
