#pragma once

#include "engine/core/task.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

// True if the player answers yes. Closing the popup means no.
core::Task<bool> AskYesOrNo(ViewController& over, GenericPopupStyle question);

}  // namespace ui
