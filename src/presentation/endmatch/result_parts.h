#pragma once

#include "ui/theme/widgets.h"

namespace presentation {
struct ShownChampion;
}

// The parts from which all screens of a match's end are put together.
namespace presentation::result {

// Darkens the screen behind the words, but not in front of the winner.
ui::Image& CreateShade(ui::theme::Parent screen);
ui::Text& CreateTitle(ui::theme::Parent screen, bool isWon);  // hangs on the screen's upper edge

// A plate in both players' colours. Add its parts to the plate itself, or to another widget of the same size
// and place.
inline constexpr core::Vector2 PlateSize{1045, 232};
ui::Image& CreatePlate(ui::theme::Parent parent);

ui::Image& AddPortrait(ui::theme::Parent plate, const ShownChampion& champion, bool isOpponent);
ui::Text& AddName(ui::theme::Parent plate, const std::string& name, bool isOpponent);
ui::Text& AddScore(ui::theme::Parent plate, int32_t score, bool isOpponent);
void AddDash(ui::theme::Parent plate);         // between the scores
core::Vector2 PortraitPlace(bool isOpponent);  // from the plate's middle
// For whoever has won: add it to their portrait, or to another widget with the same middle.
void AddCrown(ui::theme::Parent portrait, bool isOpponent);

}  // namespace presentation::result
