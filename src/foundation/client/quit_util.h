#pragma once

namespace foundation {

struct QuitUtil {
  static void Quit();  // puts the program aside, as a phone's home button does; it goes on running
};

}  // namespace foundation
