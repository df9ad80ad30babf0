#pragma once

#include "engine/core/log.h"

namespace ui {

// Stands where a screen will open that nobody has built yet, with the name of the function that will make it:
//
//   ToCome("CreateClubInfoPopupViewController");
//
// The checks refuse it once there is such a function: whoever builds a screen also connects it.
inline void ToCome(std::string_view function) { logging::Warning("There is no {screen} yet", {function}); }

}  // namespace ui
