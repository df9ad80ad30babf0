#pragma once

#include "match/model/signature_move_type.h"
#include "ui/cards/item_attribute_data.h"

namespace metagame {
struct SignatureMovePhysics;
}

namespace ui {

// What a signature move raises at one of its levels, or asks for, and by how much.
struct SignatureMoveAttributeData {
  AttributeIdentifier Identifier;
  float Value = 0;
  float MaxStack = 0, MaxPointsDifference = 0;  // the steps in which the move builds up

  std::string ValueText() const;
  LocalizedString TableLabel() const;  // "FOREHAND", and "Power" below it
};
using SignatureMoveAttributes = std::vector<SignatureMoveAttributeData>;

// The smallest value first.
SignatureMoveAttributes ParseAttributeData(const metagame::SignatureMovePhysics& physics,
                                           match::SignatureMoveType moveType);

// Those that screens show with an icon: what the move raises. The others say how it comes and goes.
bool HasIcon(const SignatureMoveAttributeData& attribute);

// Whole percents; of two that are equally near, the even one.
int32_t Percent(float share);

}  // namespace ui
