#include "foundation/client/system_popups.h"

#include <SDL2/SDL_error.h>
#include <SDL2/SDL_messagebox.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/utf8.h"
#include "engine/render/device.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace foundation {

// The system's windows don't break lines themselves.
static std::string WithLineBreaks(const std::string& message) {
  constexpr size_t kLong = 60;
  std::u32string letters = core::utf8::Characters(message);
  for (size_t i = 0, start = 0; i < letters.size(); ++i) {
    if (letters[i] == ' ' && i - start >= kLong) letters[i] = '\n';
    if (letters[i] == '\n') start = i + 1;
  }
  return core::utf8::Text(letters);
}

void SystemPopups::Show(const std::string& title, const std::string& message,
                        std::vector<std::string> buttons, std::function<void(int32_t)> onClosed) {
  // Waits for the next frame, so that the caller can finish first.
  MainThreadDispatcher::Dispatch([title, message = WithLineBreaks(message), buttons, onClosed] {
    std::vector<SDL_MessageBoxButtonData> shown;
    for (const std::string& button : buttons)
      shown.push_back({shown.empty() ? uint32_t(SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT) : 0u,
                       int(shown.size()), button.c_str()});
    SDL_MessageBoxData data{};
    data.window = render::Device::Current() ? render::Device::Current()->Window() : nullptr;
    data.title = title.c_str();
    data.message = message.c_str();
    data.buttons = shown.data();
    data.numbuttons = int(shown.size());
    int pressed = -1;
    if (SDL_ShowMessageBox(&data, &pressed) != 0) {  // counts as closed, or the caller would wait for ever
      logging::Error("No message box for \"{title}\": {reason}", {title, SDL_GetError()});
      pressed = -1;
    }
    core::Frame::ForgetStall();
    onClosed(pressed);
  });
}

}  // namespace foundation
