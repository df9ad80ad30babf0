#pragma once

#include "engine/ui/bar.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "ui/theme/lettering.h"
#include "ui/theme/surfaces.h"

namespace ui {
class ScrollView;
}

// The usual widgets, one call each. They stand in the middle of their parent, in their usual size, until
// somebody moves them; those that differ are put together from surfaces and letterings.
//
//   Button& play = theme::CreateButton(*this, "PLAY", ButtonStyle::Green);
//   theme::Place(play, {0, -300}, {600, 176});
namespace ui::theme {

// Whatever has a rectangle.
struct Parent {
  Parent(const core::Behaviour& behaviour) : transform(behaviour.GetTransform()) {}
  Parent(core::Transform& transform) : transform(transform) {}
  core::Transform& transform;
};

RectTransform& RectOf(const core::Behaviour& widget);
// With its middle at a place of its parent's, seen from the parent's anchor: {0, 1} is the upper left corner.
template <class T>
T& Pin(T& widget, core::Vector2 anchor, core::Vector2 at, core::Vector2 size) {
  RectTransform& rect = RectOf(widget);
  rect.SetAnchors(anchor, anchor);
  rect.SetSize(size);
  rect.SetOffset(at);
  return widget;
}
// The same, seen from the parent's middle.
template <class T>
T& Place(T& widget, core::Vector2 at, core::Vector2 size) {
  return Pin(widget, {0.5f, 0.5f}, at, size);
}

Image& CreatePanel(Parent parent, core::Vector2 size, const Surface& surface = Panel);
Image& CreateIcon(Parent parent, std::string_view sprite, float size = 64);  // keeps its proportions
// The inside of a framed picture, which ends with the frame whatever stands on it.
Image& CreateStage(Parent parent, core::Vector2 size, const Surface& frame);
// All over its parent.
Text& CreateText(Parent parent, std::string_view text, const Lettering& lettering = Plain());
inline Text& CreateTitle(Parent parent, std::string_view text, float size = 84) {
  return CreateText(parent, text, Title(size).Capitals());
}

// The words on a button, a label, a tab or another of these widgets.
Text& CaptionOf(const core::Behaviour& widget);
// Makes any button look like one of that style.
void Dress(Button& button, const ButtonStyle& style);

namespace detail {
RectTransform& CreateButtonBody(Parent parent, std::string_view text, const ButtonStyle& style);
RectTransform& CreateIconButtonBody(Parent parent, std::string_view icon, const ButtonStyle& style);
RectTransform& CreateCloseBody(Parent parent);
RectTransform& CreateWalletBody(Parent parent, std::string_view icon, std::string_view amount);
RectTransform& CreatePriceBody(Parent goods, std::string_view price, const ButtonStyle& style);
}  // namespace detail

template <class T = Button>
T& CreateButton(Parent parent, std::string_view text, const ButtonStyle& style = ButtonStyle::Blue) {
  return detail::CreateButtonBody(parent, text, style).GetObject().template Add<T>();
}
// Square: back, close, help.
template <class T = Button>
T& CreateIconButton(Parent parent, std::string_view icon, const ButtonStyle& style = ButtonStyle::Blue) {
  return detail::CreateIconButtonBody(parent, icon, style).GetObject().template Add<T>();
}

// On the upper right corner of a popup.
template <class T = Button>
T& CreateCloseButton(Parent parent) {
  return detail::CreateCloseBody(parent).GetObject().template Add<T>();
}
// A pill with what the player owns; a touch on it leads to more.
template <class T = Button>
T& CreateWallet(Parent parent, std::string_view icon, std::string_view amount) {
  return detail::CreateWalletBody(parent, icon, amount).GetObject().template Add<T>();
}

// An icon and what it counts, side by side: coins, trophies, time. On a dark chip, or on nothing.
Image& CreateLabel(Parent parent, std::string_view icon, std::string_view text,
                   const Surface& surface = Chip);
Image& CreateBadge(Parent parent, std::string_view text);  // red, over its parent's upper right corner
Image& CreatePill(Parent parent, std::string_view text, const Tone& tone = Tone::Gold);
void DressPill(Image& pill, const Tone& tone);  // with words that can be read on it
// The heading of a group: its name on colour, and room on the dark strip behind it.
Image& CreateHeading(Parent parent, std::string_view text, const Tone& tone = Tone::Blue);

Bar& CreateProgressBar(Parent parent, const Tone& tone = Tone::Blue);  // green when full
Toggle& CreateTab(Parent parent, std::string_view text);
Toggle& CreateSwitch(Parent parent);
Slider& CreateSlider(Parent parent);
InputField& CreateInputField(Parent parent, std::string_view placeholder);

// A player's picture in its frame: "portrait_Maya".
Image& CreatePortrait(Parent parent, std::string_view sprite, float size = 132,
                      const Tone& tone = Tone::Common);
// What a character or a card is good at: a disc with its initial, a name, a value and a bar.
struct StatLine {
  RectTransform& rect;
  Text &name, &value;
  Bar& bar;
};
StatLine CreateStat(Parent parent, std::string_view name, const Tone& tone,
                    core::Color ink = core::Color::White);

// The screen's blue ground with its slanting stripes, or one in another tone.
Image& CreateBackground(Parent parent, const Surface& surface = Screen);

struct PopupFrame {
  Image& panel;
  Text& title;
};
PopupFrame CreatePopup(Parent parent, std::string_view title, float height);

// Stretches and stacks what is put into its content, and scrolls once that outgrows the view. Both fill
// their parent.
struct ScrollColumn {
  ScrollView& view;
  RectTransform& content;
};
ScrollColumn CreateScrollColumn(Parent parent);

struct CardFrame {
  Image &frame, &picture;
  Text &name, &level, &copies;
  Bar& progress;
};
CardFrame CreateCard(Parent parent, std::string_view sprite, std::string_view name, const Tone& rarity);

// For sale, with a price button across its foot.
struct GoodsFrame {
  Image &frame, &picture, &strip;
  Text& name;
};
GoodsFrame CreateGoods(Parent parent, std::string_view sprite, std::string_view name, const Tone& rarity);
// Blue for gems and coins, orange for money, violet for tokens, green for what is free.
template <class T = Button>
T& CreatePriceButton(Parent goods, std::string_view price, const ButtonStyle& style) {
  return detail::CreatePriceBody(goods, price, style).GetObject().template Add<T>();
}

}  // namespace ui::theme
