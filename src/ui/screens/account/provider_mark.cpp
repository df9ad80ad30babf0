/*
 * Draws a provider's logo from a panel with an icon or a letter on it, with all proportions
 * derived from the requested size.
 */
#include "ui/screens/account/provider_mark.h"

namespace ui {

using enum metagame::MetagameSyncProviderType;

Image& CreateProviderMark(theme::Parent parent, metagame::MetagameSyncProviderType type, float size) {
  const bool isFacebook = type == MetagameSyncProviderFacebook;
  // Half the size as the radius makes Facebook's mark a circle: 42 for a size of 84. The others
  // get a rounded square with a radius of about 23.5.
  Image& mark = theme::CreatePanel(parent, {size, size},
                                   isFacebook ? Surface(theme::Tone::Blue.Fill(), size / 2).Border(size / 11)
                                              : Surface(Fill(core::Color::White), size * 0.28f));
  mark.GetRect().SetHints({.least = {size, size}, .preferred = {size, size}});
  // Lets touches reach the button on which the mark lies.
  mark.takesTouches = false;
  if (type == MetagameSyncProviderGooglePlay)
    theme::CreateIcon(mark, "play", size * 0.72f).color = theme::Tone::Green.dark;
  else
    theme::CreateText(mark, isFacebook ? "f" : "G",
                      theme::Strong(isFacebook ? core::Color::White : theme::Tone::Blue.dark, size * 0.77f));
  return mark;
}

}  // namespace ui
