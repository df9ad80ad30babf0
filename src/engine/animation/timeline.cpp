/*
 * Plays the clips and markers of a timeline asset. Begin creates an action for each clip of the
 * unmuted tracks and gathers their markers by time; End drops both. In between, Advance moves the
 * time, PassMarkers runs the markers on the way, and Show compares the time with each clip to
 * enter, update or leave its action. Actions, markers and event handlers may stop, move or even
 * destroy the timeline, so the code holds copies of what it walks and checks its state after
 * calling them.
 */
#include "engine/animation/timeline.h"

#include "engine/animation/clip_player.h"
#include "engine/animation/steps.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace animation {

using core::NameId;

namespace {

// The latest end in a track and its children: a clip from 2 that lasts 3 and a marker at 6 give 6.
double EndOf(const TimelineTrack& track) {
  double end = 0;
  for (const TimelineClip& clip : track.clips) end = std::max(end, clip.start + clip.duration);
  for (const TimelineMarker& marker : track.markers) end = std::max(end, marker.time);
  for (const TimelineTrack& child : track.children) end = std::max(end, EndOf(child));
  return end;
}

struct ProgressAction : TimelineAction {
  explicit ProgressAction(std::function<void(float)> apply) : apply(std::move(apply)) {}
  std::function<void(float)> apply;
  // A clip without length counts as finished, which also avoids dividing by zero.
  void OnFrame(double time, double duration) override { apply(duration > 0 ? float(time / duration) : 1.f); }
  // The last frame inside a clip rarely falls on its edge, so this sets the exact final value,
  // such as 1 after 0.97.
  void OnLeave(bool atItsEnd) override { apply(atItsEnd ? 1.f : 0.f); }
};

struct ActivationAction : TimelineAction {
  explicit ActivationAction(core::SceneObject* object) : object(object) {}
  core::Ref<core::SceneObject> object;
  void Switch(bool active) const {
    if (object) object->SetActive(active);
  }
  // Hides the object from the start, even if its clip comes much later. Nothing happens in OnStop,
  // so an object whose clip lasts to the timeline's end stays active after playback has stopped
  // there.
  void OnStart() override { Switch(false); }
  void OnEnter() override { Switch(true); }
  void OnLeave(bool) override { Switch(false); }
};

struct AnimationAction : TimelineAction {
  AnimationAction(core::SceneObject* object, std::shared_ptr<const Clip> clip) : clip(std::move(clip)) {
    if (!object) return;
    // The player exists only as long as this action: the destructor removes it, unless it has gone
    // with its object already.
    player = &object->Add<ClipPlayer>(std::vector{this->clip});
    player->SetEnabled(false);  // only this timeline moves it
  }
  ~AnimationAction() override {
    if (player) player->GetObject().Remove(*player);
  }
  std::shared_ptr<const Clip> clip;
  core::Ref<ClipPlayer> player;
  void OnFrame(double time, double) override {
    if (!player) return;
    player->Play(clip->name);
    player->Advance(float(time));
  }
};

}  // namespace

TimelineClip TimelineClip::Progress(double start, double duration, std::function<void(float)> apply) {
  return {start, duration, [apply = std::move(apply)](Timeline&, core::Object*) {
            return std::make_unique<ProgressAction>(apply);
          }};
}
TimelineClip TimelineClip::Activation(double start, double duration) {
  return {start, duration, [](Timeline&, core::Object* binding) {
            return std::make_unique<ActivationAction>(dynamic_cast<core::SceneObject*>(binding));
          }};
}
TimelineClip TimelineClip::Animation(double start, std::shared_ptr<const Clip> clip) {
  // Must be read first, as the capture below moves `clip` away.
  const double length = clip->length;
  return {start, length, [clip = std::move(clip)](Timeline&, core::Object* binding) {
            return std::make_unique<AnimationAction>(dynamic_cast<core::SceneObject*>(binding), clip);
          }};
}

double TimelineAsset::Duration() const {
  if (duration > 0) return duration;
  double end = 0;
  for (const TimelineTrack& track : tracks) end = std::max(end, EndOf(track));
  return end;
}

// Copies settings, bindings and mutes, but no playback state: the copy stands at 0, not started,
// with no actions of its own. OnCloned then lets its bindings follow the copied objects.
Timeline::Timeline(const Timeline& other)
    : core::Behaviour(other),
      atEnd(other.atEnd),
      playsOnAwake(other.playsOnAwake),
      isInRealTime(other.isInRealTime),
      speed(other.speed),
      _asset(other._asset),
      _bindings(other._bindings),
      _muted(other._muted) {}

void Timeline::OnCloned(const core::Copies& copies) {
  for (auto& [track, target] : _bindings) copies.Follow(target);
}

void Timeline::OnEnable() {
  Steps::Get().timelines.Add(*this);
  if (playsOnAwake) Play();
}
void Timeline::OnDisable() {
  Steps::Get().timelines.Remove(*this);
  // Ends the actions but keeps the time and raises no event, so a later Play goes on from here.
  _isPlaying = false;
  End();
}

void Timeline::Bind(NameId track, core::Object* target) {
  const auto found = std::ranges::find(_bindings, track, [](const auto& b) { return b.first; });
  if (found != _bindings.end())
    found->second = target;
  else
    _bindings.emplace_back(track, target);
}
core::Object* Timeline::Binding(NameId track) const {
  const auto found = std::ranges::find(_bindings, track, [](const auto& b) { return b.first; });
  return found == _bindings.end() ? nullptr : found->second.Get();
}

void Timeline::SetMuted(NameId track, bool muted) {
  // Erasing first keeps a name from being listed twice. A running timeline is restarted at its
  // current time, as tracks are only checked for mutes in Begin.
  std::erase(_muted, track);
  if (muted) _muted.push_back(track);
  if (!_hasStarted) return;
  End();
  Begin();
}

void Timeline::SetAsset(std::shared_ptr<const TimelineAsset> asset) {
  // Comes before the exchange, because the running clips and markers are pointers into the old
  // asset.
  Stop();
  _asset = std::move(asset);
}

void Timeline::Play(std::shared_ptr<const TimelineAsset> asset) {
  if (asset != _asset) SetAsset(std::move(asset));
  Play();
}

void Timeline::Play() {
  if (!_asset || _isPlaying) return;
  if (_time >= Duration()) SetTime(0);
  _isPlaying = true;
  // Does nothing after a Pause: the actions are still there and go on.
  Begin();
  Played(*this);
}

void Timeline::Pause() {
  if (std::exchange(_isPlaying, false)) Paused(*this);
}

void Timeline::Stop() {
  // A paused or merely evaluated timeline also counts as having run; one that was idle stops
  // without an event.
  const bool ran = std::exchange(_isPlaying, false) || _hasStarted;
  SetTime(0);
  End();
  if (ran) Stopped(*this);
}

void Timeline::SetTime(double seconds) {
  _time = core::Clamp(seconds, 0.0, Duration());
  // Tells PassMarkers that the time was set from outside, even if to the same value. The next
  // marker is the first at or after the new time: with markers at 1, 2 and 3, going to 2 skips the
  // first and leaves the second to come.
  ++_seeks;
  _nextMarker =
      size_t(std::ranges::lower_bound(_markers, _time, {}, &TimelineMarker::time) - _markers.begin());
}

void Timeline::Begin(const TimelineTrack& track, core::Object* above) {
  if (std::ranges::find(_muted, NameId(track.name)) != _muted.end()) return;
  core::Object* binding = Binding(track.name);
  if (!binding) binding = above;  // a child track uses its parent's binding
  for (const TimelineClip& clip : track.clips)
    if (auto action = clip.create(*this, binding)) _running->push_back({&clip, std::move(action)});
  for (const TimelineMarker& marker : track.markers) _markers.push_back(&marker);
  for (const TimelineTrack& child : track.children) Begin(child, binding);
}

void Timeline::Begin() {
  if (!_asset || std::exchange(_hasStarted, true)) return;
  _running = std::make_shared<std::vector<Running>>();
  for (const TimelineTrack& track : _asset->tracks) Begin(track, nullptr);
  // Stable, so markers at the same time run in the order of their tracks.
  std::ranges::stable_sort(_markers, {}, &TimelineMarker::time);
  // The markers have only now been gathered, so _nextMarker has to be found again.
  SetTime(_time);
  // The local copy keeps the list alive if an OnStart ends the timeline.
  for (const auto running = _running; const Running& one : *running) one.action->OnStart();
}

void Timeline::End() {
  if (!std::exchange(_hasStarted, false)) return;
  // Emptied before the calls, so that an OnStop which calls back finds a stopped timeline, and a
  // Show in progress sees that its list is no longer current.
  const auto ended = std::exchange(_running, nullptr);
  _markers.clear();
  for (const Running& one : *ended) one.action->OnStop();
}

void Timeline::Show() {
  const double duration = Duration();
  const auto running = _running;  // an action may stop the timeline
  for (size_t i = 0; running && i < running->size() && running == _running; ++i) {
    Running& one = (*running)[i];
    const double start = one.clip->start, length = one.clip->duration, end = start + length;
    // At the timeline's very end, clips that last until then still count as playing.
    const Where where = _time < start                                      ? Where::Before
                        : _time < end || (_time == end && end >= duration) ? Where::Inside
                                                                           : Where::Behind;
    // For a clip from 2 to 4, going from 1 to 5 calls OnEnter, OnFrame with 2 and OnLeave(true).
    // Going from 3 back to 1 calls OnLeave(false) alone. Outside the clip, nothing is called until
    // the time crosses it again.
    const Where was = std::exchange(one.where, where);
    if (where == was && where != Where::Inside) continue;
    TimelineAction& action = *one.action;
    if (was != Where::Inside) action.OnEnter();
    // A clip that the time has jumped over is still entered, shown once and left.
    if (was != Where::Inside || where == Where::Inside)
      action.OnFrame(core::Clamp(_time - start, 0.0, length), length);
    if (where != Where::Inside) action.OnLeave(where == Where::Behind);
  }
}

void Timeline::Evaluate() {
  Begin();
  Show();
}

// Returns false if a marker has paused, moved or destroyed the timeline: the step ends there.
bool Timeline::PassMarkers(double to) {
  while (_nextMarker < _markers.size() && _markers[_nextMarker]->time <= to) {
    // Counted before the action runs, so a marker that pauses the timeline isn't run again on
    // resuming.
    const TimelineMarker& marker = *_markers[_nextMarker++];
    const uint32_t seeks = _seeks;
    // The action sees the marker's own time, not the end of the step.
    _time = marker.time;
    const auto asset = _asset;  // a copy, as the marker's action may set another asset
    const core::Ref<Timeline> self = this;
    if (marker.action) marker.action(*this);
    if (self) Passed(marker);
    if (!self || seeks != _seeks || !_isPlaying) return false;
  }
  return true;
}

void Timeline::Advance() {
  if (!_isPlaying) return;
  const core::Ref<Timeline> self = this;
  const double duration = Duration();
  // The timeline still counts as playing and its actions stay alive, but they are no longer
  // updated.
  if (atEnd == AtEnd::Hold && _time >= duration) return;
  const double to = _time + double{isInRealTime ? core::Time::UnscaledDelta() : core::Time::Delta()} * speed;
  const bool ends = to >= duration;
  if (!PassMarkers(std::min(to, duration))) {
    // Shows the moment at which a marker paused or moved the timeline, unless it has ended it.
    if (self && _hasStarted) Show();
    return;
  }
  _time = core::Clamp(to, 0.0, duration);
  if (ends && atEnd == AtEnd::Loop && duration > 0) {
    // Shows the very end before wrapping, so that clips reaching it get their last frame.
    Show();
    if (!self || !_isPlaying) return;
    SetTime(std::fmod(to, duration));
    // SetTime has skipped the markers before the wrapped time. With a duration of 10, a step to
    // 10.5 wraps to 0.5, and a marker at 0.2 must still run.
    _nextMarker = 0;
    if (!PassMarkers(_time)) return;
  }
  Show();
  if (!self || !_isPlaying || !ends || atEnd != AtEnd::Stop) return;
  // Everything is cleared before the event, so a handler can call Play again. The time stays at
  // the end, from where Play starts over.
  _isPlaying = false;
  End();
  Stopped(*this);
}

}  // namespace animation
