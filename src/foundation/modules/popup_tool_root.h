#pragma once

#include "foundation/modules/singleton.h"

namespace foundation {

// The parent of the popups for time-limited offers.
class PopupToolRoot final : public AutoCreateManager<PopupToolRoot> {};

}  // namespace foundation
