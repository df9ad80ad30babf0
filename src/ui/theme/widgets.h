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

// The usual widgets, one call each. They appear in the middle of their parent, in their usual size, until
// they are moved. Unusual widgets are put together from surfaces and letterings.
//
//   Button& play = theme::CreateButton(*this, "PLAY", ButtonStyle::Green);
//   theme::Place(play, {0, -300}, {600, 176});
namespace ui::theme {

// Anything with a rectangle can be a parent.
struct Parent {
  Parent(const core::Behaviour& behaviour) : transform(behaviour.GetTransform()) {}
  Parent(core::Transform& transform) : transform(transform) {}
  core::Transform& transform;
};

RectTransform& RectOf(const core::Behaviour& widget);
// Creates a room that fills its parent, but is never wider than a tablet: in wide windows it stands in the
// middle, so that rows don't stretch from edge to edge.
RectTransform& CreatePageRoom(Parent parent);
// How far a strip must reach out of a page's room on both sides, to end beyond the edges of any window.
constexpr float BeyondWindow = 3000;
// Puts a widget's centre at `at`, relative to an anchor of its parent: {0, 1} is the upper left corner.
template <class T>
T& Pin(T& widget, core::Vector2 anchor, core::Vector2 at, core::Vector2 size) {
  RectTransform& rect = RectOf(widget);
  rect.SetAnchors(anchor, anchor);
  rect.SetSize(size);
  rect.SetOffset(at);
  return widget;
}
// Puts a widget's centre at `at`, relative to its parent's centre.
template <class T>
T& Place(T& widget, core::Vector2 at, core::Vector2 size) {
  return Pin(widget, {0.5f, 0.5f}, at, size);
}

Image& CreatePanel(Parent parent, core::Vector2 size, const Surface& surface = Panel);
Image& CreateIcon(Parent parent, std::string_view sprite, float size = 64);  // keeps its proportions
// Creates the inside of a framed picture. Whatever is put on it is cut off at the frame.
Image& CreateStage(Parent parent, core::Vector2 size, const Surface& frame);
// Creates a text that fills its parent.
Text& CreateText(Parent parent, std::string_view text, const Lettering& lettering = Plain());
inline Text& CreateTitle(Parent parent, std::string_view text, float size = 84) {
  return CreateText(parent, text, Title(size).Capitals());
}

// Returns the text on a button, a label, a tab or another of these widgets.
Text& CaptionOf(const core::Behaviour& widget);
// Returns the icon of a button, a label or anything else with a CreateIcon directly on it.
Image& IconOf(const core::Behaviour& widget);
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
// A square button: back, close, help.
template <class T = Button>
T& CreateIconButton(Parent parent, std::string_view icon, const ButtonStyle& style = ButtonStyle::Blue) {
  return detail::CreateIconButtonBody(parent, icon, style).GetObject().template Add<T>();
}

// Creates a close button on a popup's upper right corner.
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
void DressPill(Image& pill, const Tone& tone);  // also keeps its text legible
// Returns the colour for a small text or icon without an outline that lies on `ground`, whose colours may be
// any: ink where they are bright, white elsewhere.
core::Color ReadableOn(const Image& ground, const core::Behaviour& widget);
// A group's heading: its name on a coloured plate, and a dark strip behind it with room for more.
Image& CreateHeading(Parent parent, std::string_view text, const Tone& tone = Tone::Blue);

Bar& CreateProgressBar(Parent parent, const Tone& tone = Tone::Blue);  // green when full
Toggle& CreateTab(Parent parent, std::string_view text);
Toggle& CreateSwitch(Parent parent, const Surface& on = SwitchOn);
Slider& CreateSlider(Parent parent);
InputField& CreateInputField(Parent parent, std::string_view placeholder);

// A player's picture in its frame: "portrait_Maya".
Image& CreatePortrait(Parent parent, std::string_view sprite, float size = 132,
                      const Tone& tone = Tone::Common);
// An attribute of a character or a card: a disc with its initial, a name, a value and a bar.
struct StatLine {
  RectTransform& rect;
  Text &name, &value;
  Bar& bar;
};
StatLine CreateStat(Parent parent, std::string_view name, const Tone& tone,
                    core::Color ink = core::Color::White);

// A screen's background with slanting stripes: blue, or another surface.
Image& CreateBackground(Parent parent, const Surface& surface = Screen);

struct PopupFrame {
  Image& panel;
  Text& title;
};
PopupFrame CreatePopup(Parent parent, std::string_view title, float height);

// A column that fills its parent. It stretches and stacks whatever is put into `content`, which scrolls once
// it outgrows `view`.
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

// A card for something on sale. CreatePriceButton puts a price button across its foot.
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
