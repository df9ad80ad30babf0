#include "ui/screens/screen_list.h"

namespace ui {

constinit const ScreenFolder TutorialScreens{"tutorial", {}};

}  // namespace ui
