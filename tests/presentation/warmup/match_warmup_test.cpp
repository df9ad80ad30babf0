/*
 * Checks the warm-up that shows the effects and the HUD of a match for some frames and counts the
 * variants this brings in. The warm-up is a task that advances with the frames, so the tests step
 * frames by hand and then read its result. A service remembers what it has shown and doesn't show
 * it again; tests that need a fresh start replace it.
 */
#include "presentation/warmup/match_warmup.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "presentation/hud/gameplay_view.h"

namespace presentation {
namespace {

struct MatchWarmup : core::EngineTest {
  std::shared_ptr<MatchVfxWarmupService> service = core::Make<MatchVfxWarmupService>();

  // The limit of 60 frames keeps a warm-up that never ends from looping forever. The task is
  // handed back either way, so callers can go straight on to Get().
  static core::Task<MatchShaderWarmupResult> Finish(core::Task<MatchShaderWarmupResult> run) {
    for (int i = 0; i < 60 && !run.IsEnded(); ++i) core::Frame::Step();
    return run;
  }
};

TEST_F(MatchWarmup, ShowsEverythingOnceAndLeavesNothingBehind) {
  const MatchWarmupRequest everything{.StringId = "33cdfa58-11a7-472b-a409-c3ce53375b81",
                                      .SignatureMove = match::SignatureMoveType::TheTiger,
                                      .HasEnergyDrinks = true,
                                      .IncludeHud = true};
  core::CancelSource cancel;
  const auto cancelled = service->WarmupAsync(everything, cancel.Token());
  core::Frame::Step();
  // Cancelled after a single frame, the run counts nothing. It must not mark anything as shown
  // either, or the next run would find fewer variants.
  cancel.Cancel();
  EXPECT_EQ(Finish(cancelled).Get().VariantCount, 0);
  core::Frame::Step();

  const auto run = service->WarmupAsync(everything);
  core::Frame::Step();
  EXPECT_TRUE(core::Scene::FindFirst<render::ParticleSystem>()->IsAlive());
  const MatchShaderWarmupResult first = Finish(run).Get();
  EXPECT_TRUE(first.Completed);
  EXPECT_FALSE(first.BundleSkipped);
  EXPECT_GT(first.VariantCount, 5);
  // Objects of the warm-up may take until the next frame to go. Inactive ones are looked for too,
  // as hidden leftovers would otherwise be missed.
  core::Frame::Step();
  EXPECT_TRUE(core::Scene::AllObjects(core::Including::Inactive).empty());

  const auto second = service->WarmupAsync(everything);
  // Nothing is left to show, so the task has already ended when it is returned, without a frame in
  // between.
  ASSERT_TRUE(second.IsEnded());
  EXPECT_TRUE(second.Get().Completed);
  EXPECT_EQ(second.Get().VariantCount, 0);
}

TEST_F(MatchWarmup, EffectsCountEvenIfTimeRunsOutWithTheHud) {
  const MatchWarmupRequest request{.HasEnergyDrinks = true, .IncludeHud = true};
  int frames = 0;
  const auto whole = service->WarmupAsync(request);
  // Measures how many frames a whole run takes. The second run is then cancelled two frames before
  // that, when the effects are done and the HUD isn't.
  for (; !whole.IsEnded(); ++frames) core::Frame::Step();

  service = core::Make<MatchVfxWarmupService>();
  core::CancelSource cancel;
  const auto cancelled = service->WarmupAsync(request, cancel.Token());
  core::Frame::Step(1.0 / 60, frames - 2);
  cancel.Cancel();
  const MatchShaderWarmupResult effects = Finish(cancelled).Get();
  EXPECT_FALSE(effects.Completed);
  EXPECT_GT(effects.VariantCount, 5);
  // The same service goes on with what was cut off. The two counts must add up to that of the
  // whole run, so nothing is lost or counted twice.
  const MatchShaderWarmupResult rest = Finish(service->WarmupAsync(request)).Get();
  EXPECT_TRUE(rest.Completed);
  EXPECT_EQ(effects.VariantCount + rest.VariantCount, whole.Get().VariantCount);
}

TEST_F(MatchWarmup, TheVisibleFormUsesTheMatchsCameraAndHud) {
  core::Transform *effect = nullptr, *view = nullptr;
  // The callbacks keep the parent they are given, which tells whether and where a target was
  // shown. Only the second target sets the last member, and it is the one that ends up below the
  // HUD.
  const std::vector<WarmupTarget> targets{{"effect", [&](core::Transform& parent) { effect = &parent; }},
                                          {"view", [&](core::Transform& parent) { view = &parent; }, true}};
  const auto warmUp = [&] { return service->WarmupTargetsAsync(targets, {}, /*hidden=*/false); };
  EXPECT_TRUE(Finish(warmUp()).Get().Completed);
  EXPECT_TRUE(view && !effect);  // skipped, as there is no camera that would show the effect

  core::SceneObject& eye = core::SceneObject::Create("Eye");
  eye.Add<render::Camera>();
  const GameplayView& hud = GameplayView::Create();
  core::Frame::Step();
  // Counted once the camera and the view exist, so that the same number at the end means the
  // warm-up removed all it had added.
  const size_t before = core::Scene::AllObjects(core::Including::Inactive).size();
  // The first service has already shown the view and wouldn't show it again.
  service = core::Make<MatchVfxWarmupService>();
  const auto run = warmUp();
  core::Frame::Step(1.0 / 60, 2);
  // Read while the run is still under way, as the parents go with the warm-up's objects.
  EXPECT_TRUE(effect->IsChildOf(eye.GetTransform()));
  EXPECT_TRUE(view->IsChildOf(hud.GetTransform()));
  EXPECT_TRUE(Finish(run).Get().Completed);
  core::Frame::Step();
  EXPECT_EQ(core::Scene::AllObjects(core::Including::Inactive).size(), before);
}

TEST_F(MatchWarmup, WhatWasNotShownComesWithTheNextPass) {
  const logging::Capture log;
  int made = 0;
  const std::vector<WarmupTarget> targets{
      {"broken", [](core::Transform&) { throw core::InvalidOperation("no art"); }},
      {"whole", [&](core::Transform&) { ++made; }}};
  core::CancelSource cancel;
  const auto cancelled = service->WarmupTargetsAsync(targets, cancel.Token());
  // Three frames are enough to make the second target, but not to finish showing it. The next pass
  // therefore makes it again, and made goes from 1 to 2.
  core::Frame::Step(1.0 / 60, 3);
  cancel.Cancel();
  EXPECT_FALSE(Finish(cancelled).Get().Completed);
  const MatchShaderWarmupResult result = Finish(service->WarmupTargetsAsync(targets)).Get();
  // A target that throws is reported through BundleSkipped and keeps neither the other target nor
  // the run from completing.
  EXPECT_TRUE(result.Completed && result.BundleSkipped);
  EXPECT_EQ(made, 2);
  EXPECT_TRUE(Finish(service->WarmupTargetsAsync(targets)).Get().Completed);
  EXPECT_EQ(made, 2);
}

}  // namespace
}  // namespace presentation
