#pragma once

#include "engine/animation/timeline_asset.h"
#include "engine/core/behaviour.h"
#include "engine/core/name_id.h"

namespace animation {

// Plays a timeline. At its end it stops there, keeps holding the last moment, or starts over.
class Timeline : public core::Behaviour {
 public:
  enum class AtEnd : uint8_t { Stop, Hold, Loop };

  Timeline() = default;
  explicit Timeline(std::shared_ptr<const TimelineAsset> asset, bool playsOnAwake = false)
      : playsOnAwake(playsOnAwake), _asset(std::move(asset)) {}
  Timeline(const Timeline& other);
  CLONEABLE(Timeline)

  AtEnd atEnd = AtEnd::Stop;
  bool playsOnAwake = false;
  bool isInRealTime = false;
  float speed = 1;

  core::Event<Timeline&> Played, Paused, Stopped;  // Stopped: by Stop, or by reaching the end
  core::Event<const TimelineMarker&> Passed;

  const std::shared_ptr<const TimelineAsset>& Asset() const { return _asset; }
  void SetAsset(std::shared_ptr<const TimelineAsset> asset);  // stops, and goes back to 0

  // Sets the object that tracks of this name work on. Takes effect when the timeline next starts.
  void Bind(core::NameId track, core::Object* target);
  core::Object* Binding(core::NameId track) const;
  // Mutes all tracks of this name, at any depth, together with everything below them.
  void SetMuted(core::NameId track, bool muted);

  void Play();  // goes on from the current time; from 0 when it had reached its end
  void Play(std::shared_ptr<const TimelineAsset> asset);
  void Pause();
  void Stop();  // back to 0
  bool IsPlaying() const { return _isPlaying; }

  double Duration() const { return _asset ? _asset->Duration() : 0; }
  double Time() const { return _time; }
  void SetTime(double seconds);  // shown with the next frame, or by Evaluate
  void Evaluate();               // shows the current time now; runs no markers
  void Advance();                // called in each frame

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  enum class Where : uint8_t { Before, Inside, Behind };
  struct Running {
    const TimelineClip* clip;
    std::unique_ptr<TimelineAction> action;
    Where where = Where::Before;  // where the time was when last shown, relative to the clip
  };
  void Begin();
  void Begin(const TimelineTrack& track, core::Object* binding);
  void End();
  void Show();
  bool PassMarkers(double to);

  std::shared_ptr<const TimelineAsset> _asset;
  std::vector<std::pair<core::NameId, core::Ref<core::Object>>> _bindings;
  std::vector<core::NameId> _muted;
  double _time = 0;
  size_t _nextMarker = 0;
  uint32_t _seeks = 0;
  bool _isPlaying = false, _hasStarted = false;
  std::shared_ptr<std::vector<Running>> _running;
  std::vector<const TimelineMarker*> _markers;  // by time
};

}  // namespace animation
