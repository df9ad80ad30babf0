#pragma once

#include "ui/screens/rewards/bags/sewing.h"

// What bags are decorated with, and what they carry.
namespace ui::bags {

inline constexpr render::Paint White = Dye(0xFFFFFF, 0xB9C9EA, 0x3C5288),
                               Gilt = Dye(0xFFF3B0, 0xF0A800, 0x7A4300),
                               Steel = Dye(0xF4F8FF, 0x9FB1D4, 0x3C4E78),
                               Leather = Dye(0xA8632F, 0x6B3515, 0x3A1A08),
                               Navy = Dye(0x2C55AE, 0x14306F, 0x081A45),
                               Grip = Dye(0x3D4C74, 0x1E2A49, 0x0B1228),
                               Felt = Dye(0xE6FB4E, 0xA6CC16, 0x5B7A00),
                               Ruby = Dye(0xFF6F86, 0xC4163C, 0x5A0618),
                               Diamond = Dye(0xE9FEFF, 0x5FD3F5, 0x0F5E94),
                               Emerald = Dye(0x8CFF9A, 0x17A84A, 0x0A5A26);

void Buckle(render::Solids& solids, const Face& face, const Patch& patch, const render::Paint& paint,
            float proud);
void Star(render::Solids& solids, const Face& face, core::Vector2 at, float radius, float thick,
          const render::Paint& paint);
void Gem(render::Solids& solids, const Face& face, float radius, float thick, const render::Paint& paint,
         int sides = 6);
void Crown(render::Solids& solids, const Face& face, core::Vector2 size, const render::Paint& jewel);
// Spreads from the face's origin to one side, -1 or 1.
void Wing(render::Solids& solids, const Face& face, float side, float size, const render::Paint& paint);

void Ball(render::Solids& solids, core::Vector3 center, float radius, core::Vector3 seam);
// Two balls in a pocket.
void BallPocket(render::Solids& solids, const Face& face, const render::Paint& pocket,
                const render::Paint& rim);
// A racket that is mostly inside the bag: only its handle shows.
void Racket(render::Solids& solids, core::Vector3 from, core::Vector3 to, float radius,
            const render::Paint& grip, const render::Paint& cap);
// The loop that holds a racket at the bag's side.
void Loop(render::Solids& solids, const Face& face, float height, float reach, const render::Paint& paint);

}  // namespace ui::bags
