#pragma once

#include "engine/ui/input_field.h"

namespace ui {

// Validates the input field on its object and shows errors, but not while the player is still typing: the
// first check comes when they leave the field. After that, `Revalidation` says what each edit does.
class InputFieldValidator : public core::Behaviour {
 public:
  enum class RevalidationMode : uint8_t { ClearOnEdit, RevalidateOnEdit };
  RevalidationMode Revalidation = RevalidationMode::RevalidateOnEdit;

  // ErrorIndicators are shown while the value is invalid, and the field's text has ErrorColor.
  std::vector<core::Ref<core::SceneObject>> ErrorIndicators;
  std::vector<core::Ref<core::SceneObject>> InvertedIndicators;  // hidden while the value is invalid
  core::Color ErrorColor{0.85f, 0.19f, 0.24f};

  virtual bool IsValid() const = 0;
  bool CheckValidAndUpdateIndicators();
  void RestoreFirstEditAndClear();

 protected:
  InputField& Target() const;
  void Awake() override;
  void OnEnable() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void OnChanged(const std::string&);
  void OnEnded(const std::string&) { CheckValidAndUpdateIndicators(); }
  void Indicate(bool isWrong);

  bool _firstEdit = true;
  std::optional<core::Color> _defaultColor;  // the text's own colour, kept while an error shows
};

class InputFieldMinLengthValidator : public InputFieldValidator {
 public:
  CLONEABLE(InputFieldMinLengthValidator)
  size_t MinLength = 1;  // in UTF-16 code units without spaces at the ends, as the back end counts
  bool AllowEmptySpaces = false;
  bool IsValid() const override;
};

// Cleans the text in the input field on its object at every change: pasted text, or text from a system
// keyboard, may contain anything.
class InputFieldDynamicTextValidator : public core::Behaviour {
 public:
  CLONEABLE(InputFieldDynamicTextValidator)
  bool RemoveSpaces = false, TrimStart = false, PreventLineBreaks = false;
  std::string SanitizationReplaceRegex;  // matches are removed; empty: nothing is
  static constexpr std::string_view OnlyLettersNumbersAndSpaces = R"([^\p{L}\p{N} ])";

  core::Event<> EmptyAfterValidation;

  std::string Cleaned(std::string_view text) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnChanged(const std::string& value);
};

struct FormValidator {
  std::vector<core::Ref<InputFieldValidator>> Validators;

  bool IsValid() const;
  bool CheckValidAndUpdateIndicators() const;  // checks all fields, not only up to the first error
};

// True for letters and numbers of any script. Names consist of these: see InputField::accepts.
bool IsLetterOrNumber(char32_t character);

}  // namespace ui
