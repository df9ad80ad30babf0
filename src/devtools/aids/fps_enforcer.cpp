/*
 * While enforcement is on, sets the chosen frame rate and swap interval again in each frame after
 * the camera phase, so that what other code sets in between doesn't last. Switching it off puts
 * back the remembered swap interval and the rate that FrameRateWrapper gives as chosen.
 */
#include "devtools/aids/fps_enforcer.h"

#include <SDL2/SDL.h>

#include "devtools/menu/option.h"
#include "engine/core/frame.h"
#include "foundation/client/frame_rate_wrapper.h"

namespace devtools {

FPSEnforcer::FPSEnforcer()
    : _step(core::Frame::Add(core::Phase::AfterCamera, "frame rate", [this] { Enforce(); })),
      _page(Add({"Frame rate",
                 {Switch(
                      "Enforce", {"Frame rate"}, [this] { return _enforced; },
                      [this](bool enforced) { SetEnforced(enforced); }),
                  Number(
                      "Frames a second", {"Frame rate"}, {1, 240, 5}, [this] { return double(_framerate); },
                      [this](double value) { SetFrameRate(value); }),
                  Switch("Vertical sync", {"Frame rate"}, &_enableVsync)}})) {}

void FPSEnforcer::SetEnforced(bool enforced) {
  _enforced = enforced;
  if (enforced) {
    // Has to be read before the first Enforce, which may replace it.
    _usualInterval = SDL_GL_GetSwapInterval();
    return;
  }
  if (SDL_GL_GetCurrentContext()) SDL_GL_SetSwapInterval(_usualInterval);
  foundation::FrameRateWrapper::SetFrameRate(foundation::FrameRateWrapper::Chosen());
}

void FPSEnforcer::Enforce() const {
  if (!_enforced) return;
  // Compared first, so that the interval is only set when it differs.
  if (SDL_GL_GetCurrentContext() && SDL_GL_GetSwapInterval() != int{_enableVsync})
    SDL_GL_SetSwapInterval(_enableVsync);
  foundation::FrameRateWrapper::SetTarget(_framerate);
}

}  // namespace devtools
