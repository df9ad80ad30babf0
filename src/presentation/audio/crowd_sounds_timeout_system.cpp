#include "presentation/audio/crowd_sounds_timeout_system.h"

#include "match/model/components/crowd_sounds_timer_component.h"
#include "match/model/contexts.h"
#include "match/model/sound_event_type.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

using match::SoundEventType;
using T = match::TimeoutMatcher;

CrowdSoundsTimeoutSystem::CrowdSoundsTimeoutSystem(match::Contexts& contexts,
                                                   std::shared_ptr<const GameplayAudioObjects> sounds)
    : _sounds(std::move(sounds)),
      _expired(contexts.timeout.GetGroup(T::AllOf(T::CrowdSoundsTimer, T::Expired))) {}

void CrowdSoundsTimeoutSystem::Execute() {
  const ArenaAmbienceAudioCollection& ambience = _sounds->ambianceAudioPlayer;
  for (const match::TimeoutEntity& timer : _expired) switch (timer.crowdSoundsTimer().SoundEvent) {
      case SoundEventType::StrokeCounterRTCP: ambience.SetCrowdIntensityRTCP(0); break;
      case SoundEventType::StrokeCounterOneShotRTCP: ambience.SetCrowdOneShotIntensityRTCP(0); break;
      case SoundEventType::CrowdReaction: ambience.SetMatchProgressionRTCP(0); break;
      default: break;
    }
}

}  // namespace presentation
