/*
 * Writes into input fields and checks how the validators react. MakeField builds a field with a
 * minimum length and two indicators, and ShowsError reads the verdict back from the text colour
 * while checking that the indicators agree with it. The cleaning validator is tried first through
 * Cleaned, which returns the text, and then on a live field, whose value it changes. Finally a
 * FormValidator combines two fields.
 */
#include "ui/kit/form_validation.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct FormValidationTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("form");
  InputFieldMinLengthValidator& MakeField() {
    InputField& field = theme::CreateInputField(canvas, "");
    auto& validator = field.GetObject().Add<InputFieldMinLengthValidator>();
    validator.MinLength = 3;
    validator.ErrorIndicators = {&theme::CreateIcon(canvas, "cross").GetObject()};
    validator.InvertedIndicators = {&theme::CreateIcon(canvas, "check").GetObject()};
    // Called after the indicators are assigned, so that they too start in the state without an
    // error.
    validator.RestoreFirstEditAndClear();
    return validator;
  }
  static bool ShowsError(const InputFieldValidator& validator) {
    const bool isRed = validator.GetObject().Get<InputField>()->text->color == validator.ErrorColor;
    EXPECT_EQ(validator.ErrorIndicators[0]->IsActive(), isRed);
    EXPECT_EQ(validator.InvertedIndicators[0]->IsActive(), !isRed);
    return isRed;
  }
};

TEST_F(FormValidationTest, ShowsNoErrorBeforeThePlayerLeavesTheField) {
  auto& validator = MakeField();
  InputField& field = *validator.GetObject().Get<InputField>();
  field.Focus();
  // Two characters are one short of MinLength, but the first edit isn't over, so nothing is shown
  // yet.
  field.SetValue("ab");
  EXPECT_FALSE(ShowsError(validator));
  field.Leave();
  EXPECT_TRUE(ShowsError(validator));
  // Once the field has been left, a new value is judged without leaving it again.
  field.SetValue("abc");
  EXPECT_FALSE(ShowsError(validator));
  // Both have three characters, but these spaces don't count towards the minimum.
  for (const char* spaces : {"   ", "ab "}) {
    field.SetValue(spaces);
    EXPECT_TRUE(ShowsError(validator));
  }
  validator.AllowEmptySpaces = true;
  // The field still holds "ab ", which is long enough once its space counts.
  EXPECT_TRUE(validator.IsValid());

  validator.Revalidation = InputFieldValidator::RevalidationMode::ClearOnEdit;
  field.SetValue("a");
  // The edit hides the error although "a" is too short.
  EXPECT_FALSE(ShowsError(validator));
}

TEST_F(FormValidationTest, CleansWhatIsWritten) {
  InputField& field = theme::CreateInputField(canvas, "");
  auto& cleaner = field.GetObject().Add<InputFieldDynamicTextValidator>();
  const std::string pasted = "  Zoë b,\r\n c!";
  // With no option set the text stays as pasted. The options below add up, as none is switched off
  // again.
  EXPECT_EQ(cleaner.Cleaned(pasted), pasted);
  cleaner.TrimStart = true;
  EXPECT_EQ(cleaner.Cleaned(pasted), "Zoë b,\r\n c!");
  cleaner.PreventLineBreaks = true;
  // The line break is dropped, not turned into a space; the space that remains is the one before
  // the c.
  EXPECT_EQ(cleaner.Cleaned(pasted), "Zoë b, c!");
  cleaner.SanitizationReplaceRegex = cleaner.OnlyLettersNumbersAndSpaces;
  // The ë passes as a letter, while the comma and the exclamation mark go.
  EXPECT_EQ(cleaner.Cleaned(pasted), "Zoë b c");
  cleaner.RemoveSpaces = true;
  EXPECT_EQ(cleaner.Cleaned(pasted), "Zoëbc");

  int emptied = 0;
  const auto counting = cleaner.EmptyAfterValidation.Add([&] { ++emptied; });
  field.SetValue("ab");
  field.Focus();
  // Moves the caret from the end to between a and b. Of the typed "!7" only the 7 gets through.
  input::Input::ReportKey(input::Key::Left, true);
  input::Input::ReportText("!7");
  core::Frame::Step();
  EXPECT_EQ(field.Value(), "a7b");  // inserted in the middle
  EXPECT_EQ(emptied, 0);
  // Cleaning leaves nothing of this value, which is what raises the event.
  field.SetValue(" ?!");
  EXPECT_EQ(field.Value(), "");
  EXPECT_EQ(emptied, 1);
}

TEST_F(FormValidationTest, AFormShowsAllItsErrors) {
  auto &one = MakeField(), &two = MakeField();
  const FormValidator form{{&one, &two}};
  // Both fields are empty and so below the minimum of 3. IsValid only answers and leaves the
  // indicators alone.
  EXPECT_FALSE(form.IsValid());
  EXPECT_FALSE(ShowsError(two));
  EXPECT_FALSE(form.CheckValidAndUpdateIndicators());
  // The check may not stop at the first invalid field, or the second would show no error.
  EXPECT_TRUE(ShowsError(one) && ShowsError(two));
}

}  // namespace
}  // namespace ui
