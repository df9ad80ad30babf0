#pragma once

#include "foundation/modules/auto_create_manager.h"

namespace foundation {

// The popups of time-limited offers stand below it.
class PopupToolRoot final : public AutoCreateManager<PopupToolRoot> {};

}  // namespace foundation
