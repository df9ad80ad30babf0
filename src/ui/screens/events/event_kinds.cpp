/*
 * Describes each kind of event in one table row and answers questions about a running event. A row
 * joins the card's texts, colours and picture with a test for availability and a way to open the
 * event, so code that finds a row through EventKind::Of needs no switch over the types. The
 * picture functions draw into the place they are given and read the event caches through the hub.
 * EventCountdown, EventMessage and IsEntryOver derive what a card should say from the same caches
 * and the event's own times, and change nothing.
 */
#include "ui/screens/events/event_kinds.h"

#include "engine/core/task.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/bossmode/boss_mode_assets.h"
#include "ui/screens/bossmode/main_menu.h"
#include "ui/screens/bullseye/main_menu.h"
#include "ui/screens/events/blitz.h"
#include "ui/screens/events/event_teaser.h"
#include "ui/screens/events/event_ticket_count.h"
#include "ui/screens/freekick/main_menu.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/gacha/featured_characters.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/popabarrel/main_menu.h"
#include "ui/screens/tournament/event_card_look.h"
#include "ui/screens/tournament/tournament.h"

namespace ui {

using configuration::MetagameEventType;
using metagame::MetagameEventsCache;
using theme::Tone;

namespace {

// Each prop gives a sprite, its position, the side of its square and its turn about the z axis.
// Opposite signs lean opposite ways, as with the two lower barrels at 6 and -6.
void AddProps(RectTransform& place,
              std::initializer_list<std::tuple<const char*, core::Vector2, float, float>> props) {
  for (const auto& [sprite, at, size, turn] : props)
    theme::Place(theme::CreateIcon(place, sprite), at, {size, size})
        .GetTransform()
        .SetLocalRotation(core::Quaternion::Euler({0, 0, turn}));
}

// DressTournamentCard and DressBossModeCard add their event's own picture.
void AddNoPicture(RectTransform&, const HubContext&) {}
void AddBullseyePicture(RectTransform& place, const HubContext&) {
  AddProps(place, {{"target", {10, 6}, 330, 8}});
}
// Shows the champions whose shards can be won.
void AddGachaPicture(RectTransform& place, const HubContext& hub) {
  const metagame::MetagameGachaCache& gacha = *hub.Services->Caches->EventsCache->GachaCache();
  // Without a running instance or a valid character the champions are left out, but the ticket
  // count below is still added.
  if (gacha.GachaInstance() && gacha.GachaInstance()->CurrentLevel().HasValidCharacter()) {
    auto& champions = GachaFeaturedCharactersView::Create(place);
    constexpr core::Vector2 size = GachaFeaturedCharactersView::Size;
    constexpr float scale = 0.335f;
    // The offset is half the scaled height, which rests the lower edge on the bottom of the
    // picture. A view 1000 high would shrink to 335 and have its centre at 167.5.
    theme::Pin(champions, {0.5f, 0}, {0, size.y * scale / 2}, size)
        .GetTransform()
        .SetLocalScale(core::Vector3::One * scale);
    champions.SetFeaturedCharacters(hub.Services, gacha.GachaInstance()->CurrentLevel());
  }
  EventTicketCountView::Create(place, hub.Services, gacha.TokenKind(), "ticket");
}
void AddBarrelPicture(RectTransform& place, const HubContext& hub) {
  AddProps(place,
           {{"barrel", {-86, -40}, 220, 6}, {"barrel", {92, -40}, 220, -6}, {"barrel", {4, 58}, 230, -14}});
  const auto& barrels = *hub.Services->Caches->EventsCache->PopABarrelCache();
  EventTicketCountView::Create(place, hub.Services, barrels.TokenKind(), "orange_ticket");
}
void AddBlitzPicture(RectTransform& place, const HubContext&) {
  AddProps(place, {{"bolt", {0, 0}, 340, -8}, {"ball", {84, -76}, 150, 0}});
}
void AddFreeKickPicture(RectTransform& place, const HubContext& hub) {
  AddProps(place, {{"football", {10, 4}, 310, 14}});
  const auto& freeKick = *hub.Services->Caches->EventsCache->FreeKickCache();
  // The table lists this event when it is merely viewable, so the card can appear while the event
  // is unavailable, and then shows no tickets.
  if (freeKick.IsAvailable())
    EventTicketCountView::Create(place, hub.Services, freeKick.TokenKind(), "green_ticket");
}

// A player who hasn't unlocked the bullseye still gets a screen: a teaser set up with the tour
// that is required.
ViewController::Pointer CreateBullseyeScreen(const HubRef& hub) {
  const metagame::MetagameBullseyeCache& bullseye = *hub->Services->Caches->EventsCache->BullseyeCache();
  if (bullseye.UnlockedBullseye()) return core::Make<BullseyeMainMenuViewController>(hub);
  const auto teaser = core::Make<EventTeaserViewController>(hub->Services);
  teaser->SetUpEventsLocked(bullseye.MinBullseyeTour());
  return teaser;
}

core::Task<> OpenGacha(HubRef hub, EventKind::Event) {
  return OpenAcademy(core::Ref<ViewController>(hub->Hub), hub->Services);
}
core::Task<> OpenBarrels(HubRef hub, EventKind::Event) {
  return OpenPopABarrel(core::Ref<ViewController>(hub->Hub), hub->Services);
}
// Presents its screen at once, so there is nothing to wait for. The completed task only satisfies
// the signature that all openers in the table share.
core::Task<> OpenFootball(HubRef hub, EventKind::Event) {
  OpenFreeKick(*hub->Hub, hub->Services);
  return core::Task<>::Completed();
}
core::Task<> OpenBossMode(HubRef hub, EventKind::Event) {
  hub->Hub->PresentViewController(CreateBossModeMainViewController(hub));
  return core::Task<>::Completed();
}

// Has to be a constant with static storage, because the constexpr table below stores its address.
constexpr Tone kBoss{theme::Rgb(0xFF9A5A), theme::Rgb(0xA8321E), theme::Rgb(0x5A1208), theme::Rgb(0x4A0E08)};

// The values are positional, so their order must match the fields of EventKind. After the
// availability test comes a function that creates a screen, then one that opens the event by
// itself, and each row sets exactly one of the two. The last two places are optional hooks to
// prepare the event and to dress its card; boss mode passes nullptr for the first in order to
// reach the second. The lambdas capture nothing, which lets them convert to plain function
// pointers.
constexpr EventKind kKinds[] = {
    {MetagameEventType::Tournament, "default_tournament", "event_tournament_description", &Tone::Violet,
     AddNoPicture, [](const MetagameEventsCache& events) { return events.TournamentCache()->IsAvailable(); },
     CreateTournamentViewController, nullptr, PrepareTournament, DressTournamentCard},
    {MetagameEventType::Bullseye, "Super Bullseye", "event_bullseye_description", &Tone::Red,
     AddBullseyePicture,
     [](const MetagameEventsCache& events) { return events.BullseyeCache()->IsAvailable(); },
     CreateBullseyeScreen, nullptr},
    {MetagameEventType::Gacha, "ace_academy_title", "event_gacha_description", &Tone::Blue, AddGachaPicture,
     [](const MetagameEventsCache& events) { return events.GachaCache()->IsAvailable(); }, nullptr,
     OpenGacha},
    {MetagameEventType::PopABarrel, "Pop-a-Barrel", "event_pop_a_barrel_description", &Tone::Orange,
     AddBarrelPicture,
     [](const MetagameEventsCache& events) { return events.PopABarrelCache()->IsAvailable(); }, nullptr,
     OpenBarrels},
    {MetagameEventType::Blitz, "Tournament Blitz", "event_blitz_description", &Tone::Epic, AddBlitzPicture,
     [](const MetagameEventsCache& events) { return events.BlitzCache()->IsAvailable(); }, nullptr,
     OpenBlitz},
    {MetagameEventType::FreeKick, "free_kick_event_name", "event_free_kick_description", &Tone::Stamina,
     AddFreeKickPicture,
     [](const MetagameEventsCache& events) { return events.FreeKickCache()->IsViewable(); }, nullptr,
     OpenFootball},
    {MetagameEventType::BossMode, "boss_mode_event_name", "event_boss_mode_description", &kBoss, AddNoPicture,
     [](const MetagameEventsCache& events) { return events.BossModeCache()->IsAvailable(); }, nullptr,
     OpenBossMode, nullptr, DressBossModeCard},
};

}  // namespace

// Returns a pointer into the constant table, which stays valid for the whole run and must not be
// deleted. A type without a row gives nullptr, so callers have to test for it.
const EventKind* EventKind::Of(MetagameEventType type) {
  const auto* const kind = std::ranges::find(kKinds, type, &EventKind::Type);
  return kind == std::end(kKinds) ? nullptr : kind;
}

// An available bullseye counts down by its cache's own time. Before or after that, and for the
// other kinds, the event's own countdown applies.
int64_t EventCountdown(const MetagameEventsCache& events, const metagame::EventItem& event) {
  const bool isBullseye = event.Type == MetagameEventType::Bullseye && events.BullseyeCache()->IsAvailable();
  return isBullseye ? events.BullseyeCache()->TimeLeft() : event.CountdownTo();
}

// The first matching case wins, so the order matters; an empty result means there is no message.
// An upcoming event never has one, which is why that test comes first.
std::optional<LocalizedString> EventMessage(const MetagameEventsCache& events,
                                            const metagame::EventItem& event) {
  if (event.Upcoming()) return std::nullopt;
  if (event.Type == MetagameEventType::Bullseye && !events.BullseyeCache()->IsAvailable())
    return Localizer::Localize("bullseye_is_over");
  if (event.Type != MetagameEventType::Tournament) return std::nullopt;
  const metagame::MetagameTournamentCache& tournaments = *events.TournamentCache();
  // A player who is already signed up doesn't get the locked message, even if tournaments count as
  // locked for them.
  if (!tournaments.UnlockedTournaments() && !tournaments.SignedTournament())
    return Localizer::Localize("tournaments_locked_message", {tournaments.MinTournamentTour().TourNumber});
  // Comes before the test for the end, so that a finished tournament with rewards waiting asks the
  // player to claim them instead of offering the results.
  if (tournaments.ShouldShowTournamentRewardsTransition()) return Localizer::Localize("tournaments_claim");
  if (event.TimeToEnd() == 0) return Localizer::Localize("tournaments_view_results");
  return IsEntryOver(events, event) ? std::optional(Localizer::Localize("tournaments_entry_over"))
                                    : std::nullopt;
}

// True for a tournament that is still running but no longer takes this player: with an hour left,
// subscription closed and no sign-up, entry is over. If the player had signed up, it would be
// false. Locked tournaments and waiting rewards also give false, as EventMessage has messages of
// their own for them. The first line repeats tests made there because this function can also be
// called by itself.
bool IsEntryOver(const MetagameEventsCache& events, const metagame::EventItem& event) {
  if (event.Type != MetagameEventType::Tournament || event.Upcoming() || event.TimeToEnd() == 0) return false;
  const metagame::MetagameTournamentCache& tournaments = *events.TournamentCache();
  return tournaments.UnlockedTournaments() && !tournaments.ShouldShowTournamentRewardsTransition() &&
         !event.CanSubscribe() && !tournaments.SignedTournament();
}

}  // namespace ui
