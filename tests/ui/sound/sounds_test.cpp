/*
 * Plays the sounds of the audio collections and listens to what the engine puts out, so a sound
 * that is missing or silent fails. Lists of names in macros become one check per sound. The music
 * is measured for its loudness, and the buttons are tried before and after their player has been
 * given a collection. The sound engine and the button player are shared by the whole program, so
 * each test has to leave them quiet and empty.
 */
#include "engine/audio/listen.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "ui/sound/button_sound_player.h"
#include "ui/sound/gacha_audio_collection.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/sound/rolling_offer_audio_collection.h"
#include "ui/sound/trophy_road_audio_collection.h"
#include "ui/sound/video_audio_collection.h"
#include "ui/sound/wheel_audio_collection.h"

namespace ui {
namespace {

using audio::SoundEngine, audio::testing::ExpectSound, audio::testing::ExpectSoundForEach,
    audio::testing::Listen;

struct SoundsTest : core::EngineTest {
  // The engine outlives the test. Without this a sound still playing would spoil the checks for
  // silence in the next one.
  ~SoundsTest() override { audio::testing::Silence(); }
  logging::Capture log;
};

TEST_F(SoundsTest, EverySoundOfTheScreensIsHeard) {
  MetagameAudioCollection sounds;
  sounds.SetMusicState(MusicState::MainMenu);
// METAGAME_SOUNDS and METAGAME_LONG_SOUNDS apply this to each name they list: X becomes a check
// called "X" that calls sounds.PlayX(). A sound added to a list is tested without a change here.
#define CHECK(Name) ExpectSound(#Name, [&] { sounds.Play##Name(); });
  METAGAME_SOUNDS(CHECK)
  METAGAME_LONG_SOUNDS(CHECK)
  ExpectSound("Victory", [&] { sounds.PlayVictory(); });
  ExpectSound("Defeat", [&] { sounds.PlayDefeat(); });
  ExpectSound("UpgradeAvailable", [&] { sounds.PlayUpgradeAvailable(); });
  ExpectSound("VictoryInes", [&] { sounds.PlayVictoryCharacterSFX(CharacterEventSFX::Ines); });
  ExpectSound("VictoryOdile", [&] { sounds.PlayVictoryCharacterSFX(CharacterEventSFX::Odile); });
  ExpectSoundForEach<BagTypeSwitch>("BagFalling", [&](auto bag) { sounds.PlayBagFalling(bag); });
  ExpectSoundForEach<BagTypeSwitch>("BagOpening",
                                    [&](auto bag) { sounds.PlayBagOpening(bag, OpeningTypeSwitch::Long); });
  // The bags were tried with the long opening, and now the openings are tried with the common bag.
  // Each value is heard once this way, but not each pair.
  ExpectSoundForEach<OpeningTypeSwitch>(
      "BagOpening", [&](auto opening) { sounds.PlayBagOpening(BagTypeSwitch::Common, opening); });
  ExpectSoundForEach<RevealCardSwitch>("CardReveal", [&](auto card) { sounds.PlayCardReveal(card); });
  ExpectSoundForEach<UnlockCardSwitch>("CardUnlock", [&](auto card) { sounds.PlayCardUnlock(card); });
  ExpectSoundForEach<CharacterEventSFX>("NewCharacter",
                                        [&](auto character) { sounds.PlayNewCharacterVFX(character); });
  // Repeated, so that later calls in a row have to be heard as well as the first.
  for (int i = 0; i < 10; ++i) ExpectSound("UpgradeSequence", [&] { sounds.PlayUpgradeSequence(); });

  core::SceneObject& source = core::SceneObject::Create("Source");
  GachaAudioCollection gacha;
#define CHECK_GACHA(Name) ExpectSound("Gacha" #Name, [&] { gacha.Play##Name(); });
  GACHA_SOUNDS(CHECK_GACHA)
  for (int tier = 1; tier <= 3; ++tier) {
    ExpectSound("GachaPromotion", [&] { gacha.PlayTierPromotionTransformation(tier); });
    ExpectSound("GachaLock", [&] { gacha.PlayTierSpinEnd(tier); });
    // Start and stop get the same object, since the sound belongs to it. Stopping is expected to
    // be audible too.
    ExpectSound("GachaSpin", [&] { gacha.PlaySpinStart(tier, source); });
    ExpectSound("GachaSpinStop", [&] { gacha.PlaySpinStop(tier, source); });
  }
  TrophyRoadAudioCollection trophyRoad;
#define CHECK_TROPHY_ROAD(Name) ExpectSound("TrophyRoad" #Name, [&] { trophyRoad.Play##Name(); });
  TROPHY_ROAD_SOUNDS(CHECK_TROPHY_ROAD)
  RollingOfferAudioCollection rollingOffer;
#define CHECK_ROLLING_OFFER(Name) ExpectSound("RollingOffer" #Name, [&] { rollingOffer.Play##Name(); });
  ROLLING_OFFER_SOUNDS(CHECK_ROLLING_OFFER)
  WheelAudioCollection wheel;
  ExpectSound("WheelFanfare", [&] { wheel.PlayInitialFanfare(source); });
// Only calls the sound and doesn't listen. For these the empty log at the end is the check.
#define CHECK_WHEEL(Name) wheel.Name(source);
  WHEEL_SOUNDS(CHECK_WHEEL)
  VideoAudioCollection videos;
  // None is swapped for Skip, because a sound is expected for each member that is passed in.
  ExpectSoundForEach<VideoSound>(
      "Video", [&](auto sound) { videos.Play(sound == VideoSound::None ? VideoSound::Skip : sound); });
  // The log has been captured since the test began, so a message from any of the calls above fails
  // here.
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(SoundsTest, EveryScreenHasItsMusic) {
  MetagameAudioCollection sounds;
  // No state has been set yet, so there is no music to play and silence is right.
  sounds.PlayMusic();
  EXPECT_EQ(Listen(), 0);
  for (const core::EnumMember& state : core::Members<MusicState>()) {
    // These two name no music of their own, so there is no loudness to measure.
    if (MusicState(state.value) == MusicState::None || MusicState(state.value) == MusicState::Unchanged)
      continue;
    sounds.SetMusicState(MusicState(state.value));
    // 120 frames of a sixtieth make two seconds, which gives the change from the previous music
    // time to pass before the peak is taken.
    for (int frame = 0; frame < 120; ++frame) SoundEngine::Get().Update(1.f / 60);
    const float peak = Listen(9.6f);
    EXPECT_GT(peak, 0.08f) << state.name;
    EXPECT_LT(peak, 0.85f) << state.name;  // louder music would be turned down with each button's sound
  }
}

TEST_F(SoundsTest, ButtonsAreSilentUntilTheProgramHasSounds) {
  // No collection has been given yet. The call must do nothing rather than fail.
  ButtonSoundPlayer::PlaySound(ButtonSoundType::Confirm);
  EXPECT_EQ(Listen(), 0);
  ButtonSoundPlayer::Init(std::make_shared<MetagameAudioCollection>());
  ButtonSoundPlayer::PlaySound(ButtonSoundType::None);
  EXPECT_EQ(Listen(), 0);
  for (const core::EnumMember& type : core::Members<ButtonSoundType>())
    if (type.value >= 0)
      ExpectSound(type.name, [&] { ButtonSoundPlayer::PlaySound(ButtonSoundType(type.value)); });
  // The player keeps its collection beyond this test, so it is taken away again for the tests that
  // follow.
  ButtonSoundPlayer::Init(nullptr);
}

}  // namespace
}  // namespace ui
