#include "ui/screens/tournament/event_card_look.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/events/event_card.h"
#include "ui/screens/tournament/tournament_assets.h"

namespace ui {

void DressTournamentCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event) {
  const metagame::Tournament* const tournament =
      hub.Services->Caches->EventsCache->TournamentCache()->GetTournament(event.Id);
  if (!tournament) return;
  card.Own(LoadTournamentAssets(hub.Services, tournament->CustomizationAsset)
               ->ApplyToCallback([&card, name = Localizer::Localize(tournament->NameKey)](const auto& look) {
                 if (look) card.SetLook(name, Fill::Of(look->BackgroundGradient));
               }));
}

}  // namespace ui
