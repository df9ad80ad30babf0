#pragma once

#include "engine/ui/input_field.h"

namespace ui {

// Judges the input field on its object and shows what is wrong. Nobody is corrected before he has finished:
// errors show once the player leaves the field, and from then on at every change.
class InputFieldValidator : public core::Behaviour {
 public:
  enum class RevalidationMode : uint8_t { ClearOnEdit, RevalidateOnEdit };
  RevalidationMode Revalidation = RevalidationMode::RevalidateOnEdit;

  // While there is an error, these show and the field's text has this colour.
  std::vector<core::Ref<core::SceneObject>> ErrorIndicators;
  std::vector<core::Ref<core::SceneObject>> InvertedIndicators;  // these hide instead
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
  std::optional<core::Color> _defaultColor;  // while an error shows
};

class InputFieldMinLengthValidator : public InputFieldValidator {
 public:
  CLONEABLE(InputFieldMinLengthValidator)
  size_t MinLength = 1;  // in 16-bit units, as the back end counts, which leaves out spaces at the ends
  bool AllowEmptySpaces = false;
  bool IsValid() const override;
};

// Cleans what stands in the input field on its object, at every change. What was pasted or comes from a keyboard of
// the system's own may hold anything.
class InputFieldDynamicTextValidator : public core::Behaviour {
 public:
  CLONEABLE(InputFieldDynamicTextValidator)
  bool RemoveSpaces = false, TrimStart = false, PreventLineBreaks = false;
  std::string SanitizationReplaceRegex;  // what matches it goes; empty: nothing does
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
  bool CheckValidAndUpdateIndicators() const;  // of all, not only up to the first error
};

// What names are made of, in any script. For InputField::accepts.
bool IsLetterOrNumber(char32_t character);

}  // namespace ui
