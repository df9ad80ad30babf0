#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/crowd_sounds_timer_component.h"
#include "match/model/contexts.h"
#include "match/model/sound_event_type.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

namespace {

using match::SoundEventType;
using T = match::TimeoutMatcher;

// Calms the crowd down some time after something excited it.
class CrowdSoundsTimeoutSystem : public ecs::IExecuteSystem {
 public:
  CrowdSoundsTimeoutSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds)
      : _sounds(std::move(sounds)),
        _expired(contexts.timeout.GetGroup(T::AllOf(T::CrowdSoundsTimer, T::Expired))) {}

  void Execute() override {
    const ArenaAmbienceAudioCollection& ambience = _sounds->ambianceAudioPlayer;
    for (const match::TimeoutEntity& timer : _expired) switch (timer.crowdSoundsTimer().SoundEvent) {
        case SoundEventType::StrokeCounterRTCP: ambience.SetCrowdIntensityRTCP(0); break;
        case SoundEventType::StrokeCounterOneShotRTCP: ambience.SetCrowdOneShotIntensityRTCP(0); break;
        case SoundEventType::CrowdReaction: ambience.SetMatchProgressionRTCP(0); break;
        default: break;
      }
  }

 private:
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::TimeoutEntity> _expired;
};

}  // namespace

void RegisterCrowdSoundsTimeoutSystem(match::SystemRegistry& registry) {
  match::AddSystem<CrowdSoundsTimeoutSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<CrowdSoundsTimeoutSystem>(build.Contexts,
                                                      build.Services.Get<GameplayAudioObjects>());
  });
}

}  // namespace presentation
