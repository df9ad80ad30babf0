#include "presentation/audio/audio_systems.h"

#include "match/simulation/systems/system_registry.h"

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

}  // namespace

void RegisterAudioSystems(match::SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(registry, RegisterBallSoundRequestSystem, RegisterCrowdSoundsTimeoutSystem,
                   RegisterFootballCelebrationSystem, RegisterFootstepsSoundRequestSystem,
                   RegisterGameStateSoundRequestSystem, RegisterSoundOutputSystem,
                   RegisterStrokeCounterSoundSystems, RegisterStrokeSoundRequestSystems,
                   RegisterUmpireScoresVoSoundRequestSystem);
}

}  // namespace presentation
