/*
 * Paints faces, a thumb, a stripe and the tips of speech bubbles. The faces start with PaintFace,
 * which covers the whole head, and lay eyes, mouth and extras over it, so the order of calls
 * decides what stays visible. PaintEyes and PaintOpenMouth serve the faces whose features fit
 * them; other features are written out as paths in the same coordinates.
 */
#include "ui/art/icon.h"

// Emojis that players send each other during a match and in their clubs.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

constexpr Color Ink = Rgb(0x5A2A00), Tears = Rgb(0x4CC2FF), Tongue = Rgb(0xFF6B7A);

// The dark disc of radius 48 shows as a rim 5 wide around the coloured one of 43. The gradient's
// centre lies 21.6 from the middle, so its radius of 66 just reaches past the farthest point of
// the face, at 64.6.
void PaintFace(Drawing& d,
               const Fill& fill = {{0, Rgb(0xFFF7A8)}, {0.55f, Rgb(0xFFD02E)}, {1, Rgb(0xF29A00)}}) {
  d.Paint(Path().Circle({0, 0}, 48), Ink);
  d.PaintRadial(Path().Circle({0, 0}, 43), {-12, -18}, 66, fill);
}

// The highlight scales with the eye and sits at the upper left in both, as if lit from one place.
void PaintEyes(Drawing& d, float y = -8, float size = 6.5f) {
  for (const float x : {-16.f, 16.f}) {
    d.Paint(Path().Ellipse({x, y}, {size, size * 1.35f}), Ink);
    d.Paint(Path().Circle({x - size * 0.25f, y - size * 0.5f}, size * 0.34f), Color::White);
  }
}

// The outline comes last to cover the edge of the fill. The tongue has a fixed place, from y 21 to
// 33, so a mouth passed in has to enclose that area.
void PaintOpenMouth(Drawing& d, const Path& mouth) {
  d.Paint(mouth, Rgb(0x6A1408));
  d.Paint(Path().Ellipse({0, 27}, {11, 6}), Tongue);
  d.Line(mouth, 5, Ink);
}

constexpr Icon kEmojiIcons[] = {
    {"emoji_smile",
     [](Drawing& d) {
       PaintFace(d);
       PaintEyes(d);
       d.Line("M-22 13Q0 34 22 13", 6, Ink);
     }},
    {"emoji_laugh",
     [](Drawing& d) {
       PaintFace(d);
       d.Line("M-26 -6L-14 -13L-8 -5M26 -6L14 -13L8 -5", 6, Ink);
       PaintOpenMouth(d, "M-26 6H26Q22 35 0 35Q-22 35 -26 6Z");
       d.Paint("M-22 9H22V14H-22Z", Color::White);
     }},
    {"emoji_cool",
     [](Drawing& d) {
       PaintFace(d);
       d.Paint("M-42 -18H42L38 -8Q34 8 20 8Q6 8 3 -6H-3Q-6 8 -20 8Q-34 8 -38 -8Z", Rgb(0x0B1F4B));
       d.Line("M-30 -10L-22 -2M12 -10L20 -2", 4, Rgb(0x7FB8FF));
       d.Line("M-14 23Q6 31 22 17", 6, Ink);
     }},
    {"emoji_wow",
     [](Drawing& d) {
       PaintFace(d);
       PaintEyes(d, -9, 8);
       d.Line("M-25 -27Q-17 -33 -9 -28M25 -27Q17 -33 9 -28", 5, Ink);
       // PaintOpenMouth doesn't suit this mouth, which is 20 wide while the tongue is 22.
       d.PaintAndLine(Path().Ellipse({0, 22}, {10, 13}), Rgb(0x6A1408), 4, Ink);
     }},
    {"emoji_sweat",
     [](Drawing& d) {
       PaintFace(d);
       PaintEyes(d);
       d.Line("M-20 20L-10 14L0 20L10 14L20 20", 6, Ink);
       d.PaintAndLine("M34 -38Q46 -20 34 -16Q22 -20 34 -38Z", Tears, 4, Rgb(0x0B4FA8));
     }},
    {"emoji_cry",
     [](Drawing& d) {
       PaintFace(d);
       d.Line("M-27 -9Q-18 -2 -9 -9M27 -9Q18 -2 9 -9", 6, Ink);
       d.Paint("M-24 -2H-13V34Q-18 42 -24 36ZM24 -2H13V34Q18 42 24 36Z", Tears);
       d.PaintAndLine("M-10 27Q0 9 10 27Z", Rgb(0x6A1408), 5, Ink);
     }},
    {"emoji_angry",
     [](Drawing& d) {
       PaintFace(d, {{0, Rgb(0xFFC07A)}, {0.55f, Rgb(0xFF6A3C)}, {1, Rgb(0xC4261E)}});
       // Lowered by 5 from the usual height, the eyes reach up to y -11.8 and stay clear of the
       // brows; at -8 they would run into them.
       PaintEyes(d, -3);
       d.Line("M-30 -22L-8 -13M30 -22L8 -13", 7, Ink);
       d.Line("M-18 25Q0 10 18 25", 6, Ink);
     }},
    {"emoji_love",
     [](Drawing& d) {
       PaintFace(d);
       for (const float x : {-18.f, 18.f}) {
         d.Push({x, -10}, 0.42f);
         d.PaintAndLine("M0 32C-56 -4 -32 -36 -12 -32Q-3 -30 0 -21Q3 -30 12 -32C32 -36 56 -4 0 32Z",
                        Rgb(0xFF3C5A), 6, Rgb(0x8E1424));
         d.Pop();
       }
       PaintOpenMouth(d, "M-20 12H20Q17 34 0 34Q-17 34 -20 12Z");
     }},

    {"emoji_wink",
     [](Drawing& d) {
       PaintFace(d);
       d.Paint(Path().Ellipse({-16, -8}, {6.5f, 8.8f}), Ink)
           .Line("M8 -6Q17 -15 26 -6M-18 14Q4 33 23 9", 6, Ink);
     }},
    {"emoji_thumbs_up",
     [](Drawing& d) {
       d.PaintAndLine(
           "M-16 -2L4 -40Q20 -40 15 -18L12 -8H34Q42 -6 38 4Q40 12 34 16Q34 24 28 27Q26 35 16 35H-16Z",
           {Rgb(0xFFF08A), Rgb(0xFFB81E)}, 5, Rgb(0xA85A00));
       d.PaintAndLine(Path().Box({-40, -6, 24, 46}, 6), Tone::Blue.Fill(), 5, Tone::Blue.line);
     }},

    // A stripe over icons of things that are switched off.
    {"blocked",
     [](Drawing& d) { d.Line("M-32 32L32 -32", 17, Color::White).Line("M-32 32L32 -32", 9, Rgb(0xD9303E)); }},
    // Points down. The bubble's edge runs through the middle of this picture.
    {"bubble_tip",
     [](Drawing& d) {
       // The shade starts at the bubble's edge, while the white part starts 10 above it and hides
       // that edge.
       d.Paint("M-31 0H31L5 43Q0 49 -5 43Z", theme::Shade);
       d.Paint("M-25 -10H25V-2L4 35Q0 39 -4 35L-25 -2Z", Color::White);
     }},
    // Points to a mouth at the lower right. The upper end covers the bubble's edge.
    {"bubble_tail",
     [](Drawing& d) {
       d.Paint("M-84 -24H2L86 33Q88 40 80 38Z", theme::Shade);
       d.Paint("M-76 -36H-6V-26L66 26L-76 -26Z", Color::White);
     },
     {180, 80}},
    // The tail at the lower left corner of a chat message.
    {"chat_tail", [](Drawing& d) { d.Paint("M2 -17Q-32 9 -42 17Q10 17 42 1Z", Color::White); }, {84, 34}},
};

}  // namespace

const std::span<const Icon> EmojiIcons = kEmojiIcons;

}  // namespace ui::art
