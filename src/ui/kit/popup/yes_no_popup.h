#pragma once

#include "engine/core/task.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

// Whether the player wants that. Closing the question means no.
core::Task<bool> AskYesOrNo(ViewController& over, GenericPopupStyle question);

}  // namespace ui
