#include "engine/animation/timeline.h"

#include "engine/animation/timeline_loop_controller.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace animation {
namespace {

using core::Frame;
using core::SceneObject;

struct TimelineTest : core::EngineTest {
  std::string heard;
  float progress = -1;
  Timeline& timeline = SceneObject::Create("Timeline").Add<Timeline>();

  TimelineMarker Says(double time, std::string text, std::function<void(Timeline&)> then = {}) {
    return {time, text, [this, text, then](Timeline& t) {
              heard += text;
              if (then) then(t);
            }};
  }
  void Play(std::vector<TimelineTrack> tracks, double duration = 0) {
    auto asset = std::make_shared<TimelineAsset>();
    asset->tracks = std::move(tracks);
    asset->duration = duration;
    timeline.Play(std::move(asset));
  }
};

TEST_F(TimelineTest, MarkersArePlayedOverInOrder) {
  Play({{.name = "A", .markers = {Says(0.5, "c"), Says(0, "a"), Says(2, "e")}},
        {.name = "B", .markers = {Says(0.25, "b"), Says(1.2, "d")}}});
  Frame::Step(1);
  EXPECT_EQ(heard, "abc");
  timeline.SetTime(1.5);  // jumps over "d" without playing it
  EXPECT_EQ(timeline.Time(), 1.5);
  Frame::Step(1);
  EXPECT_EQ(heard, "abce");
  EXPECT_FALSE(timeline.IsPlaying());
  EXPECT_EQ(timeline.Time(), timeline.Duration());
}

TEST_F(TimelineTest, AMarkerThatSetsTheTimeOrPausesEndsTheStep) {
  Play({{.name = "A",
         .markers = {Says(0.2, "a", [](Timeline& t) { t.SetTime(1); }), Says(0.3, "b"),
                     Says(1.1, "c", [](Timeline& t) { t.Pause(); }), Says(1.2, "d"), Says(3, "e")}}});
  Frame::Step(2);
  EXPECT_EQ(heard, "a");
  EXPECT_EQ(timeline.Time(), 1);
  Frame::Step(0.5);
  EXPECT_EQ(heard, "ac");
  EXPECT_EQ(timeline.Time(), 1.1);
  Frame::Step(0.5);
  timeline.Play();
  Frame::Step(0.5);
  EXPECT_EQ(heard, "acd");
}

TEST_F(TimelineTest, ALoopGoesBackToItsFrameAndStartsWhatHasStopped) {
  Play({{.name = "A", .markers = {Says(2.5, "a")}}}, 3);
  Frame::Step(3);
  ASSERT_FALSE(timeline.IsPlaying());
  auto& loop = SceneObject::Create("Loop", &timeline.GetTransform()).Add<TimelineLoopController>();
  loop.loopStartFrame = 120;
  for (const double rate : {60., 0., -1.}) {  // rates that make no sense count as 60
    loop.frameRate = rate;
    loop.JumpToLoopFrame();
    EXPECT_EQ(timeline.Time(), 2);
    EXPECT_TRUE(timeline.IsPlaying());
  }
  Frame::Step(0.6);
  EXPECT_EQ(heard, "aa");
}

TEST_F(TimelineTest, ObjectsMayBeBoundBeforePlaying) {
  auto asset = std::make_shared<TimelineAsset>();
  asset->tracks = {{.name = "Shown", .clips = {TimelineClip::Activation(0, 1)}}};
  timeline.SetAsset(std::move(asset));
  auto& thing = SceneObject::Create("Thing");
  thing.SetActive(false);
  Frame::Step(0.1);
  EXPECT_FALSE(thing.IsActive());
  timeline.Bind("Shown", &thing);
  timeline.Play();
  Frame::Step(0.1);
  EXPECT_TRUE(thing.IsActive());
}

TEST_F(TimelineTest, ClipsComeToTheirEndAlsoWhenJumpedOver) {
  auto& thing = SceneObject::Create("Thing");
  timeline.Bind("Shown", &thing);
  Play({{.name = "Shown", .clips = {TimelineClip::Activation(1, 1)}},
        {.name = "Fade", .clips = {TimelineClip::Progress(0.5, 1, [this](float p) { progress = p; })}}},
       5);
  Frame::Step(0.25);
  EXPECT_EQ(progress, -1);
  EXPECT_FALSE(thing.IsActive());
  Frame::Step(0.75);
  EXPECT_FLOAT_EQ(progress, 0.5f);
  EXPECT_TRUE(thing.IsActive());
  timeline.SetTime(4);
  timeline.Evaluate();
  EXPECT_EQ(progress, 1);
  EXPECT_FALSE(thing.IsActive());
  timeline.SetTime(0.1);
  timeline.Evaluate();
  EXPECT_EQ(progress, 0);
  timeline.Stop();
  EXPECT_EQ(timeline.Time(), 0);
}

TEST_F(TimelineTest, MutedTracksAreSilentWithAllBelowThem) {
  const std::vector<TimelineTrack> tracks = {{.name = "Score",
                                              .markers = {Says(0.1, "s")},
                                              .children = {{.name = "Coins", .markers = {Says(0.2, "c")}}}},
                                             {.name = "Buttons",
                                              .markers = {Says(0.3, "b")},
                                              .children = {{.name = "Glow", .markers = {Says(0.4, "g")}}}}};
  timeline.SetMuted("Score", true);
  timeline.SetMuted("Glow", true);
  Play(tracks);
  Frame::Step(1);
  EXPECT_EQ(heard, "b");
  timeline.SetMuted("Score", false);
  timeline.Play();
  Frame::Step(1);
  EXPECT_EQ(heard, "bscb");
}

// The running actions may end the timeline, and even its object.
TEST_F(TimelineTest, MayBeStoppedAndDestroyedFromWithin) {
  timeline.atEnd = Timeline::AtEnd::Loop;
  Play({{.name = "A", .clips = {TimelineClip::Progress(0, 1, [this](float p) {
                        if (p > 0.5f) timeline.Stop();
                      })}}});
  Frame::Step(0.3, 2);
  EXPECT_FALSE(timeline.IsPlaying());
  Play({{.name = "A",
         .markers = {Says(0.1, "x", [](Timeline& t) { t.GetObject().DestroyNow(); }), Says(0.2, "y")}}});
  Frame::Step(1);
  EXPECT_EQ(heard, "x");
}

}  // namespace
}  // namespace animation
