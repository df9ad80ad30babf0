#pragma once

#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/popup.h"

namespace assets {
class AssetBundleWrapper;
}

namespace ui {

// Popups that only say something. Code and operators refer to them by name. What they say is in
// content/resources/Popups.json, or in a bundle that operators have added.
struct PopupRecord {
  std::string Title, Picture, Button;  // no button: the popup can only be closed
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

// For the game's own explanations. `tokens` fill the placeholders of all paragraphs.
std::shared_ptr<InfoPopupViewController> CreateBasicInfoPopupViewController(std::string_view name,
                                                                            Localizer::TokenList tokens = {});
// For popups with a button. `action` runs after the popup has closed.
std::shared_ptr<InfoPopupViewController> CreateSingleActionPopupViewController(std::string_view name,
                                                                               std::function<void()> action);
// For popups without a button, which operators ask for by name. The record is an asset of their bundle, or
// else one of the game's own.
std::shared_ptr<InfoPopupViewController> CreateNoActionPopupViewController(
    std::string_view name, assets::AssetBundleWrapper& assetBundle);  // throws core::Argument if it can't
// False if there is no such record, or if it has a button.
bool CanCreateNoActionPopup(std::string_view name, assets::AssetBundleWrapper& assetBundle);

}  // namespace ui
