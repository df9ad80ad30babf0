#include "foundation/client/quit_util.h"

#include <SDL2/SDL_video.h>

#include "engine/render/device.h"

namespace foundation {

void QuitUtil::Quit() {
  if (const render::Device* device = render::Device::Current()) SDL_MinimizeWindow(device->Window());
}

}  // namespace foundation
