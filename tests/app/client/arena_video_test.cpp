/*
 * Drives the arena's video player through its two events, one naming a video and one saying
 * whether to keep copies, and watches whether the arena's screens become active. The video comes
 * from the local backend's object storage, to which the environment points for the length of each
 * test. A picture needs both events, in either order, besides a video that exists and a quality
 * level that allows it.
 */
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "foundation/client/quality_wrapper.h"
#include "metagame/online_player.h"
#include "presentation/effects/arena_video_player_controller.h"

namespace app {
namespace {

using presentation::ArenaVideoPlayerController;

struct ArenaVideoTest : metagame::OnlineTest {
  // The backend has to run before the address is set, because the address contains its storage
  // port.
  ArenaVideoTest() {
    StartBackend();
    core::Environment::Set("objectStorage", {"127.0.0.1", backend->ObjectStoragePort()});
    Store("videos/arena/spring/arena_video.mp4",
          core::ReadFile("tests/engine/video/red_then_blue.mp4").value());
  }
  ~ArenaVideoTest() override { core::Environment::Set("objectStorage", before); }

  template <class Event>
  static void Raise(const char* address, auto value) {
    foundation::ScriptableEventInstance<Event>(address).Instance->Raise(value);
  }
  static void Choose(const std::string& video) {
    Raise<foundation::StringScriptableEvent>(ArenaVideoPlayerController::PlayArenaVideoEvent, video);
  }
  static void Cache(bool copies) {
    Raise<foundation::BoolScriptableEvent>(ArenaVideoPlayerController::CacheVideoEvent, copies);
  }
  static bool HasPicture(const core::SceneObject& arena) {
    return arena.GetTransform().Find("VideoScreens/Screens")->GetObject().IsActive();
  }

  // Members are initialised before the constructor's body runs, so this still holds the address
  // that the destructor puts back.
  const core::Environment::Address before = core::Environment::At("objectStorage");
};

TEST_F(ArenaVideoTest, PlaysTheVideoThatItHearsOf) {
  // The pass without copies comes first. A file left in the data folder by the other pass would
  // make its check for absence fail.
  for (const bool copies : {false, true}) {
    core::SceneObject& arena = core::SceneObject::Create("Arena");
    ArenaVideoPlayerController::Create(arena);
    Choose("spring");
    core::Frame::Step();
    EXPECT_FALSE(HasPicture(arena)) << "how is not known yet";
    Cache(copies);
    EXPECT_TRUE(Until([&] { return HasPicture(arena); }));
    EXPECT_EQ(std::filesystem::exists(core::Folders::Data() / "arena/spring/arena_video.mp4"), copies);

    arena.DestroyNow();
  }
}

TEST_F(ArenaVideoTest, StaysAwayWithoutAVideo) {
  logging::Capture log;
  core::SceneObject& arena = core::SceneObject::Create("Arena");
  ArenaVideoPlayerController::Create(arena);
  Cache(false);
  Choose("spring");
  EXPECT_TRUE(Until([&] { return HasPicture(arena); }));
  // Storage has a video for spring alone. Showing that one first proves that a failed load takes
  // the picture away, not just that none appeared.
  Choose("autumn");
  EXPECT_TRUE(Until([&] { return !HasPicture(arena); }));
  EXPECT_TRUE(log.Contains("failed to load video"));
}

TEST_F(ArenaVideoTest, StaysAwayWhereTheQualityAllowsNone) {
  const int32_t usual = foundation::QualityWrapper::Level();
  core::SceneObject& arena = core::SceneObject::Create("Arena");
  ArenaVideoPlayerController::Create(arena);
  foundation::QualityWrapper::SetQuality(0);
  Cache(false);
  Choose("spring");
  // An absence can't be awaited with Until, so a run of frames gives a picture the chance to
  // appear.
  core::Frame::Step(0.01, 50);
  EXPECT_FALSE(HasPicture(arena));
  foundation::QualityWrapper::SetQuality(usual);
}

}  // namespace
}  // namespace app
