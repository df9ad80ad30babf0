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

// A part of a look, as stored in a bundle: {"Shirt": "#FF9A3C", "Band": "pink"}. Its fields have been
// checked.
struct LookPart {
  json::Value Fields = json::Object();
};

// A character's look: the names of paints, a haircut, clothes and equipment.
struct Look {
  std::string Skin = "skin1", Hair = "brown", Eyes = "hazel", Shirt = "coral", Stripe = "white",
              Shorts = "navy", Sock = "white", Shoe = "coral", Sole = "white", Band = "white",
              Wrist = "white", Frame = "gold", Grip = "grip", Strings = "white";
  std::string Armband;  // on the playing arm; empty: none
  HairStyle Style = HairStyle::Tail;
  std::vector<FaceDetail> Face;  // distinguish characters with the same skin and hair
  ShoeShape Shoes = ShoeShape::Low;
  WristbandShape Wristbands = WristbandShape::Short;
  FrameShape Racket = FrameShape::Oval;
  GripShape Wrap = GripShape::Smooth;
  bool FrameShimmers = false;                                   // like gold, as it moves
  std::string Trail = "white", Splash, StringSound = "Common";  // how the strings look and sound in a stroke
  std::string StringGhost, MoveGhost = "pink";  // after-images of runs and signature moves; empty: none
  bool LeftHanded = false;
  bool LockCustomizations = false;  // keeps its own shoes and bands, whatever is equipped

  // Only used in menus.
  MenuStance Stance = MenuStance::HandOnHip;
  Prop LeftHandProp = Prop::None, RightHandProp = Prop::None;  // a left-handed character's are swapped
  bool PropOnHips = false;  // RightHandProp is there, not in the racket hand
  bool DisableHairPhysicsInMenu = false;
  float UIHeightAdjust = 0;  // metres by which pictures raise the character

  bool Has(FaceDetail detail) const { return std::ranges::find(Face, detail) != Face.end(); }
  Look OnPoster() const;  // the same look in another, livelier stance
  // The giant leans over an edge and frowns at the other character, who looks up. Neither holds a prop.
  Look AsGiant() const;
  Look FacingGiant() const;

  // Returns a look from content/characters/looks.json. Throws if there is none of that name.
  static const Look& Named(std::string_view name);
  static const Look* Find(std::string_view name);  // null if there is none
  static std::vector<std::string> Names();
  void Wear(std::string_view itemId);  // shoes, a racket and so on; some don't change the look
  void Wear(const LookPart& part);
  // Returns the name of a character's look by the character's item id, or an empty text if that is unknown.
  static std::string NameOfCharacter(std::string_view itemId);
};

// Returns one of the paints of which everything in the game is made, or a paint of any colour: "#FF9A3C".
// Throws if there is none of that name.
render::Paint PaintNamed(std::string_view name);

}  // namespace assets
