/*
 * Presents a two-button question over a screen and returns a task at once; whichever button is
 * pressed later completes it.
 */
#include "ui/kit/popup/yes_no_popup.h"

#include "ui/kit/localization/localizer.h"

namespace ui {

core::Task<bool> AskYesOrNo(ViewController& over, GenericPopupStyle question) {
  using Make = GenericPopupFactory;
  const core::CompletionSource<bool> answer;
  // Each handler holds its own copy of the answer, because this function's locals are gone by the
  // time a button is pressed.
  const auto say = [&](bool yes) { return [answer, yes] { answer.Complete(yes); }; };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(question,
                         Make::CreateCancelButton(Localizer::Localize("popup_button_no"), say(false)),
                         Make::CreateConfirmButton(Localizer::Localize("popup_button_yes"), say(true)),
                         Make::CreateCloseButton(say(false), ButtonSoundType::Cancel));
  over.PresentOnTop(popup);
  return answer.GetTask();
}

}  // namespace ui
