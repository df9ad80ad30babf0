#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"

// What players are asked when they write to the support team: content/support_forms.json. Ids are those of
// the support account, labels and messages are keys of the game's texts. `hidden` forms aren't offered.
namespace support {

ENUM(FieldType, int32_t, Text, Multiline, Numeric, Decimal, Checkbox, Dropdown)

struct SupportField {
  int64_t Id = 0;
  FieldType Type = FieldType::Text;
  std::string Label, Description;  // an empty description: none
  bool Required = false;
  core::OrderedMap<std::string, std::string> Options;  // a dropdown's labels, by the value that is sent

  std::optional<std::string> DefaultValue() const;  // none for dropdowns, which begin without a choice
};

// A category of questions, with the fields that it asks for.
struct SupportForm {
  int64_t Id = -1;
  std::string Label, Message, Url;  // Message is shown once the form is chosen; Url leads to more
  std::vector<SupportField> Fields;
};

// The first form stands for no choice and can't be sent.
std::vector<SupportForm> LoadSupportForms();

}  // namespace support
