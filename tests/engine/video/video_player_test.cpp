#include "engine/video/video_player.h"

#include "engine/core/engine_test.h"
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
  core::Color Shown() const { return player.texture->GetPixel(5, 5); }
  bool IsRed() const { return Shown().r > 0.8f && Shown().b < 0.2f; }
  bool IsBlue() const { return Shown().b > 0.8f && Shown().r < 0.2f; }

  VideoPlayer& player = core::SceneObject::Create("Screen").Add<VideoPlayer>();
};

TEST_F(VideoPlayerTest, PlaysAFileOverAndOver) {
  player.source = kFile;
  const auto prepared = player.PrepareCompleted.Add([](VideoPlayer& ready) {
    ready.texture = std::make_shared<render::Texture>(ready.Width() / 2, ready.Height() / 2);
    ready.Play();
  });
  player.Prepare();
  EXPECT_EQ(std::pair(player.Width(), player.Height()), std::pair(64, 36));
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
    over.Stop();
  });
  player.Play();
  EXPECT_TRUE(Until([&] { return ends > 0; }));
  EXPECT_TRUE(IsBlue());
  core::Frame::Step(0.5, 4);
  EXPECT_EQ(ends, 1);
}

TEST_F(VideoPlayerTest, SaysWhatIsWrongWithAFile) {
  std::vector<std::string> errors;
  const auto failed =
      player.ErrorReceived.Add([&](VideoPlayer&, const std::string& reason) { errors.push_back(reason); });
  for (const char* source : {"tests/engine/video/none.mp4", "content/environment.json"}) {
    player.source = source;
    player.Prepare();
  }
  EXPECT_EQ(errors.size(), 2);
  EXPECT_FALSE(player.IsPrepared());
}

TEST(VideoDecoderTest, ShowsEveryPictureInItsOrder) {
  VideoDecoder decoder(Mp4::Read(Film()));
  EXPECT_NEAR(decoder.SecondsAPicture(), 0.1, 0.01);
  std::string seen;
  for (int picture = 0; picture < 24; ++picture) {
    const std::vector<std::byte> pixels = decoder.Next(2, 2);
    seen += pixels[0] > pixels[2] ? 'r' : 'b';
  }
  EXPECT_EQ(seen, "rrrrrrbbbbbbrrrrrrbbbbbb");
}

// Files come from elsewhere: no cut and no changed byte may do more than fail.
TEST(VideoDecoderTest, SurvivesDamagedFiles) {
  const std::string film = Film();
  const auto play = [](std::string bytes) {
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
