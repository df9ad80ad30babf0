/*
 * Builds a popup with a picture of a crossed-out video, a description and two buttons, and hands
 * the player's choice to its owner. Both buttons, and going back, end in Choose, which reports the
 * choice, closes the popup and raises the matching event from Close's callback.
 */
#include "ui/screens/offers/remove_ads_popup.h"

#include "analytics/rudara_analytics.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace ui {

RemoveAdsPopupView& RemoveAdsPopupView::Create() {
  auto& view = PopupView::Create<RemoveAdsPopupView>("RemoveAdsPopupView", "remove_ads_popup_title");
  constexpr core::Vector2 size{873, 380}, film{390, 236};
  Image& picture = theme::CreatePanel(view.Panel(), size, theme::CardSurface(theme::Tone::Common));
  picture.GetRect().SetHints({.least = size});
  theme::CreateIcon(picture, "glow", 360);
  Image& screen = theme::CreatePanel(picture, film, Surface(theme::Navy, 36).Border(8).Shadow(16, 10));
  theme::CreateIcon(screen, "play", 130);
  Image& no = theme::CreatePanel(screen, {}, Surface(theme::Tone::Red.Fill(), 60).Border(8));
  theme::CreateIcon(theme::Pin(no, {1, 0}, {-8, 8}, {112, 112}), "cross", 72);
  view.AddText("remove_ads_popup_description");
  view.AddButton("GoToStore", "remove_ads_popup_go_to_store", view.OnGoToStore, theme::ButtonStyle::Orange);
  view.AddButton("PlayWithAds", "remove_ads_popup_play_with_ads", view.OnPlayWithAds,
                 theme::ButtonStyle::Green);
  return view;
}

RemoveAdsPopupViewController::RemoveAdsPopupViewController(const Services& services)
    : PopupViewController(RemoveAdsPopupView::Create()), _services(services) {
  TView().OnPlayWithAds.Add<&RemoveAdsPopupViewController::PlayWithAds>(this);
  TView().OnGoToStore.Add<&RemoveAdsPopupViewController::GoToStore>(this);
}

void RemoveAdsPopupViewController::Present() {
  _services->Analytics->PriorityPopUpShown(RemoveAdsPopupView::kPopupName, "None", false);
  PopupViewController::Present();
}

void RemoveAdsPopupViewController::Choose(std::string_view action,
                                          core::Event<> RemoveAdsPopupViewController::*chosen) {
  // Drops a press that comes while the popup is already leaving, so that one visit gives one
  // report and one event.
  if (IsLeaving()) return;
  _services->Analytics->PopUpInteraction(RemoveAdsPopupView::kPopupName, action);
  // The event is raised from the callback, so listeners don't act while the popup is still
  // closing. The popup may be gone by then, hence the Ref and its check. `chosen` is a pointer to
  // a member, which lets both buttons share this code.
  Close([self = core::Ref<RemoveAdsPopupViewController>(this), chosen] {
    if (self) (self.Get()->*chosen)();
  });
}

std::shared_ptr<RemoveAdsPopupViewController> CreateRemoveAdsPopupViewController(const Services& services) {
  return core::Make<RemoveAdsPopupViewController>(services);
}

}  // namespace ui
