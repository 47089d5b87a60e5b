/*
 * Tests volumes, music and effects of a SoundManager by asking engine::Sound what plays: music by
 * the names of the tracks, effects by the places still free. Decoding takes real time while
 * playback follows the driver's time, so the tests have to let both pass.
 */
#include "ui/SoundManager.h"

#include <chrono>
#include <thread>

#include "engine/Templates.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class SoundManagerTest : public engine::Stage {
 protected:
  std::string Music() const {
    std::string names;
    for (const engine::Sound::Track& track : engine::Sound::Current().Playing())
      names += (names.empty() ? "" : ", ") + track.clip->Name();
    return names;
  }
  /// A worker decodes the track, which takes real time.
  void AwaitMusic() {
    // Waits for at most 1000 rounds of 10 ms, about 10 s. It returns quietly if nothing plays, and
    // the caller's check then fails.
    for (int i = 0; i < 1000 && Music().empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      driver.RunFor(0.1);
    }
  }
  SoundManager& sounds = root.Add<SoundManager>();
};

TEST_F(SoundManagerTest, VolumesAreStoredOnlyWhenSaved) {
  EXPECT_EQ(sounds.getMusicVolume(), 0.5f);
  sounds.changeMusicVolume(0.8f, false);
  EXPECT_EQ(sounds.getMusicVolume(), 0.5f);
  sounds.changeMusicVolume(0.8f, true);
  sounds.changeSFXVolume(0.2f, true);
  EXPECT_EQ(sounds.getMusicVolume(), 0.8f);
  EXPECT_EQ(engine::Preferences::GetFloat("sfx_volume"), 0.2f);
}

TEST_F(SoundManagerTest, OnlyTheLastRequestedTrackPlays) {
  const LogLines log;
  sounds.changeMusicTrack("mainmusic");
  sounds.changeMusicTrack("combatmusic");
  AwaitMusic();
  driver.RunFor(4);
  // Music() joins the names with ", ", so a first track still playing beside the second would show
  // up here.
  EXPECT_EQ(Music(), "combatmusic");
  // An unknown name is logged and leaves the current track playing.
  sounds.changeMusicTrack("nothing");
  driver.RunFor(1);
  EXPECT_EQ(Music(), "combatmusic");
  EXPECT_TRUE(log.Contain("missing audio clip"));
}

TEST_F(SoundManagerTest, EffectsAndTapsMakeSounds) {
  const auto effects = [this] {  // counts the effects that play, and lets them end
    // Counts by filling up: if one of 8 places is taken, 7 more effects fit, and 8 - 7 = 1.
    int free = 0;
    while (engine::Sound::Current().CanPlayEffect()) sounds.PlayBuiltIn("reward"), ++free;
    driver.RunFor(8);
    return 8 - free;
  };
  sounds.PlaySFX("battle\\won\\battle_won");
  driver.RunFor(0.1);  // a worker decodes it
  EXPECT_EQ(effects(), 1);
  engine::SceneObject& button = engine::Templates::Build("PrimaryButton", &root);
  button.SetActive(true);
  driver.Step();
  EXPECT_TRUE(engine::Touch::ClickOn(button));
  EXPECT_EQ(effects(), 1);
  const LogLines log;
  sounds.PlaySFX("nowhere\\nothing");
  EXPECT_EQ(effects(), 0);
  // The message holds only the part after the last backslash.
  EXPECT_TRUE(log.Contain("Unable to play sfx with path: nothing"));
}

}  // namespace
}  // namespace corvane
