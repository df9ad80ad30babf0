#pragma once

#include "ui/screens/signaturemoves/move_attributes.h"
#include "ui/theme/widgets.h"

namespace ui {

// The effect of a move's attribute as text: one line for each step by which the move grows stronger.
struct SignatureMoveTable {
  struct Line {
    std::optional<LocalizedString> Left;  // which step; none: there is only one
    LocalizedString Right;
  };
  Line Heading;
  std::vector<Line> Lines;
};
// `isPercentageBased`: the move grows without steps, so the table only shows its full strength.
SignatureMoveTable BuildTable(const SignatureMoveAttributeData& attribute, bool isPercentageBased);

// A page has room for one table of any length, or for two single lines.
std::vector<std::vector<SignatureMoveTable>> DivideIntoPages(std::vector<SignatureMoveTable> tables);

// Creates the table, styled for light panels.
Image& CreateMoveTable(theme::Parent parent, const SignatureMoveTable& table);

}  // namespace ui
