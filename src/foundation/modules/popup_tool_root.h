#pragma once

#include "foundation/modules/singleton.h"

namespace foundation {

// The popups of time-limited offers stand below it.
class PopupToolRoot final : public AutoCreateManager<PopupToolRoot> {};

}  // namespace foundation
