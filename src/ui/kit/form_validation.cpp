/*
 * Checks and cleans what is typed into input fields. An InputFieldValidator listens to its field's
 * Changed and Ended events, asks its subclass's IsValid, and passes the answer to Indicate, which
 * switches indicators and text colour. InputFieldDynamicTextValidator rewrites the text instead,
 * and its result comes back through the same Changed event until cleaning alters nothing.
 * FormValidator combines several validators into one answer.
 */
#include "ui/kit/form_validation.h"

#include <unicode/regex.h>
#include <unicode/uchar.h>

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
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
  // An empty field starts afresh, without errors until its next check. A field with text keeps the
  // state it had.
  if (Target().Value().empty()) RestoreFirstEditAndClear();
}

void InputFieldValidator::OnCloned(const core::Copies& copies) {
  for (auto* indicators : {&ErrorIndicators, &InvertedIndicators})
    for (auto& indicator : *indicators) copies.Follow(indicator);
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
  for (const auto& indicator : InvertedIndicators)
    if (indicator) indicator->SetActive(!isWrong);
  Text* text = Target().text.Get();
  // A stored colour means that the error colour is already showing. Returning when nothing changes
  // keeps a second error in a row from storing ErrorColor as the text's own colour.
  if (!text || isWrong == _defaultColor.has_value()) return;
  if (isWrong) _defaultColor = text->color;
  text->color = isWrong ? ErrorColor : *std::exchange(_defaultColor, std::nullopt);
}

bool InputFieldMinLengthValidator::IsValid() const {
  const std::string& value = Target().Value();
  if (core::utf8::Utf16Length(AllowEmptySpaces ? value : core::Trim(value)) < MinLength) return false;
  // Refuses text of nothing but white space even when MinLength is 0. The test for an empty value
  // is needed because all_of is true for no characters, and an empty value is valid at MinLength
  // 0.
  return AllowEmptySpaces || value.empty() ||
         !std::ranges::all_of(core::utf8::Characters(value),
                              [](char32_t c) { return u_isUWhiteSpace(UChar32(c)); });
}

void InputFieldDynamicTextValidator::OnEnable() {
  GetObject().Get<InputField>()->Changed.Add<&InputFieldDynamicTextValidator::OnChanged>(this);
}
void InputFieldDynamicTextValidator::OnDisable() {
  GetObject().Get<InputField>()->Changed.Remove<&InputFieldDynamicTextValidator::OnChanged>(this);
}

void InputFieldDynamicTextValidator::OnChanged(const std::string& value) {
  const std::string cleaned = Cleaned(value);
  // The nested call cleans once more, which matters when the pattern uncovers a space: with
  // TrimStart and OnlyLettersNumbersAndSpaces, "! a" becomes " a" and then "a". Only the innermost
  // call, where nothing changes any more, can raise EmptyAfterValidation.
  if (cleaned != value) return GetObject().Get<InputField>()->SetValue(cleaned);  // calls OnChanged again
  if (cleaned.empty()) EmptyAfterValidation();
}

std::string InputFieldDynamicTextValidator::Cleaned(std::string_view text) const {
  std::u32string characters = core::utf8::Characters(text);
  // Removes just the plain space U+0020, whereas TrimStart below takes any Unicode white space,
  // line breaks included.
  if (RemoveSpaces) std::erase(characters, U' ');
  if (TrimStart) {
    const auto isSpace = [](char32_t c) { return u_isUWhiteSpace(UChar32(c)); };
    characters.erase(characters.begin(), std::ranges::find_if_not(characters, isSpace));
  }
  if (PreventLineBreaks) std::erase_if(characters, [](char32_t c) { return c == U'\r' || c == U'\n'; });
  std::string cleaned = core::utf8::Text(characters);
  if (SanitizationReplaceRegex.empty()) return cleaned;

  UErrorCode error = U_ZERO_ERROR;
  icu::RegexMatcher matcher(icu::UnicodeString::fromUTF8(SanitizationReplaceRegex), 0, error);
  // The matcher refers to this string without copying it, so it must outlive the replacement.
  const icu::UnicodeString before = icu::UnicodeString::fromUTF8(cleaned);
  matcher.reset(before);
  const icu::UnicodeString kept = matcher.replaceAll(icu::UnicodeString(), error);
  // ICU calls do nothing once the error code reports a failure, so this one test covers both a bad
  // pattern and a failed replacement. The text then keeps the cleaning done so far.
  if (U_FAILURE(error)) {
    logging::Error("The pattern {pattern} can't clean a text: {error}",
                   {SanitizationReplaceRegex, u_errorName(error)});
    return cleaned;
  }
  // toUTF8String appends to its argument.
  cleaned.clear();
  return kept.toUTF8String(cleaned);
}

bool FormValidator::IsValid() const {
  return std::ranges::all_of(Validators, [](const auto& validator) { return validator->IsValid(); });
}

bool FormValidator::CheckValidAndUpdateIndicators() const {
  bool isValid = true;
  // Unlike &&, &= evaluates its right side even after a failure, so every field updates its
  // indicators. An empty form is valid.
  for (const auto& validator : Validators) isValid &= validator->CheckValidAndUpdateIndicators();
  return isValid;
}

bool IsLetterOrNumber(char32_t character) {
  return (U_GET_GC_MASK(UChar32(character)) & (U_GC_L_MASK | U_GC_N_MASK)) != 0;
}

}  // namespace ui
