/*
 * Picks popups by trigger, shows them one at a time over the hub and raises PresentationFinished
 * once an open one has closed. A request passes the feature toggle, the lookup in the table, the
 * wait for characters and the popup's own rule before anything opens. Triggers stopped by missing
 * characters are kept and tried again by PresentTriggersDeferredForRemoteCharacters. Warnings
 * about matches take another path: they are stored with the player's lifetime events and shown as
 * a toast.
 */
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/remote_character_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/main_hub.h"

namespace ui {

// RequestPresentMatchWarning writes under this key, and PresentWarnings reads and clears it. If it
// changes, texts already stored but not yet shown are no longer found.
constexpr std::string_view kMessageWarning = "cancelledMatch";

// Returns null both for a trigger without a row and for a row without a rule, so callers may call
// IsDue on the result unchecked.
const MainHubPopup* MainHubPresentRequestPool::Find(MainHubTrigger trigger) const {
  const auto found = std::ranges::find(Popups, trigger, &MainHubPopup::Trigger);
  return found == Popups.end() || !found->IsDue ? nullptr : &*found;
}

bool MainHubPresentRequestPool::ShouldShowPopupTrigger(MainHubTrigger trigger) const {
  const MainHubPopup* popup = Find(trigger);
  return popup && popup->IsDue(*_hub);
}

void MainHubPresentRequestPool::MarkPopupsAsSeenForReengagement() const {
  // IsDue comes last for two reasons: rules may start loading bundles, so they aren't asked in
  // vain, and functions such as MarkRollingOfferSeen count on the rule having just said yes.
  for (const MainHubPopup& popup : Popups)
    if (popup.IsDue && popup.MarkSeen && popup.IsDue(*_hub)) popup.MarkSeen(*_hub);
}

bool MainHubPresentRequestPool::MustWaitForCharacters(const MainHubPopup& popup) const {
  using enum MainHubPopup::Characters;
  // Before onboarding is finished, a NeededAfterOnboarding popup such as InterruptedBagOpening
  // goes ahead although characters are missing; afterwards it waits like a Needed one.
  if (popup.NeedsCharacters == NotNeeded || _hub->Characters->AreAllRemoteCharactersReady()) return false;
  return popup.NeedsCharacters == Needed || _hub->Services->Caches->PlayerCache->OnboardingTutorialFinished();
}

// Returns false if the popup had nothing to show and has ended at once. Popups that ask or load something
// first may still end without showing anything.
static bool Show(const MainHubPopup& popup, const HubContext& hub, MainHubPresentRequestPool& pool,
                 std::function<void()> onAppeared) {
  // The stage tells an immediate end from a later one. If the popup finishes while still Opening,
  // the caller learns it from the return value and no event is raised. If it finishes when Open,
  // PresentationFinished is raised.
  struct Presentation {
    enum : uint8_t { Opening, Open, Ended } stage = Opening;
    bool hasAppeared = false;
    core::Connection appearing;
  };
  const auto shown = std::make_shared<Presentation>();
  shown->appearing = hub.Hub->ViewControllerPresented.Add(
      [it = std::weak_ptr(shown), onAppeared = std::move(onAppeared)](const ViewController&) {
        // The presentation holds the connection, so this listener has only a weak pointer and
        // doesn't keep it alive. A popup that presents several screens in turn is reported once,
        // at the first.
        const auto presentation = it.lock();
        if (presentation && !std::exchange(presentation->hasAppeared, true)) onAppeared();
      });
  try {
    popup.Show(hub, core::Completion([pool = core::Ref<MainHubPresentRequestPool>(&pool), shown] {
                 // Stops listening first, so that screens presented later aren't counted as this
                 // popup's.
                 shown->appearing = {};
                 if (std::exchange(shown->stage, Presentation::Ended) == Presentation::Open && pool)
                   pool->PresentationFinished(shown->hasAppeared);
               }));
  } catch (const std::exception& error) {
    logging::Error(error, "The popup {name} can't be shown", {core::Name(popup.Trigger)});
    // With the stage at Ended, a completion that still arrives raises no event.
    shown->stage = Presentation::Ended;
  }
  if (shown->stage == Presentation::Ended) return false;
  shown->stage = Presentation::Open;
  return true;
}

// False for popups that aren't reported as such. The offers among them have events of their own.
static bool IsReported(MainHubTrigger trigger) {
  using enum MainHubTrigger;
  return trigger != CustomPopup && trigger != RollingOffer && trigger != CharacterUnlockedOffer &&
         trigger != SignatureMoveAutoUpgrade;
}

bool MainHubPresentRequestPool::Present(MainHubTrigger trigger) {
  if (!_hub->Services->Configuration->FeatureToggle.IsPopupsEnabled) return false;
  const MainHubPopup* popup = Find(trigger);
  if (!popup) return false;
  if (MustWaitForCharacters(*popup)) {
    auto& deferred = _triggersDeferredForRemoteCharacters;
    // The rule hasn't been asked yet at this point; it is when the trigger is tried again. A
    // trigger requested twice is kept once.
    if (std::ranges::find(deferred, trigger) == deferred.end()) deferred.push_back(trigger);
    return false;
  }
  // The configuration is copied into the callback, because PresentAny resets the member as soon as
  // it is done, and the popup may appear only later.
  return popup->IsDue(*_hub) &&
         Show(*popup, *_hub, *this,
              [trigger, how = _popupTriggerConfiguration, analytics = _hub->Services->Analytics] {
                if (IsReported(trigger))
                  analytics->PriorityPopUpShown(core::Name(trigger), core::Name(how.TriggerType),
                                                how.IsForced);
              });
}

bool MainHubPresentRequestPool::PresentAny(std::initializer_list<MainHubTrigger> triggers) {
  std::deque<MainHubTrigger> queue(triggers);
  if (PresentAny(queue, {})) return true;
  // Listeners wait for this event before they go on, so it is raised even if nothing was shown.
  // The overload with a queue leaves that to its caller.
  PresentationFinished(false);
  return false;
}

bool MainHubPresentRequestPool::PresentAny(std::deque<MainHubTrigger>& queue,
                                           const PopupTriggerConfiguration& configuration) {
  bool isPresented = false;
  while (!isPresented && !queue.empty()) {
    const MainHubTrigger trigger = queue.front();
    // Triggers that can't be shown are used up as well. If the first of three isn't due and the
    // second shows, only the third stays in the caller's queue.
    queue.pop_front();
    _popupTriggerConfiguration = configuration;
    isPresented = Present(trigger);
  }
  _popupTriggerConfiguration = {};
  ClearFireAndForgetPoolIfConfigured();
  return isPresented;
}

bool MainHubPresentRequestPool::PresentTriggersDeferredForRemoteCharacters() {
  if (!_hub->Characters->AreAllRemoteCharactersReady()) return false;
  auto& deferred = _triggersDeferredForRemoteCharacters;
  while (!deferred.empty()) {
    const MainHubTrigger trigger = deferred.front();
    // Removed before it is tried, so a popup that is no longer due drops out and the loop ends.
    deferred.erase(deferred.begin());
    if (Present(trigger)) return true;
  }
  return false;
}

void MainHubPresentRequestPool::ClearFireAndForgetPoolIfConfigured() {
  if (_hub->Services->Configuration->RemoteConfiguration()
          .MainHubPresenterConfiguration.ClearFireAndForgetPool)
    Requested.LeagueRankUp.reset();
}

void MainHubPresentRequestPool::RequestPresentMatchWarning(const Services& services,
                                                           std::string_view message) {
  metagame::MetagameLifetimeEvents([player = services->Caches->PlayerCache] {
    return player->PublicId();
  }).SetStringData(kMessageWarning, message);
}

void MainHubPresentRequestPool::PresentWarnings() {
  const std::string message = _hub->LifetimeEvents->GetStringData(kMessageWarning);
  if (message.empty()) return;
  // Cleared before the toast, so the text is shown once.
  _hub->LifetimeEvents->ClearEvent(kMessageWarning);
  ShowToast(_hub->Services, message);
}

}  // namespace ui
