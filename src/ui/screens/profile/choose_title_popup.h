/*
 * Declares the popup for choosing a title, split into a view that draws and raises events, and a
 * controller that connects it to the titles cache. The view knows nothing of the cache: it gets
 * the titles and the selected id through Setup.
 */
#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace match {
struct PlayerTitle;
}

namespace ui {

class PlayerTitleView;

class ProfileChooseTitlePopupView : public PopupView {
 public:
  static ProfileChooseTitlePopupView& Create();

  core::Event<const std::string&> TitleSelected;  // its id
  core::Event<> UnequipClicked;

  // An id that matches none of the titles, such as an empty one, shows the popup without a worn
  // title.
  void Setup(const Services& services, std::span<const match::PlayerTitle> titles,
             std::string_view selectedId);

 private:
  core::Ref<PlayerTitleView> _selected;
  core::Ref<Text> _selectedDescription;
  core::Ref<RectTransform> _titles;
  core::Ref<AnimatedButton> _unequipButton;
  // Kept between calls of Setup, where cell i shows title i.
  std::vector<core::Ref<PlayerTitleView>> _cells;
};

// Lets the player choose which of their titles they wear, or none.
class ProfileChooseTitlePopupViewController : public PopupViewController<ProfileChooseTitlePopupView> {
 public:
  explicit ProfileChooseTitlePopupViewController(const Services& services);

 private:
  void OnTitleSelected(const std::string& id);
  void OnUnequipTitle();

  const Services _services;
  core::Connection _titlesChanged;
};

std::shared_ptr<ProfileChooseTitlePopupViewController> CreateProfileChooseTitlePopupViewController(
    const Services& services);

}  // namespace ui
