#include "ui/screens/screen_list.h"

namespace ui {

constinit const ScreenFolder EndMatchScreens{"endmatch", {}};

}  // namespace ui
