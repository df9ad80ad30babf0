/*
 * Lists the gacha screens that can be opened by name, each with a function that builds it from the
 * services alone. Apart from the info popup, they first load the academy and wait for it, since
 * the views read it from the cache. The roulette entries share one path: a view is created hidden,
 * and its animation starts only when the screen is shown and is cancelled when the screen ends.
 */
#include "engine/core/dispatch_queue.h"
#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/gacha/roulette.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Loads the academy, which new accounts would only receive at their next login.
const metagame::GachaInstance& LoadAcademy(const Services& services) {
  // The caller needs the academy at once, so this turns the dispatch queue and the frames by hand
  // until the task has ended; without that, work posted to this thread would have to wait for this
  // function to return. Whether an academy came is then judged by the cache alone.
  const core::Task<> loading = RefreshAcademy(services);
  while (!loading.IsEnded()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  const auto& academy = services->Caches->EventsCache->GachaCache()->GachaInstance();
  if (!academy) throw core::InvalidOperation("this player has no academy yet");
  return *academy;
}

ViewController::Pointer MakeAcademy(const Services& services) {
  LoadAcademy(services);
  // Both changes to the caches precede the controller, so it starts with the tokens in place and
  // the tutorial marked as seen.
  services->Caches->PlayerTokensCache->AddTokenReward({{"gacha_academy", 9}});
  services->Caches->EventsCache->GachaCache()->SetSeenGachaTutorial();
  return CreateGachaMainViewController(services);
}

ViewController::Pointer MakeBuyTickets(const Services& services) {
  LoadAcademy(services);
  return CreateGachaBuyTicketsPopupViewController(services, AcademyTickets);
}

ViewController::Pointer MakeInfo(const Services&) {
  return CreateSingleActionPopupViewController("GachaInfoPopupView", nullptr);
}

ViewController::Pointer Play(const Services& services,
                             std::function<core::Task<>(GachaRouletteAnimationController&)> play) {
  LoadAcademy(services);
  const core::Ref<GachaRouletteView> view = &GachaRouletteView::Create();
  view->SetupShardAmounts(10);
  // Stays hidden until the first callback below, so that the view and the animation appear
  // together.
  view->SetActiveStateTo(false);
  view->Canvas().depth = 10;
  // Shared, because the callbacks capture by value: their copies must reach the same source whose
  // token the animations hold.
  const auto ending = std::make_shared<core::CancelSource>();
  const auto animations = core::Make<GachaRouletteAnimationController>(services, *view, ending->Token());
  return ShownBy(
      [=] {
        view->SetActiveStateTo(true);
        play(*animations).Forget();
      },
      [=] {
        // Cancelling comes first, so that the animation is told to stop while its view still
        // exists. The view is a Ref, which may be empty by now.
        ending->Cancel();
        if (view) view->Destroy();
      });
}

// Shows the rows spinning for a prize, without drawing it.
ViewController::Pointer SpinFor(const Services& services, std::string_view prizeCode) {
  // `prizeCode` must belong to the current tour, as the result of the search is dereferenced at
  // once. The lambda below takes the finished draw by value and keeps no reference to the tour,
  // because Play loads the academy again.
  const metagame::GachaTourConfiguration& tour = LoadAcademy(services).CurrentTourConfig();
  RouletteDraw draw{*tour.FindPrize(prizeCode)};
  draw.Best.IsJackpot = tour.IsJackpot(prizeCode);
  return Play(services, [draw](auto& animations) { return animations.PlayAsync(draw, 2); });
}
ViewController::Pointer MakeSpin(const Services& services) { return SpinFor(services, "rare5"); }
ViewController::Pointer MakeJackpot(const Services& services) { return SpinFor(services, "jackpot1"); }
ViewController::Pointer MakeCompleteRow(const Services& services) {
  return Play(services, [](auto& animations) { return animations.TutorialPromotionAsync(); });
}

// GachaRouletteView and GachaRoulettePrize run the same spin for the same prize and differ only in
// their times: 3.9 against 6 seconds.
constexpr ListedScreen kScreens[] = {
    {"GachaMainView", MakeAcademy},
    {"GachaBuyTicketsPopupView", MakeBuyTickets},
    {"GachaInfoPopupView", MakeInfo},
    {"GachaRouletteView", MakeSpin, 3.9f},
    {"GachaRoulettePrize", MakeSpin, 6},
    {"GachaRouletteCompleteRow", MakeCompleteRow, 2},
    {"GachaRouletteJackpot", MakeJackpot, 9.6f},
};

}  // namespace

constinit const ScreenFolder GachaScreens{"gacha", kScreens};

}  // namespace ui
