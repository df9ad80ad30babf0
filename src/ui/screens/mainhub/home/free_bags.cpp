/*
 * Runs the home screen's button for free bags, which shows either a countdown or the bags that are
 * ready, and opens one on a click. Cache changes and the regular tick both lead to Update, which
 * reads the bag cache and passes the number of ready bags to ShowReady; that rebuilds the look
 * only if the number changed. A click goes through OpenFreeBag and the home popups to
 * OpenAvailableFreeBag, which runs the opening screen with Collect as the source of the prize.
 * _openingFreeChest blocks a second opening until the first has ended.
 */
#include "ui/screens/mainhub/home/free_bags.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/tween.h"
#include "foundation/time/clock.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_text.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/theme/widgets.h"

namespace ui {

constexpr float kBagSize = 104, kBagHeight = -110;  // kBagHeight: the bag's middle, from the upper edge

// Passes its own update frequency, FreeBagView, in place of the default that other home parts get.
FreeBags::FreeBags(const HubRef& hub, MainMenuView& home) : HomePart(hub, &Updates::FreeBagView) {
  RectTransform& place = home.Place(HomePlace::FreeBag);
  auto& button = CreateTextButton(place, "FreeBags", "");
  theme::RectOf(button).Fill();
  button.GetObject().Get<Image>()->surface.Round(32);
  button.Clicked.Add<&FreeBags::OpenFreeBag>(this);
  _button = &button;
  _title = &theme::CaptionOf(button);
  LocalizedText::Of(*_title).Show("free_bags_label");
  theme::Dress(*_title, theme::Caption(theme::ButtonStyle::Blue, 36));
  theme::Pin(*_title, {0.5f, 1}, {0, -43}, {250, 50});
  // Index 0 is the left bag and index 1 the right one; ShowReady depends on this order.
  for (size_t i = 0; i < _bags.size(); ++i)
    _bags[i] = &theme::Pin(theme::CreateIcon(button, "red_free_bag"), {0.5f, 1},
                           {i ? 54.f : -54.f, kBagHeight}, {kBagSize, kBagSize});
  // Shares its place with _open below. ShowReady activates exactly one of the two, so they don't
  // overlap on screen.
  _timeToNext = &theme::CreateText(button, "", theme::Caption(theme::ButtonStyle::Blue, 34));
  theme::Pin(*_timeToNext, {0.5f, 0}, {0, 26}, {250, 44});
  _open = &theme::CreateText(button, "", theme::Caption(theme::ButtonStyle::Gold, 36));
  theme::Pin(*_open, {0.5f, 0}, {0, 26}, {250, 44});
  LocalizedText::Of(*_open).Show("bag_cell_open", TextProcessingMode::AllUpperCase);
  _badge = &theme::CreateBadge(button, "");
}

void FreeBags::Present() {
  // The callback captures this. Observe holds the connection until StopObserving clears it when
  // home is left.
  Observe(_hub->Services->Caches->BagCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
}

void FreeBags::Update() {
  const metagame::MetagameBagCache& bags = *_hub->Services->Caches->BagCache;
  const metagame::MetagameFreeBag* next = bags.ClosestToOpenFreeBag();
  // The button disappears if the cache has no free bag at all or if bags are switched off in the
  // configuration.
  _button->GetObject().SetActive(next && _hub->Services->Configuration->FeatureToggle.IsBagsVisible);
  if (!next) return;
  // Capped at the two bags that can be drawn: with 3 available, the badge also says 2.
  ShowReady(std::min(bags.AvailableFreeChests(), int32_t(_bags.size())));
  const int64_t seconds = next->UnlockAt - _hub->Services->Clock->Now();
  // ShowReady has just set _currentAmount, so it must run first. The text is rebuilt only while
  // nothing is ready and the second has changed; _shownSeconds is left alone while a bag is ready.
  if (_currentAmount == 0 && seconds != std::exchange(_shownSeconds, seconds))
    _timeToNext->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
}

void FreeBags::ShowReady(int32_t amount) {
  // Without this return, each update would restart the hops. _currentAmount starts at -1, so the
  // first call gets through even with an amount of 0.
  if (amount == std::exchange(_currentAmount, amount)) return;
  _badge->GetObject().SetActive(amount > 0);
  theme::CaptionOf(*_badge).SetText(std::to_string(amount));
  _timeToNext->GetObject().SetActive(amount == 0);
  _open->GetObject().SetActive(amount > 0);
  theme::Dress(*_button, amount > 0 ? theme::ButtonStyle::Gold : theme::ButtonStyle::Blue);
  for (size_t i = 0; i < _bags.size(); ++i) {
    Image& bag = *_bags[i];
    // The left bag needs two ready bags, the right one only one: an amount of 1 lights the right
    // bag, 2 lights both and 0 neither.
    const bool isReady = amount >= (i == 0 ? 2 : 1);
    bag.color.a = isReady ? 1 : 0.45f;
    // Stop the old loop before resetting the height, as it may be in mid-hop and would go on
    // moving the bag.
    if (_hops[i]) _hops[i]->Kill();
    const float x = bag.GetRect().Offset().x;
    bag.GetRect().SetOffset({x, kBagHeight});
    if (!isReady) continue;
    const auto move = [&](float from, float to, float seconds) -> core::Tween& {
      // x, from and to are copied because the tween runs after this function has returned.
      return core::Tween::Run(bag, seconds, [&bag, x, from, to](float progress) {
        bag.GetRect().SetOffset({x, kBagHeight + core::LerpUnclamped(from, to, progress)});
      });
    };
    // Both loops last 2.6 seconds (1.3 + 0.1 + 0.5 + 0.7 on the left, 0.8 + 0.1 + 0.5 + 1.2 on the
    // right). The left bag therefore keeps hopping half a second after the right one; if you
    // change one wait, adjust the others to keep the sums equal.
    core::Sequence& hop = core::Sequence::Create(bag);
    hop.Wait(i == 0 ? 1.3 : 0.8)
        .Append(move(0, 10, 0.1f))
        .Append(move(10, 0, 0.5f).Eased(core::Ease::OutBounce))
        .Wait(i == 0 ? 0.7 : 1.2)
        .Looped(-1);
    _hops[i] = &hop;
  }
}

void FreeBags::OpenFreeBag() {
  if (_openingFreeChest) return;
  const Services& services = _hub->Services;
  if (services->Caches->BagCache->AvailableFreeChests() < 1) {
    // The toast gives the configured interval between bags, not the time remaining, which the
    // button already shows.
    const int32_t pause = services->Configs->BagsConfig->GetFreeBagConfig().ClaimInterval;
    return ShowToast(services, "overlay_sponsor_bag", {MetagameUtil::PrettyStringFromSeconds(pause)});
  }
  // The popups may run the callback later, so it holds a Ref and checks it instead of relying on
  // this.
  const core::Ref<FreeBags> self = this;
  _hub->Home->Popups().ShowAfterRemoteCharacters([self] {
    if (self) self->OpenAvailableFreeBag().Forget();
  });
}

// A free function that takes its arguments by value: it doesn't touch FreeBags, so claiming and
// reporting don't depend on the home screen. If the request fails, the exception passes to the
// awaiting code and nothing is reported.
static core::Task<metagame::MetagameBagPrize> Collect(Services services, std::string tourId) {
  const auto client = CreateBagsClient(services);
  const core::Task<metagame::MetagameBagPrize> request = client->CollectFreeChest();
  const metagame::MetagameBagPrize prize = co_await request;
  const auto newCards =
      metagame::GetNewAcquiredCardsOnAddedDeck(*services->Caches->PlayerInventoryCache, prize.Items);
  services->Analytics->OpenFreeBag({tourId, prize.HardCurrency, prize.SoftCurrency(), prize.Items, newCards});
  co_return prize;
}

core::Task<> FreeBags::OpenAvailableFreeBag() {
  const metagame::MetagameFreeBag* bag = _hub->Services->Caches->BagCache->ClosestToOpenFreeBag();
  // Checked again, because the cache or the flag may have changed between the click and this call.
  if (!bag || _openingFreeChest) co_return;
  _openingFreeChest = true;
  const core::Vector3 origin = _button->GetTransform().Position();
  const std::string type(metagame::MetagameBagType::Free);
  // Takes the tour's id now, before the first suspension, while the pointer into the cache is
  // still fresh.
  const std::function<core::Task<metagame::MetagameBagPrize>()> collect =
      [services = _hub->Services, tour = bag->TourId] { return Collect(services, tour); };
  const core::Task<> opening = _hub->Hub->ShowBagOpening({type, type}, collect, {origin.x, origin.y});
  // Ended waits without rethrowing, so the flag below is also cleared after a failed opening and
  // the button works again.
  co_await opening.Ended();
  _openingFreeChest = false;
}

}  // namespace ui
