/*
 * Lists the event's screens under the names by which they can be opened, each with a function that
 * builds it in a state worth looking at. Makers that need event data first call LoadBullseye,
 * which blocks until the cache is available, and some then change the cache or fill in a message
 * to reach the wanted state. They share one cache, so what one maker changes is seen by those
 * opened later.
 */
#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/screens/bullseye/bullseye_rules.h"
#include "ui/screens/bullseye/free_ticket_button.h"
#include "ui/screens/bullseye/intro_popup.h"
#include "ui/screens/bullseye/prizes.h"
#include "ui/screens/bullseye/result_popup.h"
#include "ui/screens/bullseye/setup_screen.h"
#include "ui/screens/events/events.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Waits for the event: new accounts receive their events a little later.
metagame::MetagameBullseyeCache& LoadBullseye(const Services& services) {
  metagame::MetagameBullseyeCache& bullseye = *services->Caches->EventsCache->BullseyeCache();
  // Queued work and frames are driven by hand here, because the caller is blocked until the event
  // has arrived.
  while (!bullseye.IsAvailable()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  return bullseye;
}

ViewController::Pointer MakeMenu(const Services& services) {
  LoadBullseye(services);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.Show(MainHubTab::Events);
    hub.GetViewControllerByType<EventsViewController>()->PresentEventByType(
        configuration::MetagameEventType::Bullseye);
  });
}

ViewController::Pointer MakeSetup(const Services& services) {
  // A highscore above zero makes the label show a number instead of dashes.
  LoadBullseye(services).UpdateHighscore(190);
  return CreateBullseyeSetupViewController(services);
}
ViewController::Pointer MakeTickets(const Services& services) {
  metagame::MetagameBullseyeCache& bullseye = LoadBullseye(services);
  // Both counts are read again on each pass, since spending changes them. At a sum of zero the
  // setup screen offers ticket packs instead of the play button.
  while (bullseye.CurrentBullseye()->TicketsFree + bullseye.CurrentBullseye()->Tickets > 0)
    bullseye.SpendTicket();
  return CreateBullseyeSetupViewController(services);
}
ViewController::Pointer MakeResult(const Services& services) {
  LoadBullseye(services);
  match::BullseyeEndMatchMessage end;
  end.Score = 190;
  // Index 2 is the third prize, so the leave button offers to claim it; the extra rounds appear if
  // the event has at least four prizes.
  end.Reward = 2;
  end.Extra1RoundCost = 30;
  end.Extra2RoundsCost = 50;
  return CreateSuperBullseyeInGamePopupViewController(services, end, nullptr);
}
ViewController::Pointer MakePrizes(const Services& services) {
  LoadBullseye(services);
  return core::Make<BullseyePrizeViewController>(services);
}
ViewController::Pointer MakeIntro(const Services& services) {
  LoadBullseye(services);
  return core::Make<BullseyeIntroPopupViewController>(services);
}

// Needs no event data; the unused parameter is there to fit the table's function type.
ViewController::Pointer MakeFreeTicket(const Services&) {
  auto& view = PopupView::Create<PopupView>("Sample", "");
  BullseyeFreeTicketTourSelectionButtonView::Create(view.Panel());
  return core::Make<PopupViewController<PopupView>>(view);
}

constexpr ListedScreen kBullseyeScreens[] = {
    {"SuperBullseyeMainMenuView", MakeMenu, 4},
    {"SuperBullseyeSetupView", MakeSetup},
    {"SuperBullseyeInGamePopupView", MakeResult, 2.5f},
    {"BullseyePrizeView", MakePrizes},
    {"BullseyeIntroPopupView", MakeIntro},
    {"BullseyeFreeTicketButton", MakeFreeTicket},
    {"SuperBullseyeFaqView", CreateBullseyeRulesViewController},
    {"BullseyeTicketPacks", MakeTickets}};  // last, since it spends all tickets

}  // namespace

constinit const ScreenFolder BullseyeScreens{"bullseye", kBullseyeScreens, false, /*HasScene=*/true};

}  // namespace ui
