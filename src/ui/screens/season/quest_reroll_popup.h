#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class Image;

class QuestRerollPopupView : public PopupView {
 public:
  static QuestRerollPopupView& Create();

  core::Event<> ConfirmClicked;

  void Setup(const LocalizedString& message, const LocalizedString& subMessage, bool isForVideo);

 private:
  core::Ref<Text> _textMainMessage, _textSubMessage;
  core::Ref<Image> _confirmVideoIcon;
};

// Asks for confirmation before a quest is swapped for another one.
class QuestRerollPopupViewController : public PopupViewController<QuestRerollPopupView> {
 public:
  QuestRerollPopupViewController();

  core::Event<> Confirmed;  // raised once the popup has gone

 private:
  void OnConfirm();
};

// `freeADay` is the number of free swaps a day. Pass none if this swap costs a video.
std::shared_ptr<QuestRerollPopupViewController> CreateQuestsRerollPopupViewController(
    const LocalizedString& questName, std::optional<int32_t> freeADay);

}  // namespace ui
