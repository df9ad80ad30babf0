#pragma once

#include "engine/core/task.h"

namespace app {

// Looks for texts that were corrected since this build, and shows them at once. Ends when there are none, or
// after some tries without a connection.
core::Task<> UpdateTexts();

}  // namespace app
