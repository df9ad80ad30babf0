#pragma once

#include "engine/core/enumeration.h"
#include "engine/render/solids.h"

namespace assets {

ENUM(HairStyle, uint8_t, Tail, Quiff, Curls)

// What tells one character from another: paints by their names and a haircut.
struct Look {
  std::string Skin = "skin1", Hair = "brown", Shirt = "coral", Stripe = "white", Shorts = "navy",
              Sock = "white", Shoe = "coral", Sole = "white", Band = "white", Wrist = "white", Frame = "gold",
              Grip = "grip";
  std::string Trail = "white", Splash, StringSound = "Common";  // how the strings look and sound in a stroke
  HairStyle Style = HairStyle::Tail;
  bool LeftHanded = false;

  // From content/characters/looks.json. Throws when there is none of that name.
  static const Look& Named(std::string_view name);
  static std::vector<std::string> Names();
  void Wear(std::string_view itemId);  // shoes, a racket and so on; some look like the character's own
  // The name of the look of a character that players own. Empty for an unknown one.
  static std::string NameOfCharacter(std::string_view itemId);
};

// The paints that everything in the game is made of. Throws when there is none of that name.
const render::Paint& PaintNamed(std::string_view name);

}  // namespace assets
