/*
 * Paints country flags on a silver shield. Each table entry is an instance of OnShield, which
 * paints the shield, then the flag and at last a frame over the flag's edge. The flags are built
 * from Stripes, which fills the rectangle kFlag, and from shapes laid over it. Those shapes use
 * either kFlag and kMiddle or plain numbers that fit them, so moving the flag means changing both.
 */
#include "ui/art/icon.h"

// Club badges with a country's flag, such as "flag_br".

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

// Spans x -29 to 29 and y -27 to 13, so its middle is (0, -7), which kMiddle has to match.
constexpr core::Rect kFlag{-29, -27, 58, 40};
constexpr core::Vector2 kMiddle{0, -7};
constexpr Color kRed = Rgb(0xD5202E), kBlue = Rgb(0x1B4FA8), kGreen = Rgb(0x12904A), kYellow = Rgb(0xFFD12E),
                kBlack = Rgb(0x1C1F2B);

// Stripes are listed from the top or from the left. `share` is relative to the flag's other stripes.
struct Stripe {
  Color color;
  float share = 1;
};
// Adds up the shares first, then gives each stripe its part of the flag. Shares of 1, 2 and 1 make
// 4, so in a flag 40 high the stripes are 10, 20 and 10 high and start at y -27, -17 and 3. The
// shares of a list must not add up to zero; an empty list paints nothing.
void Stripes(Drawing& d, std::initializer_list<Stripe> stripes, bool areUpright) {
  float all = 0, at = 0;
  for (const Stripe& stripe : stripes) all += stripe.share;
  for (const Stripe& stripe : stripes) {
    const float from = at / all, part = stripe.share / all;
    at += stripe.share;
    d.Paint(Path().Box(
                areUpright
                    ? core::Rect{kFlag.x + from * kFlag.width, kFlag.y, part * kFlag.width, kFlag.height}
                    : core::Rect{kFlag.x, kFlag.y + from * kFlag.height, kFlag.width, part * kFlag.height}),
            stripe.color);
  }
}
void HorizontalStripes(Drawing& d, std::initializer_list<Stripe> stripes) { Stripes(d, stripes, false); }
void Upright(Drawing& d, std::initializer_list<Stripe> stripes) { Stripes(d, stripes, true); }

void PaintUnitedStates(Drawing& d) {
  const Stripe red{kRed}, white{Color::White};
  HorizontalStripes(d, {red, white, red, white, red, white, red});
  d.Paint(Path().Box({kFlag.x, kFlag.y, 27, 23}), kBlue);
  for (int i = 0; i < 6; ++i)
    d.Paint(
        Path().Star({kFlag.x + 5.5f + float(i % 3) * 8, kFlag.y + 6.5f + float(i / 3) * 10}, 5, 3.6f, 1.6f),
        Color::White);
}

void PaintUnitedKingdom(Drawing& d) {
  // A single stripe fills the whole flag and serves as the background.
  HorizontalStripes(d, {{kBlue}});
  d.Paint("M-29 -27H-22L0 -12L22 -27H29V-22L7 -7L29 8V13H22L0 -2L-22 13H-29V8L-7 -7L-29 -22Z", Color::White);
  d.Line("M-26 -25L26 11M26 -25L-26 11", 2.6f, kRed);
  d.Paint(Path().Box({-7, -27, 14, 40}), Color::White).Paint(Path().Box({-29, -13.5f, 58, 13}), Color::White);
  d.Paint(Path().Box({-4, -27, 8, 40}), kRed).Paint(Path().Box({-29, -10.8f, 58, 7.6f}), kRed);
}

void PaintKorea(Drawing& d) {
  HorizontalStripes(d, {{Color::White}});
  // The blue disc stays visible where the red path leaves it free. The two small arcs bend in
  // opposite directions and form the wave between the colours.
  d.Paint(Path().Circle(kMiddle, 10), kBlue)
      .Paint("M-10 -7A10 10 0 0 1 10 -7A5 5 0 0 1 0 -7A5 5 0 0 0 -10 -7Z", kRed);
  d.Line(
      "M-23 -17L-17 -22M-20 -14L-14 -19M23 -17L17 -22M20 -14L14 -19M-23 3L-17 8M-20 0L-14 5M23 3L17 8M20 "
      "0L14 5",
      2.2f, kBlack);
}

// The flag's painter is a template argument because Icon holds a plain function pointer, which
// can't carry data. Each painter thus yields a function of its own.
template <void (*Paint)(Drawing&)>
void OnShield(Drawing& d) {
  PaintShieldGround(d, {Color::White, Rgb(0xDCE7FA), Tone::Silver.foot, Tone::Silver.line});
  Paint(d);
  d.Line(Path().Box(kFlag, 2), 2.5f, theme::Navy, 0.55f);
}

constexpr Icon kFlagIcons[] = {
    {"flag_us", OnShield<PaintUnitedStates>},
    {"flag_gb", OnShield<PaintUnitedKingdom>},
    {"flag_br", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kGreen}});
       d.Paint("M-24 -7L0 -23L24 -7L0 9Z", kYellow).Paint(Path().Circle(kMiddle, 8.5f), kBlue);
     }>},
    {"flag_es", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kRed}, {kYellow, 2}, {kRed}});
     }>},
    {"flag_mx", OnShield<[](Drawing& d) {
       Upright(d, {{kGreen}, {Color::White}, {kRed}});
       d.Paint(Path().Circle(kMiddle, 5), Rgb(0x9A6A2E));
     }>},
    {"flag_fr", OnShield<[](Drawing& d) {
       Upright(d, {{kBlue}, {Color::White}, {kRed}});
     }>},
    {"flag_de", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kBlack}, {kRed}, {kYellow}});
     }>},
    {"flag_it", OnShield<[](Drawing& d) {
       Upright(d, {{kGreen}, {Color::White}, {kRed}});
     }>},
    {"flag_tr", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kRed}});
       // The red disc cuts the crescent out of the white one. Shifted by 3, it reaches x 5.8, past
       // the white edge at 5, which opens the right side. This works because the background has
       // the same red.
       d.Paint(Path().Circle({-6, -7}, 11), Color::White).Paint(Path().Circle({-3, -7}, 8.8f), kRed);
       d.Paint(Path().Star({9, -7}, 5, 6, 2.6f), Color::White);
     }>},
    {"flag_jp", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{Color::White}});
       d.Paint(Path().Circle(kMiddle, 11), kRed);
     }>},
    {"flag_kr", OnShield<PaintKorea>},
    {"flag_ru", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{Color::White}, {kBlue}, {kRed}});
     }>},
    {"flag_ua", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{Rgb(0x2F7BD8)}, {kYellow}});
     }>},
    {"flag_ro", OnShield<[](Drawing& d) {
       Upright(d, {{kBlue}, {kYellow}, {kRed}});
     }>},
    {"flag_eg", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kRed}, {Color::White}, {kBlack}});
       d.Paint(Path().Circle(kMiddle, 4.5f), Rgb(0xC99A2E));
     }>},
    {"flag_gh", OnShield<[](Drawing& d) {
       HorizontalStripes(d, {{kRed}, {kYellow}, {kGreen}});
       d.Paint(Path().Star(kMiddle, 5, 7.5f, 3), kBlack);
     }>},
};

}  // namespace

const std::span<const Icon> FlagIcons = kFlagIcons;

}  // namespace ui::art
