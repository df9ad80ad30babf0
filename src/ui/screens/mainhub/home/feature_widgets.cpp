/*
 * Defines what each feature tile on the home screen shows and what opens when it is chosen.
 * FindFeatureWidget returns one row of the constant table kWidgets, and the caller calls that
 * row's function pointers with a HubContext. The functions work out state name, text, progress and
 * badge from the caches, the configuration or the home parts on each call; only the mock's random
 * number is kept. State name and text come from separate functions, so their conditions have to be
 * changed together. EvaluatePromotionAndDemotion supplies the league tile's badge and can also be
 * called on its own.
 */
#include "ui/screens/mainhub/home/feature_widgets.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/enumeration.h"
#include "engine/core/shared_random.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/mainhub/home/champion_badge_button.h"
#include "ui/screens/mainhub/home/league_button.h"
#include "ui/screens/mainhub/home/tower_of_fortune_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/popabarrel/main_menu.h"

namespace ui {

namespace {

constexpr int64_t kDay = 86400;

const metagame::MetagameCacheCollection& Caches(const HubContext& hub) { return *hub.Services->Caches; }
LocalizedString Words(std::string_view key) { return ToUpper(Localizer::Localize(key)); }
// Clamps before formatting, so a deadline that has just passed (say -3) reads as zero seconds
// instead of a negative time. LeagueText and the other countdown texts rely on this.
LocalizedString Time(int64_t seconds) {
  return LocalizedString(MetagameUtil::PrettyStringFromSeconds(std::max<int64_t>(seconds, 0)));
}

// Events that players enter with tickets

template <class Cache>
std::string EventState(const HubContext& hub, const Cache& event) {
  // Two independent conditions give four state names, from "active_without_tickets" to
  // "ending_soon_with_tickets". The tile's data must define a look under each of them.
  const bool hasTickets = event.PlayerHasEnoughTicketsToPlay(*Caches(hub).PlayerTokensCache);
  return std::string(event.IsOnFinal24Hours() ? "ending_soon" : "active") +
         (hasTickets ? "_with_tickets" : "_without_tickets");
}
template <class Cache>
LocalizedString EventText(const HubContext& hub, const Cache& event) {
  // The countdown wins over the ticket texts: in the final 24 hours the text no longer tells
  // whether the player has enough tickets, and only the state name from EventState does.
  if (event.IsOnFinal24Hours()) return Time(event.SecondsToEnd());
  return Words(event.PlayerHasEnoughTicketsToPlay(*Caches(hub).PlayerTokensCache) ? "play_now_normal_caps"
                                                                                  : "main_menu_play_button");
}
template <class Cache>
bool IsEventOpen(const HubContext& hub, const Cache& event) {
  // An event with exactly 0 seconds left still counts as open; it closes once the value turns
  // negative.
  return Caches(hub).EventsCache->UnlockedEvents() && event.IsAvailable() && event.SecondsToEnd() >= 0;
}

const metagame::MetagameGachaCache& Gacha(const HubContext& hub) {
  return *Caches(hub).EventsCache->GachaCache();
}
const metagame::MetagamePopABarrelCache& PopABarrel(const HubContext& hub) {
  return *Caches(hub).EventsCache->PopABarrelCache();
}

WidgetBadge PopABarrelBadge(const HubContext& hub) {
  const int32_t rewards = PopABarrel(hub).Instance()->PlayerProgression.QuantityRewardsToClaim();
  // With nothing to claim, the default badge has type None and no text; with 3 rewards the badge
  // reads "3".
  return rewards < 1 ? WidgetBadge() : WidgetBadge{BadgeType::NotificationText, std::to_string(rewards)};
}

// The champion badge, which collects gems from matches

const metagame::MetagameChampionBadgeCache& Badge(const HubContext& hub) {
  return *Caches(hub).ChampionBadgeCache;
}
const metagame::MetagamePiggyBankCache& PiggyBank(const HubContext& hub) {
  return *Caches(hub).PiggyBankCache;
}

// Shared by the champion badge and the piggy bank, so both tiles use the same three state names.
// isFull is tested first and wins if both flags are true.
std::string GemsState(bool isFull, bool isEnough) {
  return isFull     ? "active_with_max_gems"
         : isEnough ? "active_with_enough_gems"
                    : "active_without_enough_gems";
}
// CanBuyWithoutBeingFull takes precedence: if it is true, the "full" argument becomes false
// whatever CanBuyAndIsFull says. BadgeText tests in the same order, which keeps the look and the
// text in step.
std::string BadgeState(const HubContext& hub) {
  return GemsState(!Badge(hub).CanBuyWithoutBeingFull() && Badge(hub).CanBuyAndIsFull(),
                   Badge(hub).CanBuyWithoutBeingFull());
}
LocalizedString BadgeText(const HubContext& hub) {
  if (Badge(hub).CanBuyWithoutBeingFull()) return Words("bag_open");
  return Badge(hub).CanBuyAndIsFull() ? Time(Badge(hub).SecondsToExpire())
                                      : Words("champion_badge_popup_title");
}
// GetState is read once, so both comparisons see the same value. Anything but Full or
// PartiallyFull ends up as "active_without_enough_gems".
std::string BankState(const HubContext& hub) {
  const metagame::PiggyBankState state = PiggyBank(hub).GetState();
  return GemsState(state == metagame::PiggyBankState::Full, state == metagame::PiggyBankState::PartiallyFull);
}
LocalizedString BankText(const HubContext& hub) {
  // A full bank counts down to its expiry, so the player sees how long the gems can still be
  // bought. The switch has no default; Empty leaves it and gets the plain title below.
  switch (PiggyBank(hub).GetState()) {
    case metagame::PiggyBankState::Full: return Time(PiggyBank(hub).GetRemainingTimeToExpire());
    case metagame::PiggyBankState::PartiallyFull: return Words("get_now");
    case metagame::PiggyBankState::Empty: break;
  }
  return Words("piggy_bank");
}

// The league

std::string LeagueState(const HubContext& hub) {
  // Leagues that have numbered steps but may arrive without a number. They are mapped to step 1,
  // so "rookie" becomes "rookie1", while "rookie2" and "grandSlam" pass unchanged.
  static constexpr std::string_view firstOfSeveral[] = {"rookie", "junior", "challenger", "master"};
  static constexpr std::string_view known[] = {"rookie1",     "rookie2", "rookie3",     "junior1",
                                               "junior2",     "junior3", "challenger1", "challenger2",
                                               "challenger3", "master1", "master2",     "grandSlam"};
  std::string type = Caches(hub).LeagueCache->GetCurrentLeague().Type;
  if (std::ranges::find(firstOfSeveral, type) != std::end(firstOfSeveral)) type += "1";
  // A type that is not in the list falls back to "beginner", so the tile gets a state name from a
  // fixed set even for a league added later. A new league needs an entry in known to get its own
  // look.
  return std::ranges::find(known, type) == std::end(known) ? "beginner" : type;
}
LocalizedString LeagueText(const HubContext& hub) {
  const metagame::MetagamePlayerLeagueCache& league = *Caches(hub).LeagueCache;
  // The comparison is strict: with 86400 seconds left the league's name still shows, with 86399
  // the countdown starts.
  return league.LeagueSecondsLeft() < kDay ? Time(league.LeagueSecondsLeft())
                                           : Words(league.GetCurrentLeague().NameKey);
}
WidgetBadge LeagueBadge(const HubContext& hub) {
  // The ranking may be absent, and then there is no badge. The text stays empty in either case,
  // because the badge type alone carries the message.
  const auto& ranking = Caches(hub).LeagueCache->Ranking;
  return {ranking ? EvaluatePromotionAndDemotion(*ranking) : BadgeType::None, ""};
}

// The tower

std::string TowerState(const HubContext& hub) {
  // Indexed by the numeric value of TowerOfFortuneWidgetState, so the order must follow the enum.
  // The assertion below catches a missing or surplus entry but not two swapped ones.
  static constexpr const char* states[] = {"active_ticket", "continue", "active", "enter_ads"};
  static_assert(std::size(states) == core::MemberCount<TowerOfFortuneWidgetState>());
  return states[size_t(hub.Home->Part<TowerOfFortuneButton>().GetTowerOfFortuneWidgetState())];
}
LocalizedString TowerText(const HubContext& hub) {
  // Runs parallel to the states in TowerState: value 3, for example, pairs the look "enter_ads"
  // with the text "watch_ad". Change both arrays together.
  static constexpr const char* texts[] = {"play_now_normal_caps", "end_match_continue",
                                          "main_menu_play_button", "watch_ad"};
  static_assert(std::size(texts) == core::MemberCount<TowerOfFortuneWidgetState>());
  return Words(texts[size_t(hub.Home->Part<TowerOfFortuneButton>().GetTowerOfFortuneWidgetState())]);
}

// For trying out looks: one of three states, picked at random once per run of the program

int32_t MockNumber() {
  // The upper bound is exclusive, which gives 1, 2 or 3. The static is set on the first call and
  // then kept, so that state, text, progress and badge of the mock tile agree with each other.
  static const int32_t number = core::SharedRandom::Range(1, 4);
  return number;
}
std::string MockState(const HubContext&) {
  // Gives "mock", "mock2" or "mock3"; the first state has no number.
  return MockNumber() == 1 ? "mock" : "mock" + std::to_string(MockNumber());
}

// Turns a function that opens its feature at once into a task.
template <auto Open>
core::Task<> AtOnce(const HubContext& hub) {
  // Open is a template argument, not a captured value. Each use therefore yields an ordinary
  // function whose address fits FeatureWidget::Open, which a capturing lambda could not provide.
  Open(hub);
  return core::Task<>::Completed();
}

// Each row follows the field order of FeatureWidget, and trailing functions that are left out stay
// null. The league has a badge but no progress, so it needs an explicit nullptr in between to keep
// LeagueBadge in the right field.
constexpr FeatureWidget kWidgets[] = {
    {"champion_badge", [](const HubContext& hub) { return Badge(hub).IsActive(); }, BadgeState, BadgeText,
     AtOnce<[](const HubContext& hub) { hub.Home->Part<ChampionBadgeButton>().OpenChampionBadgeView(); }>,
     [](const HubContext& hub) { return Badge(hub).Progression(); }},
    {"league",
     [](const HubContext& hub) { return hub.Services->Configuration->FeatureToggle.IsLeagueWidgetVisible; },
     LeagueState, LeagueText,
     AtOnce<[](const HubContext& hub) { hub.Home->Part<LeagueButton>().ClickedOnLeague(); }>, nullptr,
     LeagueBadge},
    {"pop_a_barrel", [](const HubContext& hub) { return IsEventOpen(hub, PopABarrel(hub)); },
     [](const HubContext& hub) { return EventState(hub, PopABarrel(hub)); },
     [](const HubContext& hub) { return EventText(hub, PopABarrel(hub)); },
     [](const HubContext& hub) { return OpenPopABarrel(core::Ref<ViewController>(hub.Hub), hub.Services); },
     [](const HubContext& hub) {
       return PopABarrel(hub).Instance()->PlayerProgression.ProgressionOnCurrentLevel();
     },
     PopABarrelBadge},
    {"toweroffortune",
     [](const HubContext& hub) {
       // The configuration switch comes first; if it is off, the provider is not asked for an
       // active instance.
       return hub.Services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration.Enabled &&
              hub.Services->Providers->TowerOfFortune->HasActiveInstance(hub.Services->Clock->Now());
     },
     TowerState, TowerText, AtOnce<[](const HubContext& hub) {
       hub.Home->Part<TowerOfFortuneButton>().TryOpenTowerOfFortunePopup();
     }>},
    {"gacha", [](const HubContext& hub) { return IsEventOpen(hub, Gacha(hub)); },
     [](const HubContext& hub) { return EventState(hub, Gacha(hub)); },
     [](const HubContext& hub) { return EventText(hub, Gacha(hub)); },
     [](const HubContext& hub) { return OpenAcademy(core::Ref<ViewController>(hub.Hub), hub.Services); },
     [](const HubContext& hub) { return Gacha(hub).GachaInstance()->CurrentProgress(); }},
    {"piggybank", [](const HubContext& hub) { return PiggyBank(hub).ShouldDisplayPiggyBank(); }, BankState,
     BankText, AtOnce<[](const HubContext& hub) { ShowPiggyBankOffer(hub, "Menu", {}); }>,
     [](const HubContext& hub) { return PiggyBank(hub).GetFillRate(); }},
    {"mock", [](const HubContext&) { return true; }, MockState,
     [](const HubContext& hub) { return LocalizedString(MockState(hub)); }, AtOnce<[](const HubContext&) {}>,
     [](const HubContext&) { return float(MockNumber()) / 3; },
     [](const HubContext&) {
       // Number 1 shows a third of the progress bar and no badge, number 2 two thirds and the
       // badge "2", number 3 a full bar and the badge "3".
       return MockNumber() == 1 ? WidgetBadge()
                                : WidgetBadge{BadgeType::NotificationText, std::to_string(MockNumber())};
     }},
};

}  // namespace

// Names must match exactly, including case. The returned reference points into the constant table
// and stays valid for the whole run, so callers may keep it.
const FeatureWidget& FindFeatureWidget(std::string_view name) {
  const auto found = std::ranges::find(kWidgets, name, &FeatureWidget::Name);
  if (found == std::end(kWidgets)) throw core::Argument("Feature widget " + std::string(name) + " not found");
  return *found;
}

// Counts places from both ends of Entries, which must be sorted from best to worst. With 10
// entries, Promotion 3 and Demotion 2, the third entry has 2 before it and is promoted, the ninth
// has after = 2 and is demoted, and the eighth has after = 3 and gets None.
BadgeType EvaluatePromotionAndDemotion(const metagame::LeagueRanking& ranking) {
  const auto player = std::ranges::find(ranking.Entries, true, &metagame::LeaguePlayerEntry::IsPlayer);
  if (player == ranking.Entries.end()) return BadgeType::None;
  // before leaves the player out and after includes them, which is why one test below uses < and
  // the other <=.
  const auto before = player - ranking.Entries.begin(), after = ranking.Entries.end() - player;
  // Promotion is tested first, so it wins in a ranking so short that both zones cover the player.
  if (before < ranking.Promotion) return BadgeType::Promotion;
  return after <= ranking.Demotion ? BadgeType::Demotion : BadgeType::None;
}

}  // namespace ui
