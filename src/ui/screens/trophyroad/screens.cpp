#include "ui/screens/screen_list.h"

namespace ui {

constinit const ScreenFolder TrophyRoadScreens{"trophyroad", {}};

}  // namespace ui
