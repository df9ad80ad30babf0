#include "ui/kit/form_validation.h"

#include <unicode/uchar.h>

#include "engine/core/scene_object.h"
#include "engine/core/utf8.h"
#include "engine/ui/text.h"

namespace ui {

InputField& InputFieldValidator::Target() const { return *GetObject().Get<InputField>(); }

void InputFieldValidator::Awake() {
  Target().Changed.Add<&InputFieldValidator::OnChanged>(this);
  Target().Ended.Add<&InputFieldValidator::OnEnded>(this);
  Indicate(false);
}

void InputFieldValidator::OnEnable() {
  if (Target().Value().empty()) RestoreFirstEditAndClear();
}

void InputFieldValidator::OnCloned(const core::Copies& copies) {
  for (auto& indicator : ErrorIndicators) copies.Follow(indicator);
}

void InputFieldValidator::OnChanged(const std::string&) {
  if (Revalidation == RevalidationMode::ClearOnEdit)
    Indicate(false);
  else if (!_firstEdit)
    Indicate(!IsValid());
}

bool InputFieldValidator::CheckValidAndUpdateIndicators() {
  _firstEdit = false;
  const bool isValid = IsValid();
  Indicate(!isValid);
  return isValid;
}

void InputFieldValidator::RestoreFirstEditAndClear() {
  _firstEdit = true;
  Indicate(false);
}

void InputFieldValidator::Indicate(bool isWrong) {
  for (const auto& indicator : ErrorIndicators)
    if (indicator) indicator->SetActive(isWrong);
  Text* text = Target().text.Get();
  if (!text || isWrong == _defaultColor.has_value()) return;
  if (isWrong) _defaultColor = text->color;
  text->color = isWrong ? ErrorColor : *std::exchange(_defaultColor, std::nullopt);
}

bool InputFieldMinLengthValidator::IsValid() const {
  const std::string& value = Target().Value();
  if (core::utf8::Utf16Length(value) < MinLength) return false;
  return AllowEmptySpaces || value.empty() ||
         !std::ranges::all_of(core::utf8::Characters(value),
                              [](char32_t c) { return u_isUWhiteSpace(UChar32(c)); });
}

bool FormValidator::IsValid() const {
  return std::ranges::all_of(Validators, [](const auto& validator) { return validator->IsValid(); });
}

bool FormValidator::CheckValidAndUpdateIndicators() const {
  bool isValid = true;
  for (const auto& validator : Validators) isValid &= validator->CheckValidAndUpdateIndicators();
  return isValid;
}

bool IsLetterOrNumber(char32_t character) {
  return (U_GET_GC_MASK(UChar32(character)) & (U_GC_L_MASK | U_GC_N_MASK)) != 0;
}

}  // namespace ui
