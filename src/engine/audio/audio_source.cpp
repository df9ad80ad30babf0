/*
 * Starts the clip through SoundEngine and keeps the number it returns, with 0 for none, to stop or
 * query that playback later; Play stops the previous one first.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/sound_engine.h"
#include "engine/core/scene_object.h"

namespace audio {

void AudioSource::OnEnable() {
  if (playsOnAwake) Play();
}
void AudioSource::Play() {
  Stop();
  _playing = SoundEngine::Get().PlayClip(clip, &GetObject(), volume, pitch, near);
}
void AudioSource::Stop() {
  if (const uint32_t playing = std::exchange(_playing, 0)) SoundEngine::Get().StopPlaying(playing);
}
bool AudioSource::IsPlaying() const { return _playing && SoundEngine::Get().IsPlaying(_playing); }

}  // namespace audio
