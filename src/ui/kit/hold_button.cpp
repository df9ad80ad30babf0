/*
 * Builds a text button whose ground grows stronger while a finger holds it; the four pointer calls
 * all end in Hold.
 */
#include "ui/kit/hold_button.h"

namespace ui {

static Surface GroundOf(bool isHeld) { return Surface(theme::Ink.WithAlpha(isHeld ? 0.35f : 0.12f), 24); }

HoldButton& HoldButton::Create(theme::Parent parent, std::string name, core::Vector2 size) {
  Image& ground = theme::CreatePanel(parent, size, GroundOf(false));
  ground.GetObject().name = std::move(name);
  ground.touchMargin = 10;
  theme::CreateText(ground, "", theme::Strong(theme::Ink, 36)).GetRect().Fill(12, 0, 12, 0);
  return ground.GetObject().Add<HoldButton>();
}

void HoldButton::Hold(bool isHeld) {
  // The ground changes first, so handlers of Held already find the new look.
  GetObject().Get<Image>()->surface = GroundOf(isHeld);
  Held(isHeld);
}

}  // namespace ui
