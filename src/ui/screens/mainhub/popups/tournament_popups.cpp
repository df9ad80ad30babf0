/*
 * Announces the next tournament at most once a day and handles the transitions of the tournament
 * the player has signed up for. The announcement's check compares a stored day number with
 * today's, and showing the popup stores today's number first. ShowTournamentEvent relies on that
 * check having passed, because it uses the next tournament and the suggested league without
 * testing them. Both subjects read the same tournament cache.
 */
#include "ui/screens/mainhub/popups/tournament_popups.h"

#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/tournament/event_popup.h"
#include "ui/screens/tournament/sign_up.h"
#include "ui/screens/tournament/transition.h"

namespace ui {

static metagame::MetagameTournamentCache& TournamentsOf(const HubContext& hub) {
  return *hub.Services->Caches->EventsCache->TournamentCache();
}

// Stores the day on which the popup was last shown, in UTC.
static constexpr const char* kEventPopupDisplayed = "eventPopupDisplayed";
// Whole days since the Unix epoch: second 86399 gives 0 and second 86400 gives 1, so the number
// changes at midnight UTC.
static int64_t Today(const HubContext& hub) { return hub.Services->Clock->Now() / 86400; }

bool IsTournamentEventDue(const HubContext& hub) {
  const metagame::MetagameTournamentCache& tournaments = TournamentsOf(hub);
  const int32_t minTour = hub.Services->Configuration->RemoteConfiguration().TournamentEventPopupMinTour;
  // The day is tested for equality, so a stored day that differs in either direction allows the
  // popup again. These tests also come before NextTournament() is dereferenced below.
  if (hub.Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber < minTour ||
      !tournaments.UnlockedTournaments() || !tournaments.HasAvailableTournamentRegistration() ||
      hub.LifetimeEvents->GetLongData(kEventPopupDisplayed) == Today(hub))
    return false;
  // A tournament whose bundle is unknown has the game's own look.
  const metagame::Tournament& tournament = *tournaments.NextTournament();
  const std::string& bundle = tournament.CustomizationAsset.Bundle;
  // Without a suitable league there is nothing to offer. A known bundle must be ready, so a popup
  // whose art is still missing waits for a later check.
  return SuggestLeague(hub.Services, tournament) &&
         (!hub.Services->AssetBundleLibrary->HasBundleDefinition(bundle) || IsBundleReady(hub, bundle));
}

// Can also be called alone, to use up today's popup without showing it.
void MarkTournamentEventSeen(const HubContext& hub) {
  hub.LifetimeEvents->SetLongData(kEventPopupDisplayed, Today(hub));
}

core::Task<> ShowTournamentEvent(const HubContext& hub) {
  const std::shared_ptr<const metagame::Tournament> tournament = TournamentsOf(hub).NextTournament();
  MarkTournamentEventSeen(hub);
  const auto popup = core::Make<TournamentEventPopupViewController>(
      hub.Services, hub.Wallet, tournament, *SuggestLeague(hub.Services, *tournament));
  // The popup's view owns the subscription, so the handler goes away with it. The handler holds
  // its own reference to the hub and tests it, since the hub may be gone when the button is
  // pressed.
  popup->TView().Own(popup->GoToEventRequested.Add([hub = hub.Hub] {
    if (hub) hub->Show(MainHubTab::Events);
  }));
  return PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
}

bool IsTournamentTransitionDue(const HubContext& hub) { return TournamentsOf(hub).HasPendingTransition(); }
core::Task<> ShowTournamentEnd(const HubContext& hub) { return ShowTournamentTransition(&hub); }
void MarkTournamentTransitionSeen(const HubContext& hub) {
  metagame::MetagameTournamentCache& tournaments = TournamentsOf(hub);
  // Needs a tournament that the player has signed up for. The id is copied so that it stays valid
  // for the second call, whatever the first one changes in the cache.
  const std::string id = tournaments.SignedTournament()->Id();
  if (tournaments.ShouldShowTournamentDisqualificationTransition())
    tournaments.SeenTournamentDisqualificationTransition(id);
  // Tested separately from the disqualification, so one call can mark both.
  if (tournaments.ShouldShowTournamentQualificationTransition())
    tournaments.SeenTournamentQualificationTransition(id);
}

}  // namespace ui
