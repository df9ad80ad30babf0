/*
 * Creates the parts of the home screen and constructs their common base. CreateHomeParts hands the
 * same hub and home view to each part. Parts such as LeagueButton and MatchBags take their places
 * from that view while they are being constructed, so the view has to be ready first.
 */
#include "configuration/runtime_configuration.h"
#include "ui/screens/mainhub/home/champion.h"
#include "ui/screens/mainhub/home/champion_badge_button.h"
#include "ui/screens/mainhub/home/coins_piggy_bank_button.h"
#include "ui/screens/mainhub/home/event_tile.h"
#include "ui/screens/mainhub/home/free_bags.h"
#include "ui/screens/mainhub/home/free_rewards.h"
#include "ui/screens/mainhub/home/home_part.h"
#include "ui/screens/mainhub/home/league_button.h"
#include "ui/screens/mainhub/home/main_hub_widgets.h"
#include "ui/screens/mainhub/home/match_bags.h"
#include "ui/screens/mainhub/home/navigation_buttons.h"
#include "ui/screens/mainhub/home/offer_button.h"
#include "ui/screens/mainhub/home/piggy_bank_slider.h"
#include "ui/screens/mainhub/home/play_button.h"
#include "ui/screens/mainhub/home/play_event.h"
#include "ui/screens/mainhub/home/season_button.h"
#include "ui/screens/mainhub/home/tower_of_fortune_button.h"
#include "ui/screens/mainhub/home/trophy_road_button.h"
#include "ui/screens/tutorial/champion_badge_guide.h"
#include "ui/screens/tutorial/newcomer_guide.h"

namespace ui {

// The member pointer picks one float of the update frequency configuration, so the base class
// needn't know which part it belongs to. The remote configuration is read here, so it must be
// available before a part is created.
HomePart::HomePart(const HubRef& hub, float Updates::*frequency)
    : _hub(hub),
      _updates(hub->Services->Configuration->RemoteConfiguration().UpdateFrequencyConfiguration.*frequency) {}

// Every part of the home screen must be listed here.
HomeParts CreateHomeParts(const HubRef& hub, MainMenuView& home) {
  // Braced initializers run from left to right, so the parts are constructed in this order.
  // MainHubWidgets may switch off the places of LeagueButton, ChampionBadgeButton and
  // TowerOfFortuneButton. Those parts are created all the same, so their existence doesn't mean
  // that their tiles can be seen.
  return {
      core::Make<Champion>(hub, home),           core::Make<TrophyRoadButton>(hub, home),
      core::Make<PlayButton>(hub, home),         core::Make<MatchBags>(hub, home),
      core::Make<FreeBags>(hub, home),           core::Make<SeasonButton>(hub, home),
      core::Make<LeagueButton>(hub, home),       core::Make<ChampionBadgeButton>(hub, home),
      core::Make<NavigationButtons>(hub, home),  core::Make<MainHubWidgets>(hub, home),
      core::Make<PlayEvent>(hub, home),          core::Make<TowerOfFortuneButton>(hub, home),
      core::Make<FreeRewards>(hub, home),        core::Make<OfferButton>(hub, home),
      core::Make<PiggyBankSlider>(hub, home),    core::Make<CoinsPiggyBankButton>(hub, home),
      core::Make<EventTile>(hub, home),          core::Make<NewcomerGuide>(hub, home),
      core::Make<ChampionBadgeGuide>(hub, home),
  };
}

}  // namespace ui
