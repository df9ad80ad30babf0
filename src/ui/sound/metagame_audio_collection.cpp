/*
 * Plays the sounds that need more than one fixed event. Most methods here first set a switch,
 * which selects the variant, and then post an event shared by all variants. The music state and
 * the upgrade ticks are the only things remembered between calls.
 */
#include "ui/sound/metagame_audio_collection.h"

#include "engine/audio/sound_engine.h"

namespace ui {

namespace {
constexpr int32_t kUpgradeTicks = 10;
constexpr float kPauseFade = 0.08f;
}  // namespace

MetagameAudioCollection::MetagameAudioCollection() : SoundPlayer("metagame") {
  // Tells the engine too, so that it and _currentMusicState start out equal.
  SetMusicState(MusicState::None);
}

void MetagameAudioCollection::LateInitialization() const { audio::SoundEngine::Get().SetPaused(false); }

void MetagameAudioCollection::SetMusicState(MusicState state) {
  SetSwitch("MusicState", state);
  _currentMusicState = state;
}
void MetagameAudioCollection::SetMusicStateIfNeeded(MusicState state) {
  // Compares with the last state sent from here; the engine isn't asked.
  if (state != _currentMusicState) SetMusicState(state);
}

void MetagameAudioCollection::PlayStinger(EndMatchStingerSwitch stinger) const {
  // The switch has to be set before the event is posted, or the previous stinger could play.
  SetSwitch("Stinger", stinger);
  PostEvent("PlayStinger");
}
void MetagameAudioCollection::PlayUpgradeAvailable() const {
  // Passed as text, since EndMatchStingerSwitch has no such value.
  SetSwitch("Stinger", "UpgradeAvailable");
  PostEvent("PlayStinger");
}
void MetagameAudioCollection::PlayVictoryCharacterSFX(CharacterEventSFX character) const {
  if (character == CharacterEventSFX::Ines) PostEvent("PlayVictoryInes");
  if (character == CharacterEventSFX::Odile) PostEvent("PlayVictoryOdile");
}

void MetagameAudioCollection::PlayUpgradeSequence() {
  // Counts before comparing: the ninth call gives 9 < 10, a tick. Calls after the tenth repeat the
  // end until the count is reset.
  PostEvent(++_upgradeTicks < kUpgradeTicks ? "PlayUpgradeSequence" : "PlayUpgradeSequenceEnd");
}
void MetagameAudioCollection::ResetUpgradeSequence() {
  // Stops the tick's event only; an end that is already playing goes on.
  StopEvent("PlayUpgradeSequence");
  _upgradeTicks = 0;
}

void MetagameAudioCollection::PlayBagFalling(BagTypeSwitch bag) const {
  SetSwitch("BagType", bag);
  PostEvent("PlayBagFalling");
}
void MetagameAudioCollection::PlayBagOpening(BagTypeSwitch bag, OpeningTypeSwitch opening) const {
  SetSwitch("BagType", bag);
  SetSwitch("OpeningType", opening);
  PostEvent("PlayBagOpening");
}
void MetagameAudioCollection::PlayCardReveal(RevealCardSwitch card) const {
  SetSwitch("RevealCard", card);
  PostEvent("PlayCardReveal");
}
void MetagameAudioCollection::PlayCardUnlock(UnlockCardSwitch card) const {
  SetSwitch("UnlockCard", card);
  PostEvent("PlayCardUnlock");
}
void MetagameAudioCollection::PlayNewCharacterVFX(CharacterEventSFX character) const {
  SetSwitch("Character", character);
  PostEvent("PlayNewCharacterVFX");
}

void MetagameAudioCollection::PauseWildcardCapUnlock() const {
  // Goes to the engine directly, as SoundPlayer has no pause. The null source matches the one used
  // to play the sound.
  audio::SoundEngine::Get().Pause(audio::IdOf("PlayWildcardCapUnlock"), nullptr, kPauseFade);
}
void MetagameAudioCollection::ResumeWildcardCapUnlock() const {
  audio::SoundEngine::Get().Resume(audio::IdOf("PlayWildcardCapUnlock"), nullptr, kPauseFade);
}

}  // namespace ui
