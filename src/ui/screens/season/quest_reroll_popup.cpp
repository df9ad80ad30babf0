/*
 * Puts together the popup that asks before a quest is swapped. The factory creates the controller,
 * whose constructor builds the view and hooks up the confirm button, and then fills in the texts.
 * Nothing here swaps the quest: whoever subscribes to Confirmed does that, after the popup has
 * closed.
 */
#include "ui/screens/season/quest_reroll_popup.h"

#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

QuestRerollPopupView& QuestRerollPopupView::Create() {
  auto& view = PopupView::Create<QuestRerollPopupView>("QuestRerollPopupView", "quests_reroll_title");
  view._textMainMessage = &view.AddText("", theme::Strong(theme::Ink, 48).Wrapped());
  view._textSubMessage = &view.AddText("");
  AnimatedButton& confirm =
      view.AddButton("Confirm", "popup_button_yes", view.ConfirmClicked, theme::ButtonStyle::Green);
  view._confirmVideoIcon = &theme::Pin(theme::CreateIcon(confirm, "play"), {0, 0.5f}, {90, 0}, {80, 80});
  view.AddButton("Cancel", "popup_button_no", view.CloseClicked, theme::ButtonStyle::Red);
  return view;
}

void QuestRerollPopupView::Setup(const LocalizedString& message, const LocalizedString& subMessage,
                                 bool isForVideo) {
  Localizer::ApplyLocalization(_textMainMessage.Get(), message);
  Localizer::ApplyLocalization(_textSubMessage.Get(), subMessage);
  _confirmVideoIcon->GetObject().SetActive(isForVideo);
}

QuestRerollPopupViewController::QuestRerollPopupViewController()
    : PopupViewController(QuestRerollPopupView::Create()) {
  TView().ConfirmClicked.Add<&QuestRerollPopupViewController::OnConfirm>(this);
}

void QuestRerollPopupViewController::OnConfirm() {
  // Confirmed is raised from the closing callback, so a subscriber can open something else without
  // this popup in the way. The reference is tested because the controller may be gone by then.
  Close([self = core::Ref<QuestRerollPopupViewController>(this)] {
    if (self) self->Confirmed();
  });
}

std::shared_ptr<QuestRerollPopupViewController> CreateQuestsRerollPopupViewController(
    const LocalizedString& questName, std::optional<int32_t> freeADay) {
  auto popup = core::Make<QuestRerollPopupViewController>();
  // No value gives the advert text and the play icon, 1 gives the singular text without a number,
  // and 3 gives the plural text with 3 filled in.
  popup->TView().Setup(Localizer::Localize("quests_reroll_message", {questName.Text}),
                       !freeADay        ? Localizer::Localize("quests_reroll_ad_disclaimer")
                       : *freeADay == 1 ? Localizer::Localize("quests_reroll_disclaimer_singular")
                                        : Localizer::Localize("quests_reroll_disclaimer", {*freeADay}),
                       !freeADay);
  return popup;
}

}  // namespace ui
