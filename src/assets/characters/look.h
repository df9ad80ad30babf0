#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/render/solids.h"

namespace assets {

ENUM(HairStyle, uint8_t, Tail, Quiff, Curls, Short, Bun, Bob, Afro)
ENUM(FaceDetail, uint8_t, Beard, Stubble, Goatee, Moustache, Glasses, Freckles, Earrings, Lashes, Frown)
ENUM(ShoeShape, uint8_t, Low, High)
ENUM(WristbandShape, uint8_t, Short, Long)
ENUM(FrameShape, uint8_t, Oval, Drop)
ENUM(GripShape, uint8_t, Smooth, Wrapped)
ENUM(Prop, uint8_t, None, Ball, Bottle, Towel, Cup)
ENUM(MenuStance, uint8_t, HandOnHip, FistUp, RacketOnShoulder, RacketInHands, LeansOver, LooksUp)

// Some of a look, as it stands in a bundle: {"Shirt": "#FF9A3C", "Band": "pink"}. It has been checked.
struct LookPart {
  json::Value Fields = json::Object();
};

// What tells one character from another: paints by their names, a haircut, and what it wears and holds.
struct Look {
  std::string Skin = "skin1", Hair = "brown", Eyes = "hazel", Shirt = "coral", Stripe = "white",
              Shorts = "navy", Sock = "white", Shoe = "coral", Sole = "white", Band = "white",
              Wrist = "white", Frame = "gold", Grip = "grip", Strings = "white";
  std::string Armband;  // on the playing arm; empty: none
  HairStyle Style = HairStyle::Tail;
  std::vector<FaceDetail> Face;  // what tells it from others with the same skin and hair
  ShoeShape Shoes = ShoeShape::Low;
  WristbandShape Wristbands = WristbandShape::Short;
  FrameShape Racket = FrameShape::Oval;
  GripShape Wrap = GripShape::Smooth;
  bool FrameShimmers = false;                                   // like gold, as it moves
  std::string Trail = "white", Splash, StringSound = "Common";  // how the strings look and sound in a stroke
  std::string StringGhost, MoveGhost = "pink";  // after-images of runs and signature moves; empty: none
  bool LeftHanded = false;
  bool IsLegendary = false;         // shown in a golden light
  bool LockCustomizations = false;  // keeps its own shoes and bands, whatever is equipped

  // In menus alone.
  MenuStance Stance = MenuStance::HandOnHip;
  Prop LeftHandProp = Prop::None, RightHandProp = Prop::None;  // a left-handed character's are swapped
  bool PropOnHips = false;                                     // there, not with the racket
  bool DisableHairPhysicsInMenu = false;
  float UIHeightAdjust = 0;  // metres by which its pictures lift it

  bool Has(FaceDetail detail) const { return std::ranges::find(Face, detail) != Face.end(); }
  Look OnPoster() const;  // livelier than at home, and never the same
  // One leans over an edge and frowns at the other, who looks up to him. Both have their hands free.
  Look AsGiant() const;
  Look BelowGiant() const;

  // From content/characters/looks.json. Throws when there is none of that name.
  static const Look& Named(std::string_view name);
  static const Look* Find(std::string_view name);  // or null
  static std::vector<std::string> Names();
  void Wear(std::string_view itemId);  // shoes, a racket and so on; some look like the character's own
  void Wear(const LookPart& part);
  // The name of the look of a character that players own. Empty for an unknown one.
  static std::string NameOfCharacter(std::string_view itemId);
};

// The paints that everything in the game is made of, or one of any colour: "#FF9A3C". Throws when there is none
// of that name.
render::Paint PaintNamed(std::string_view name);

}  // namespace assets
