#pragma once

#include "match/model/signature_move_type.h"
#include "ui/cards/item_attribute_data.h"

namespace metagame {
struct SignatureMovePhysics;
}

namespace ui {

// An attribute that a signature move raises or requires, and its value at one of the move's levels.
struct SignatureMoveAttributeData {
  AttributeIdentifier Identifier;
  float Value = 0;
  float MaxStack = 0, MaxPointsDifference = 0;  // the larger one is the number of steps up to Value

  std::string ValueText() const;
  LocalizedString TableLabel() const;  // "FOREHAND", and "Power" below it
};
using SignatureMoveAttributes = std::vector<SignatureMoveAttributeData>;

// Returns the attributes, the smallest value first.
SignatureMoveAttributes ParseAttributeData(const metagame::SignatureMovePhysics& physics,
                                           match::SignatureMoveType moveType);

// True for attributes that screens show with an icon: what the move raises. The others say how it begins and
// ends.
bool HasIcon(const SignatureMoveAttributeData& attribute);

// Rounds to whole per cent, halves to the even number.
int32_t Percent(float share);

}  // namespace ui
