#pragma once

namespace ui {

// Stands where a screen will open that nobody has built yet, with the name of the function that will make it, and tells
// the player that it comes later:
//
//   ToCome("CreateStadiumViewController");
//
// The checks refuse it once there is such a function: whoever builds a screen also connects it.
void ToCome(std::string_view function);

}  // namespace ui
