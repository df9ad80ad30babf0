#include "ui/screens/screen_list.h"

namespace ui {

constinit const ScreenFolder EventScreens{"events", {}};

}  // namespace ui
