/*
 * Builds the popup and turns its three buttons into the controller's events. Once presented, the
 * view runs a routine that asks for the price each second, and the price decides which of two
 * buttons shows: opening the unlocking bag now, or managing the bags. A click closes the popup
 * first, and the chosen event is raised afterwards.
 */
#include "ui/screens/rewards/bag_slots_full.h"

#include "engine/core/routine.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

BagSlotsFullView& BagSlotsFullView::Create() {
  auto& view = PopupView::Create<BagSlotsFullView>("BagSlotsFullView", "bag_slots_full_title");
  RectTransform& bags = RectTransform::Create("Bags", &view.Panel());
  bags.SetSize({860, 260});
  constexpr const char* icons[] = {"silver_bag", "gold_bag", "king_bag", "platinum_bag"};
  // Centres lie 210 apart around the middle: -315, -105, 105 and 315. At 204 wide, the icons reach
  // 417 to either side, within the row's 430.
  for (int i = 0; i < 4; ++i)
    theme::Place(theme::CreateIcon(bags, icons[i]), {210 * (float(i) - 1.5f), 0}, {204, 204});
  view.AddText("bag_slots_full_message");
  view._openNowButton = &view.AddButton("OpenNow", "", view.ForceOpenClicked);
  view._manageBagsButton = &view.AddButton("ManageBags", "bag_slots_full_manage", view.ManageBagsClicked);
  view.AddButton("Play", "bag_slots_full_play", view.ConfirmClicked, theme::ButtonStyle::Green);
  return view;
}

void BagSlotsFullView::ShowPrice(std::optional<int32_t> gems) {
  // With a price, even one of 0, OpenNow shows; without one, ManageBags takes its place.
  _openNowButton->GetObject().SetActive(gems.has_value());
  _manageBagsButton->GetObject().SetActive(!gems);
  if (gems) Localizer::ApplyLocalization(&theme::CaptionOf(*_openNowButton), "bag_open_now_button", {*gems});
}

BagSlotsFullViewController::BagSlotsFullViewController(const Services& services)
    : PopupViewController(BagSlotsFullView::Create()), _services(services) {
  TView().ConfirmClicked.Add<&BagSlotsFullViewController::OnConfirm>(this);
  TView().ForceOpenClicked.Add<&BagSlotsFullViewController::OnForceOpen>(this);
  TView().ManageBagsClicked.Add<&BagSlotsFullViewController::OnManageBags>(this);
  ShowPrice();
}

void BagSlotsFullViewController::Present() {
  PopupViewController::Present();
  TView().StartRoutine(FollowPrice());
}

// The price falls while the bag unlocks, until it can be opened for free.
core::Routine BagSlotsFullViewController::FollowPrice() {
  // The loop has no end of its own and runs as a routine of the view.
  for (;;) {
    ShowPrice();
    co_await core::Seconds(1);
  }
}

void BagSlotsFullViewController::ShowPrice() {
  const metagame::MetagameBagCache& bags = *_services->Caches->BagCache;
  // A negative index means that no bag is unlocking.
  const int32_t unlocking = bags.GetCurrentMatchBagIndexByState(metagame::MetagameBagState::BAG_OPENING);
  TView().ShowPrice(unlocking < 0 ? std::nullopt
                                  : std::optional(bags.GetHardCurrencyAmountToForceOpen(unlocking)));
}

void BagSlotsFullViewController::Leave(core::Event<> BagSlotsFullViewController::*chosen) {
  // Holds a Ref instead of `this`, and checks it, as the controller may be gone when the popup has
  // closed.
  Close([self = core::Ref<BagSlotsFullViewController>(this), chosen] {
    if (self) (self.Get()->*chosen)();
  });
}

std::shared_ptr<BagSlotsFullViewController> CreateBagSlotsFullViewController(const Services& services) {
  return core::Make<BagSlotsFullViewController>(services);
}

}  // namespace ui
