/*
 * Passes the sound classes' calls to the one sound engine, turning each name into an id on the
 * way. A constructor loads the bank, and Keep ties its unloading to the life of the player and its
 * copies.
 */
#include "ui/sound/sound_player.h"

#include "engine/audio/sound_engine.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"

namespace ui {

using audio::IdOf;
using audio::SoundEngine;

SoundPlayer::SoundPlayer(const std::string& bank) {
  if (!SoundEngine::Get().LoadBank(bank)) {
    logging::Error("Audio error: LOAD sound bank failed!\nBank Name/Id: {bank}/{id}", {bank, IdOf(bank)});
    // _bank stays null, so a bank that failed to load is never unloaded from here.
    return;
  }
  Keep(bank);
}

SoundPlayer::SoundPlayer(const std::string& bank, std::string_view text) {
  SoundEngine::Get().LoadBank(bank, text);
  Keep(bank);
}

void SoundPlayer::Keep(const std::string& bank) {
  // The pointer doesn't own the engine; it only counts users. Its deleter unloads the bank when
  // the last copy of this player goes.
  _bank = std::shared_ptr<const void>(&SoundEngine::Get(),
                                      [bank](const void*) { SoundEngine::Get().UnloadBank(bank); });
}

void SoundPlayer::PostEvent(std::string_view event, core::SceneObject* source) const {
  // Checked first so that a misspelt name shows up in the log.
  if (SoundEngine::Get().IsEvent(IdOf(event)))
    SoundEngine::Get().Post(IdOf(event), source);
  else
    logging::Error("Audio error: {object} tried to post invalid event!\nEvent Name/Id: {event}/{id}",
                   {source ? source->name : std::string(), event, IdOf(event)});
}

void SoundPlayer::StopEvent(std::string_view event, const core::SceneObject* source) const {
  // A short fade, so the sound doesn't break off abruptly.
  constexpr float fade = 0.15f;
  SoundEngine::Get().Stop(IdOf(event), source, fade);
}

void SoundPlayer::SetSwitch(std::string_view group, std::string_view value,
                            const core::SceneObject* source) const {
  SoundEngine::Get().SetSwitch(IdOf(group), IdOf(value), source);
}

void SoundPlayer::SetParameter(std::string_view parameter, float value,
                               const core::SceneObject* source) const {
  SoundEngine::Get().SetParameter(IdOf(parameter), value, source);
}

}  // namespace ui
