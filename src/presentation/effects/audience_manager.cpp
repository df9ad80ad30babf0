#include "presentation/effects/audience_manager.h"

#include "assets/procedural/crowd.h"
#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"

namespace presentation {

using assets::Crowd;
using core::SharedRandom;

void AudienceManager::Awake() {
  _crowd = GetObject().Get<Crowd>();
  _busyUntil.resize(_crowd->Spectators().size());
}

void AudienceManager::TriggerAnimation(std::span<const Type> tracks, float percentAffected, bool loop,
                                       bool restartIdle) {
  constexpr float latest = 1.5f;  // seconds within which all spectators begin
  const double now = core::Time::Now();
  std::vector<Crowd::Spectator>& spectators = _crowd->Spectators();
  for (size_t i = 0; i < spectators.size(); ++i) {
    if (SharedRandom::Value() > percentAffected) continue;
    Crowd::Spectator& one = spectators[i];
    if (restartIdle) {
      const auto idle = size_t(SharedRandom::Range(0, 2));
      one.idle = Crowd::Movement(idle, float(now) - SharedRandom::Range(0.f, Crowd::Duration(idle)));
      one.own = {};
      _busyUntil[i] = 0;
    }
    if (!loop && now < _busyUntil[i]) continue;
    const auto track = size_t(tracks[size_t(SharedRandom::Range(0, int32_t(tracks.size())))]);
    one.own = Crowd::Movement(track, float(now) + SharedRandom::Range(0.f, latest));
    one.ownLoops = loop;
    _busyUntil[i] = loop ? std::numeric_limits<double>::infinity() : now + Crowd::Duration(track);
  }
}

}  // namespace presentation
