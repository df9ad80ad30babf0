/*
 * Sets off the sounds and the camera's animation for the end of a match, and hands `ended` on to
 * that animation.
 */
#include "ui/screens/match/celebration.h"

#include "presentation/endmatch/end_match_camera.h"
#include "presentation/endmatch/victory_voice.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

void Celebrate(presentation::EndMatchCamera& camera,
               const std::shared_ptr<const MetagameAudioCollection>& sounds, bool isWon,
               const std::string& winnersLook, std::function<void()> ended) {
  // Without sounds, only the audio callback and the voice are left out: the animation still gets
  // `ended`.
  if (sounds) {
    camera.SetupAudioCallback([sounds, isWon] { isWon ? sounds->PlayVictory() : sounds->PlayDefeat(); });
    using namespace presentation::EndMatchVictoryAudioHelper;
    DelayAndPlayVictoryVo(DefaultVictoryVODelay, GetCharacterVictorySfx(winnersLook), sounds);
  }
  camera.PlayVictoryAnimationCinematic(std::move(ended), isWon);
}

}  // namespace ui
