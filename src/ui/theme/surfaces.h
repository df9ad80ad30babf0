#pragma once

#include "ui/theme/colors.h"

// Surfaces for images: image.surface = theme::Panel.
namespace ui::theme {

// The usual distances of a layout.
inline constexpr float Margin = 40, Gap = 24, PopupWidth = 1001, ButtonHeight = 140, LeastTouch = 96,
                       BackWidth = 124;

extern const Surface Screen, SeasonScreen;  // behind everything; violet on season screens
extern const Surface Backdrop;              // behind popups
extern const Surface TabBar, TabBarChosen;  // at the foot of the main screens

extern const Surface Panel, PanelHeader;    // light, and the blue band on its top
extern const Surface DarkPanel;             // for groups on coloured ground
extern const Surface Row, OwnRow, DarkRow;  // of lists; the player's own is gold
extern const Surface Chip;                  // a dark pill behind small texts
extern const Surface NameStrip;             // across a card, under its picture
extern const Surface LevelPlate, Badge, Tooltip, Field;
extern const Surface TabOn, TabOff, SwitchOn, SwitchOff, Knob;

Surface ButtonSurface(const Tone& tone, float radius = 28);
Surface CardSurface(const Tone& tone);  // with a white border
Surface PillSurface(const Tone& tone);  // for short words: ranks, rarities, "WINNER"

Surface BarTrack();
Surface BarFilling(const Tone& tone);

// The match's overlay.
extern const Surface HudShade;                    // darkens the picture's top edge
extern const Surface StaminaTrack;                // 426 x 34 around a bar of 420 x 28
extern const Surface SkillOn, SkillOff, HudChip;  // small plates under the stamina
Surface HudPlate(bool opponents);                 // 544 x 98: name and trophies
Surface HudScorePlate(bool opponents);            // 124 x 98, at the plate's inner end
Surface StaminaFilling(float share);              // green, yellow below a half, red below a quarter

}  // namespace ui::theme
