/*
 * Opens the default SDL device for stereo float samples, whose callback pulls them straight from
 * the mixer, so the mixer must outlive this object.
 */
#include "engine/audio/output.h"

#include <SDL2/SDL.h>

#include "engine/audio/mixer.h"
#include "engine/core/log.h"

namespace audio {

Output::Output(Mixer& mixer) {
  SDL_AudioSpec wanted{};
  wanted.freq = SampleRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;
  wanted.userdata = &mixer;
  wanted.callback = [](void* mix, Uint8* bytes, int size) {
    static_cast<Mixer*>(mix)->Mix({reinterpret_cast<float*>(bytes), size_t(size) / sizeof(float)});
  };
  // Asking for a device where there is none makes the system's own library complain on the terminal.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) != 0)
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  // SDL opens devices paused, so playing has to be started explicitly.
  if (_device)
    SDL_PauseAudioDevice(_device, 0);
  else
    logging::Information("No sound: {reason}", {SDL_GetError()});
}

Output::~Output() {
  // Closing the device ends the callbacks, and so has to come before shutting down the subsystem.
  if (_device) SDL_CloseAudioDevice(_device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Output::SetPaused(bool paused) {
  _isPaused = paused;
  if (_device) SDL_PauseAudioDevice(_device, paused);
}

}  // namespace audio
