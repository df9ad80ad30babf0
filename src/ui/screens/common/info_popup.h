#pragma once

#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Popups that only say something. Code and operators know them by name; what they say stands in
// content/resources/Popups.json.
struct PopupRecord {
  std::string Title, Picture, Button;  // no button: it is only closed
  std::vector<std::string> Text;       // paragraphs
};

class InfoPopupView : public PopupView {
 public:
  static InfoPopupView& Create(std::string_view name, const PopupRecord& record, Localizer::Tokens tokens);

  core::Event<> ActionClicked;
};

class InfoPopupViewController : public PopupViewController<InfoPopupView> {
 public:
  InfoPopupViewController(std::string_view name, const PopupRecord& record, Localizer::Tokens tokens = {},
                          std::function<void()> action = nullptr);

 private:
  void OnAction() { Close(_action); }

  const std::function<void()> _action;
};

// The game's own explanations. The tokens fill the holes of all paragraphs.
std::shared_ptr<InfoPopupViewController> CreateBasicInfoPopupViewController(std::string_view name,
                                                                            Localizer::TokenList tokens = {});
// With a button that does something, once the popup has gone.
std::shared_ptr<InfoPopupViewController> CreateSingleActionPopupViewController(std::string_view name,
                                                                               std::function<void()> action);
// One that operators ask for, with the bundle that they expect it in.
std::shared_ptr<InfoPopupViewController> CreateNoActionPopupViewController(std::string_view name,
                                                                           std::string_view assetBundle);

}  // namespace ui
