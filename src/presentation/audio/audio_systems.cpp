#include "presentation/audio/audio_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/audio/ball_sound_request_system.h"
#include "presentation/audio/crowd_sounds_timeout_system.h"
#include "presentation/audio/football_celebration_system.h"
#include "presentation/audio/footsteps_sound_request_system.h"
#include "presentation/audio/game_state_sound_request_system.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/audio/sound_output_system.h"
#include "presentation/audio/stroke_counter_sound_systems.h"
#include "presentation/audio/stroke_sound_request_systems.h"
#include "presentation/audio/umpire_scores_vo_sound_request_system.h"

namespace presentation {

namespace {

const match::FeatureOrder kFeatures[] = {
    {"EarlyFixedSoundRequestSystems",
     "Early Fixed Sound Request Systems",
     {"GameStateSoundRequestSystems", "StrokeCollisionSoundRequestSystem", "StrokeSoundRequestSystems",
      "StrokeCounterSoundSystems"}},
    {"GameStateSoundRequestSystems",
     "Game State Sound Request Systems",
     {"EndMatchSoundRequestSystem", "FaultSoundRequestSystem", "LetSoundRequestSystem",
      "OfficialReviewSoundRequestSystem", "PointSoundRequestSystem", "StartRallySoundRequestSystem"}},
    {"StrokeSoundRequestSystems",
     "Stroke Sound Request Systems",
     {"StrokeSoundRequestSystem", "FakeStrokeSoundRequestSystem"}},
    {"StrokeCounterSoundSystems",
     "Stroke Counter Sound Systems",
     {"StrokeCounterOneShotResetSoundRequestSystem", "StrokeCounterResetSoundRequestSystem",
      "StrokeCounterStrokeSoundRequestSystem"}},
    {"FixedSoundRequestSystems",
     "Fixed Sound Request Systems",
     {"BallSoundRequestSystem", "BallMachineSoundRequestSystem"}},
    {"SoundRequestSystems",
     "Sound Request Systems",
     {"FootstepsSoundRequestSystem", "UmpireScoresVOSoundRequestSystem"}},
};

template <class System>
void AddOutput(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) {
    return std::make_shared<System>(build.Contexts, build.Services.Get<GameplayAudioObjects>());
  });
}

}  // namespace

void RegisterAudioSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  RegisterFeatures(registry, kFeatures);
  GameStateSoundRequestSystem::Register(registry);
  AddSystem<StrokeCollisionSoundRequestSystem>(registry);
  AddSystem<StrokeSoundRequestSystem>(registry);
  AddSystem<FakeStrokeSoundRequestSystem>(registry);
  AddSystem<StrokeCounterOneShotResetSoundRequestSystem>(registry);
  AddSystem<StrokeCounterResetSoundRequestSystem>(registry);
  AddSystem<StrokeCounterStrokeSoundRequestSystem>(registry);
  AddSystem<BallSoundRequestSystem>(registry);
  AddSystem<FootstepsSoundRequestSystem>(registry);
  AddSystem<UmpireScoresVOSoundRequestSystem>(registry);
  AddOutput<SoundOutputSystem>(registry);
  AddOutput<FootballCelebrationSystem>(registry);
  AddOutput<CrowdSoundsTimeoutSystem>(registry);
}

}  // namespace presentation
