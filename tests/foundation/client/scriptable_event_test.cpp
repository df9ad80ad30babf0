/*
 * Raises events by name and checks who hears them and in what order. The fixture shares one event
 * among its listeners, and each adds its name to a common string when it answers, so that string
 * records the order. A timeline clip and a camera trigger serve as two further ways to raise an
 * event.
 */
#include "foundation/client/events/scriptable_event.h"

#include "engine/animation/timeline.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "foundation/client/events/scriptable_event_clip.h"
#include "foundation/client/events/switch_camera_trigger.h"

using namespace foundation;

namespace {

struct ScriptableEvents : core::EngineTest {
  std::string heard;
  std::vector<core::Connection> answers;
  std::shared_ptr<ScriptableEvent> event = ScriptableEventInstance("Bell").Instance;

  ScriptableEventListener& Listener(
      std::string name, std::function<void()> answer = [] {}) {
    core::SceneObject& object = core::SceneObject::Create(name);
    // Inactive until Event and Response are set, so that activation enables a listener that is
    // complete.
    object.SetActive(false);
    auto& listener = object.Add<ScriptableEventListener>();
    listener.Event = event;
    answers.push_back(listener.Response.Add([this, name, answer = std::move(answer)] {
      heard += name;
      answer();
    }));
    object.SetActive(true);
    return listener;
  }
};

TEST_F(ScriptableEvents, TheLastListenerHearsFirstAndAllOthersToo) {
  auto& a = Listener("a");
  ScriptableEventListener* b = nullptr;
  b = &Listener("b", [&] {
    b->SetEnabled(false);
    a.SetEnabled(false);
  });
  Listener("c");
  Listener("d", [&] { b->SetEnabled(true); });
  // The walk goes from the last listener to the first. b disables itself and a, so a is not heard.
  event->Raise();
  EXPECT_EQ(heard, "dcb");
  a.SetEnabled(true);
  heard.clear();
  // a was enabled again, which makes it the last and so the first to hear. d brings b back at the
  // end, behind the walk, so b stays silent this time.
  ScriptableEventInstance("Bell").Instance->Raise();
  EXPECT_EQ(heard, "adc");
}

TEST_F(ScriptableEvents, ATimelineRaisesOneEachTimeItPlays) {
  Listener("a");
  auto asset = std::make_shared<animation::TimelineAsset>();
  asset->tracks = {{.name = "bell", .clips = {ScriptableEventClip(0.1, 0.4)}}};
  auto& timeline = core::SceneObject::Create("Show").Add<animation::Timeline>(asset);
  timeline.Bind("bell", event.get());
  for (int i = 0; i < 2; ++i) {
    timeline.Play();
    // Twelve frames of 0.05 make 0.6 seconds, enough to pass the clip in each round.
    for (int frame = 0; frame < 12; ++frame) core::Frame::Step(0.05);
  }
  EXPECT_EQ(heard, "aa");
}

TEST_F(ScriptableEvents, ACameraCallsForTheArena) {
  CameraScriptableEventListener& arena =
      core::SceneObject::Create("Arena").Add<CameraScriptableEventListener>();
  const auto switches = ScriptableEventInstance<CameraScriptableEvent>("SwitchCameraEvent").Instance;
  switches->RegisterListener(arena);
  render::Camera* shown = nullptr;
  const auto answer = arena.Response.Add([&](render::Camera* camera) { shown = camera; });
  core::SceneObject& object = core::SceneObject::Create("Camera");
  // The trigger raises its event on activation, so cameraComponent has to be set before.
  object.SetActive(false);
  auto& camera = object.Add<render::Camera>();
  object.Add<SwitchCameraScriptableEventTrigger>().cameraComponent = &camera;
  object.SetActive(true);
  EXPECT_EQ(shown, &camera);
}

}  // namespace
