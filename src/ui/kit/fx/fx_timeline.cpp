/*
 * Connects the effects to timelines. A track's clip makes an action for the object that it is
 * bound to, and the action turns the timeline's callbacks into the steps of its effect runs. Clips
 * are shared by pointer between the track and its actions, so their settings last as long as
 * either needs them.
 */
#include "ui/kit/fx/fx_timeline.h"

#include "engine/core/scene_object.h"
#include "ui/kit/fx/fx_effects.h"

namespace ui {
namespace {

class FxTimelineAction final : public animation::TimelineAction {
 public:
  // The cast gives null for a missing binding or one that isn't a SceneObject, and Do then skips
  // the effects. Revert is false, so clips play forwards.
  FxTimelineAction(std::shared_ptr<const FxTimelineClip> clip, core::Object* binding)
      : _clip(std::move(clip)),
        _payload{dynamic_cast<core::SceneObject*>(binding), _clip->MoveTowardsOrigin,
                 _clip->MoveTowardsTarget, false, _clip->eventAction} {
    for (const auto& effect : _clip->effects) _running.push_back(effect->GetImplementation());
  }

  void OnStart() override { Do(&IFxImplementation::SetInitialState); }
  void OnEnter() override { Do(&IFxImplementation::Prepare); }
  void OnFrame(double time, double duration) override { Do(&IFxImplementation::ExecuteClip, time, duration); }
  void OnLeave(bool) override { Do(&IFxImplementation::Complete); }
  void OnStop() override { Do(&IFxImplementation::ResetState); }

 private:
  template <class... Parameters, class... Arguments>
  void Do(void (IFxImplementation::*step)(const FxPayload&, Parameters...), Arguments... arguments) {
    // The binding is tested before each effect, not once, because a step may run outside code
    // through `eventAction`.
    for (const auto& effect : _running)
      if (_payload.Binding) (*effect.*step)(_payload, arguments...);
  }

  // Must stay declared before `_payload`, whose initializer reads it, and before `_running`, so
  // that it is destroyed after the runs.
  const std::shared_ptr<const FxTimelineClip> _clip;  // owns the settings that `_running` refers to
  const FxPayload _payload;
  std::vector<std::unique_ptr<IFxImplementation>> _running;
};

}  // namespace

animation::TimelineTrack FxTrack(std::string name, std::vector<FxTimelineClip> clips) {
  animation::TimelineTrack track{.name = std::move(name)};
  for (FxTimelineClip& clip : clips) {
    const auto kept = std::make_shared<const FxTimelineClip>(std::move(clip));
    track.clips.push_back({kept->start, kept->duration, [kept](animation::Timeline&, core::Object* binding) {
                             return std::make_unique<FxTimelineAction>(kept, binding);
                           }});
  }
  return track;
}

animation::TimelineTrack SectionLoopTrack(double end, uint64_t loopStart) {
  const auto goBack = [loopStart](animation::Timeline& timeline) {
    // Frame 90 gives 1.5 s. Without the cast, integer division would give 1.
    timeline.SetTime(double(loopStart) / 60);
  };
  return {.name = "SectionLoop", .markers = {{end, "SectionLoop", goBack}}};
}

void UIAnimationTestDelegate::Start() {
  for (const auto& director : directors)
    if (director) director->Play();
}
void UIAnimationTestDelegate::OnCloned(const core::Copies& copies) {
  for (auto& director : directors) copies.Follow(director);
}

}  // namespace ui
