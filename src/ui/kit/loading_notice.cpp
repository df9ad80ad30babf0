/*
 * Builds a spinner, a message and a retry button on one object and switches between them. The
 * public methods that show something all go through the private Show, which sets all three parts
 * on each call, so nothing is left of the state before.
 */
#include "ui/kit/loading_notice.h"

#include "engine/core/scene_object.h"
#include "ui/kit/loading_circle.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

LoadingNotice& LoadingNotice::Create(theme::Parent parent, core::Color ink) {
  RectTransform& rect = RectTransform::Create("LoadingNotice", &parent.transform);
  rect.Fill();
  auto& notice = rect.GetObject().Add<LoadingNotice>();
  notice._circle = &LoadingCircle::Create(rect);
  notice._circle->color = ink;
  notice._message = &theme::CreateText(rect, "", theme::Strong(ink, 46).Wrapped());
  theme::Place(*notice._message, {0, 60}, {840, 260});
  AnimatedButton& retry = CreateTextButton(rect, "Retry", "build_popup_try_again_button");
  // Clicks are only passed on to RetryClicked. The notice stays as it is, so its owner has to
  // start the new attempt and call ShowLoading or Hide.
  retry.Clicked.Add<&LoadingNotice::RetryClicked>(&notice);
  notice._retry = &theme::Place(retry, {0, -150}, {480, theme::ButtonHeight});
  notice.Hide();
  return notice;
}

void LoadingNotice::Show(bool isLoading, const LocalizedString& message, bool canRetry) {
  _circle->GetObject().SetActive(isLoading);
  Localizer::ApplyLocalization(_message.Get(), message);
  _retry->GetObject().SetActive(canRetry);
  // Comes last, so that the notice appears with its parts already set.
  GetObject().SetActive(true);
}

void LoadingNotice::ShowLoading() { Show(true, LocalizedString(), false); }
void LoadingNotice::ShowMessage(const LocalizedString& message) { Show(false, message, false); }
void LoadingNotice::ShowConnectionError(std::string_view textKey) {
  Show(false, Localizer::Localize(textKey), true);
}

}  // namespace ui
