/*
 * Builds the popup in which a player picks the champion for one court, and keeps it current while
 * it is open. The view stacks a bar of places, the details of one champion and a confirm button.
 * The controller listens to the bar and to the line-up's cache, and redraws both parts through the
 * shared SlamLineup. Confirming just closes the popup, since a click on a place is acted on at
 * once.
 */
#include "ui/screens/clubcontest/select_lineup_popup.h"

#include "assets/factories/club_slam_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/rewards/fitted_body.h"

namespace ui {

ClubSlamSelectLineupPopupView& ClubSlamSelectLineupPopupView::Create() {
  constexpr float edge = 30, foot = 200, height = 1330;
  auto& view = PopupView::Create<ClubSlamSelectLineupPopupView>("ClubSlamLineupSelectPopupView", "", height);
  Image& well = theme::CreatePanel(view.Panel(), {}, Surface(theme::Screen.fill, 36));
  well.GetRect().Fill(edge, foot, edge, HeaderHeight + 20);
  RectTransform& room = RectTransform::Create("Well", &well.GetTransform());
  room.Fill(20, 20, 20, 20);
  // Views are pinned by their centres in this fixed space. The details, 564 high, reach from 0 to
  // 564, and the bar, 356 high, from 586 to 942, which leaves 94 above the bar.
  constexpr core::Vector2 size{1045, 1036};
  RectTransform& body = FittedBody::Create(room, size);
  view._bar = &theme::Pin(ClubSlamCharacterBarView::Create(body), {0.5f, 1}, {0, -272},
                          ClubSlamCharacterBarView::Size);
  view._details =
      &theme::Pin(CharacterDetailsView::Create(body), {0.5f, 0}, {0, 282}, CharacterDetailsView::Size);
  AnimatedButton& confirm =
      CreateTextButton(view.Panel(), "Confirm", "club_slam_confirm", theme::ButtonStyle::Green);
  theme::Pin(confirm, {0.5f, 0}, {0, 110}, {640, theme::ButtonHeight});
  confirm.Clicked.Add<&ClubSlamSelectLineupPopupView::ConfirmClicked>(&view);
  return view;
}

ClubSlamSelectLineupPopupViewController::ClubSlamSelectLineupPopupViewController(
    const Services& services, metagame::ClubSlamCourt court)
    : PopupViewController(ClubSlamSelectLineupPopupView::Create()),
      _services(services),
      _lineup(core::Make<SlamLineup>(services, *this, "ClubSlamSelectLineupPopup")) {
  const assets::ClubSlamAssetsFactory art(services->AssetBundleLibrary);
  TView().SetTitle(Localizer::Localize(
      "club_slam_court", {Localizer::Localize(art.GetCourtCustomizationForType(court).CourtTypeNameKey)}));
  TView().ConfirmClicked.Add<&ClubSlamSelectLineupPopupViewController::OnConfirm>(this);
  TView().Bar().CharacterClicked.Add<&ClubSlamSelectLineupPopupViewController::OnCharacter>(this);
  TView().Bar().Ticked.Add<&ClubSlamSelectLineupPopupViewController::Refresh>(this);
}

void ClubSlamSelectLineupPopupViewController::Present() {
  PopupViewController::Present();
  // Both callbacks capture this, so their connections are kept in _observing and dropped in
  // Dismiss. A dismissed popup is then no longer redrawn by the cache.
  _observing.push_back(_lineup->Cache().AddCacheObserverCallback([this](const auto&) { Refresh(); }));
  _observing.push_back(_lineup->Cache().ActiveLineupChanged.Add([this](int32_t) { Refresh(); }));
}

void ClubSlamSelectLineupPopupViewController::Refresh() {
  _lineup->Show(TView().Bar());
  _lineup->Show(TView().Details());
}

void ClubSlamSelectLineupPopupViewController::OnCharacter(int32_t position) {
  // The bar numbers its places from 0 to 3. A taken place is equipped, an empty one starts Fill.
  // Neither branch redraws: Refresh runs on the cache's events and on the bar's ticks.
  if (_lineup->Cache().All().at(size_t(position)))
    _lineup->Cache().EquipLineup(position);
  else
    _lineup->Fill(TView().Bar()).Forget();
}

}  // namespace ui
