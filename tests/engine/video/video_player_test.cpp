/*
 * Plays a short film that is red first and blue after, and checks the player, the decoder and the
 * reader of the file. The player tests run frames until the texture shows the expected colour or
 * an event arrives; the decoder tests ask for pictures directly. For sound, helpers build a new
 * film in memory by adding a sound track to the index of the real one.
 */
#include "engine/video/video_player.h"

#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/files.h"
#include "engine/core/scene_object.h"
#include "engine/core/until.h"
#include "engine/video/video_decoder.h"

namespace video {
namespace {

constexpr const char* kFile = "tests/engine/video/red_then_blue.mp4";

std::string Film() { return core::ReadFile(kFile).value(); }

struct VideoPlayerTest : core::EngineTest {
  // Waits for the worker as long as it takes.
  bool Until(const std::function<bool()>& isSo) {
    return core::testing::Until(isSo, [] { core::Frame::Step(0.02); });
  }
  // Needs a texture on the player, so a test must set one before it asks for a colour.
  core::Color Shown() const { return player.texture->GetPixel(5, 5); }
  // The limits leave room for the small colour errors of compressed video.
  bool IsRed() const { return Shown().r > 0.8f && Shown().b < 0.2f; }
  bool IsBlue() const { return Shown().b > 0.8f && Shown().r < 0.2f; }

  VideoPlayer& player = core::SceneObject::Create("Screen").Add<VideoPlayer>();
};

TEST_F(VideoPlayerTest, PlaysAFileOverAndOver) {
  player.source = kFile;
  const auto prepared = player.PrepareCompleted.Add([](VideoPlayer& ready) {
    // The texture has half the video's size, so the player must scale its pictures to fit.
    ready.texture = std::make_shared<render::Texture>(ready.Width() / 2, ready.Height() / 2);
    ready.Play();
  });
  player.Prepare();
  EXPECT_EQ(std::pair(player.Width(), player.Height()), std::pair(64, 36));
  // Red has to return after blue, which only happens if the film starts over. `isLooping` isn't
  // set here, so this also covers its default.
  for (int round = 0; round < 2; ++round) {
    EXPECT_TRUE(Until([&] { return IsRed(); }));
    EXPECT_TRUE(Until([&] { return IsBlue(); }));
  }
  player.Stop();
  EXPECT_FALSE(player.IsPrepared());
}

TEST_F(VideoPlayerTest, EndsAfterItsLastPicture) {
  player.source = kFile;
  player.isLooping = false;
  player.Prepare();
  player.texture = std::make_shared<render::Texture>(player.Width(), player.Height());
  int ends = 0;
  const auto ended = player.LoopPointReached.Add([&](VideoPlayer& over) {
    ++ends;
    // Stopping from inside the event must work, and the last picture must stay in the texture
    // afterwards.
    over.Stop();
  });
  player.Play();
  EXPECT_TRUE(Until([&] { return ends > 0; }));
  EXPECT_TRUE(IsBlue());
  // Two more seconds, longer than the whole film of 1.2 s, must not report a second end.
  core::Frame::Step(0.5, 4);
  EXPECT_EQ(ends, 1);
}

// The video has 12 pictures of 0.1 s. A busy worker makes it skip more of them, but never more than 4 at
// once.
TEST_F(VideoPlayerTest, SkipsPicturesWhoseTimeIsOverButNotTheLast) {
  // The longer a frame, the fewer pictures can appear: at 0.25 s the film lasts about five frames,
  // and 6 leaves one to spare. At 30 s each frame is longer than the film, so only the limit on
  // skipping keeps pictures in view.
  struct {
    double frame;  // seconds
    int most;      // pictures
  } cases[] = {{0.02, 12}, {0.15, 10}, {0.25, 6}, {30, 4}};
  player.source = kFile;
  player.isLooping = false;
  bool hasEnded = false;
  const auto ended = player.LoopPointReached.Add([&](VideoPlayer&) { hasEnded = true; });
  for (const auto& [frame, most] : cases) {
    SCOPED_TRACE(frame);
    player.Prepare();
    player.texture = std::make_shared<render::Texture>(player.Width(), player.Height());
    player.Play();
    hasEnded = false;
    int shown = 0;
    const auto next = [&] {
      // A new picture overwrites this pixel with an opaque one, so alpha above 0 after the step
      // means that a picture arrived in this frame. Several within one frame would count once.
      player.texture->SetPixel(0, 0, core::Color::Clear);  // until a picture covers it
      core::Frame::Step(frame);
      if (player.texture->GetPixel(0, 0).a > 0) ++shown;
    };
    EXPECT_TRUE(core::testing::Until([&] { return hasEnded; }, next));
    EXPECT_TRUE(IsBlue());
    // With at most 4 skipped at once, showing pictures 1, 6, 11 and the last, 12, is the sparsest
    // run from the first picture.
    EXPECT_GE(shown, 4);
    EXPECT_LE(shown, most);
  }
}

TEST_F(VideoPlayerTest, SaysWhatIsWrongWithAFile) {
  std::vector<std::string> errors;
  const auto failed =
      player.ErrorReceived.Add([&](VideoPlayer&, const std::string& reason) { errors.push_back(reason); });
  // One file doesn't exist and the other isn't a video. Each must give one error through the
  // event, without an exception from Prepare.
  for (const char* source : {"tests/engine/video/none.mp4", "content/environment.json"}) {
    player.source = source;
    player.Prepare();
  }
  EXPECT_EQ(errors.size(), 2);
  EXPECT_FALSE(player.IsPrepared());
}

TEST(VideoDecoderTest, ShowsEveryPictureInItsOrder) {
  VideoDecoder decoder(Mp4::Read(Film()));
  EXPECT_NEAR(decoder.SecondsPerFrame(), 0.1, 0.01);
  std::string seen;
  // Asks for twice the film's 12 pictures, so the decoder must go back to the start by itself.
  for (int picture = 0; picture < 24; ++picture) {
    const std::vector<std::byte> pixels = decoder.Next(2, 2);
    // Bytes 0 and 2 are the red and blue of the first pixel.
    seen += pixels[0] > pixels[2] ? 'r' : 'b';
  }
  EXPECT_EQ(seen, "rrrrrrbbbbbbrrrrrrbbbbbb");
}

// Writes the lowest `bytes` bytes of a number, highest first, as MP4 stores them: Big(16, 2) gives
// 00 10.
std::string Big(uint32_t number, int bytes = 4) {
  std::string text;
  for (int i = bytes - 1; i >= 0; --i) text += char(number >> 8 * i);
  return text;
}
// The size in front counts itself and the name, hence the 8 added to the content.
std::string Box(std::string_view name, const std::string& content) {
  return Big(uint32_t(content.size()) + 8) + std::string(name) + content;
}

// The film with stereo sound in two chunks at its end, in little-endian samples.
std::string FilmWithSound(uint32_t framesInChunk = 2) {
  // Takes all that follows the last "moov" as the content of that box, so the film must end with
  // it.
  const std::string film = Film(), index = film.substr(film.rfind("moov") + 4);
  // Four frames of left and right, 16 bits each. Mixed to one channel they give 0.5, -0.5, 0 and
  // 0.5: the second is (-1 + 0) / 2, the last (0.25 + 0.75) / 2. The explicit length is needed
  // because the text contains zeros.
  const std::string samples(
      "\0\x40\0\x40"
      "\0\x80\0\0"
      "\0\0\0\0"
      "\0\x20\0\x60",
      16);
  const auto track = [&](uint32_t soundAt) {
    // Two channels of 16 bits; the rate is a 16.16 fixed-point number, so it is shifted by 16.
    const std::string entry =
        Box("sowt", std::string(16, '\0') + Big(2, 2) + Big(16, 2) + Big(0) + Big(22050u << 16));
    return Box(
        "trak",
        Box("mdia",
            Box("minf", Box("stbl", Box("stsd", Big(0) + Big(1) + entry) +
                                        Box("stsc", Big(0) + Big(1) + Big(1) + Big(framesInChunk) + Big(1)) +
                                        Box("stco", Big(0) + Big(2) + Big(soundAt) + Big(soundAt + 8))))));
  };
  const size_t before = film.size() - index.size() - 8;
  // The samples follow the old film, the added track and the 8 bytes that head "mdat". track(0)
  // can measure the track because its length doesn't depend on the offset in it. The second chunk
  // begins 8 bytes later, after two frames of 4 bytes.
  const auto soundAt = uint32_t(film.size() + track(0).size() + 8);
  return film.substr(0, before) + Box("moov", index + track(soundAt)) + Box("mdat", samples);
}

TEST(Mp4Test, ReadsSoundThatWasNeverPacked) {
  const Mp4 video = Mp4::Read(FilmWithSound());
  EXPECT_EQ(video.sound, std::vector({0.5f, -0.5f, 0.f, 0.5f}));
  EXPECT_EQ(video.soundRate, 22050);
  EXPECT_FALSE(video.samples.empty());
  EXPECT_TRUE(Mp4::Read(Film()).sound.empty());
  // A chunk said to hold far more frames than the file has must be refused.
  EXPECT_THROW(Mp4::Read(FilmWithSound(0x7FFFFFFF)), core::Format);
}

TEST_F(VideoPlayerTest, ItsOwnSoundIsHeardWhereItIsAskedFor) {
  const auto file = std::filesystem::temp_directory_path() / "film_with_sound.mp4";
  core::ReplaceFile(file, FilmWithSound());
  player.source = file.string();
  player.texture = std::make_shared<render::Texture>(8, 8);
  for (const bool isWanted : {false, true}) {
    player.hasNativeSound = isWanted;
    player.Prepare();
    player.Play();
    const auto* sound = player.GetObject().Get<audio::AudioSource>();
    // Without wanted sound the object may have no AudioSource at all, so null counts as silent.
    EXPECT_EQ(sound && sound->IsPlaying(), isWanted);
    player.Stop();
    EXPECT_FALSE(sound && sound->IsPlaying());
  }
  std::filesystem::remove(file);
}

// Files may come from anywhere. Cut or changed ones may fail, but do nothing worse.
TEST(VideoDecoderTest, SurvivesDamagedFiles) {
  const std::string film = FilmWithSound();
  const auto play = [](std::string bytes) {
    // Only core::Error is an accepted failure; another exception would fail the test.
    try {
      VideoDecoder decoder(Mp4::Read(std::move(bytes)));
      for (int picture = 0; picture < 3; ++picture) decoder.Next(4, 4);
    } catch (const core::Error&) {
    }
  };
  for (size_t length = 0; length < film.size(); length += 41) play(film.substr(0, length));
  for (size_t at = 0; at < film.size(); at += 13) {
    std::string changed = film;
    changed[at] = char(~changed[at]);
    play(std::move(changed));
  }
}

}  // namespace
}  // namespace video
