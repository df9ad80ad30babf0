/*
 * Fills one place at the screen's left edge with a tile for a ticket event or, if none is shown,
 * for news. The read functions turn each event's cache into a TicketEvent, and the controllers
 * derive visibility, look and time left from it. EventTile refreshes the event tiles first on each
 * update and then tells the news tile whether there is room. Free rewards hide all of these tiles.
 */
#include "ui/screens/mainhub/home/event_tile.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/inbox/inbox_hub.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"

namespace ui {

using theme::Tone;

namespace {

// Works for any event cache that offers these four methods. The player's tokens live in a cache of
// their own, so the event needs it to judge whether there are enough tickets.
template <class Cache>
TicketEvent Read(const HubContext& hub, const Cache& event) {
  return {event.IsAvailable(), event.PlayerHasEnoughTicketsToPlay(*hub.Services->Caches->PlayerTokensCache),
          event.IsOnFinal24Hours(), event.SecondsToEnd()};
}

TicketEvent ReadAcademy(const HubContext& hub) {
  TicketEvent academy = Read(hub, *hub.Services->Caches->EventsCache->GachaCache());
  // The switch can only take availability away; tickets and times are still those of the event.
  academy.IsAvailable &= hub.Services->Configuration->RemoteConfiguration().GachaConfiguration.WidgetEnabled;
  return academy;
}
TicketEvent ReadPopABarrel(const HubContext& hub) {
  const metagame::MetagameEventsCache& events = *hub.Services->Caches->EventsCache;
  TicketEvent barrels = Read(hub, *events.PopABarrelCache());
  // Pop-a-Barrel requires that the academy is closed, so at most one of the two events is
  // available and their tiles can share one spot.
  barrels.IsAvailable &= events.UnlockedEvents() && !events.GachaCache()->IsAvailable();
  return barrels;
}

// Free rewards share the place with these tiles, and come first.
bool HasFreeRewards(const HubContext& hub) {
  const liveops::IRudaraAds& ads = *hub.Services->Ads;
  return ads.CanGetFreeStrings() || ads.CanGetFreeCoins() || ads.CanGetWidgetFreeReward();
}

// The pivot and both anchors are at the middle of the left edge, so the tile shrinks towards the
// edge and stays attached to it. Tiles placed here lie on top of each other, and their visibility
// rules must keep them from showing together.
void PutAtEdge(WidgetView& tile) {
  RectTransform& rect = theme::RectOf(tile);
  rect.SetLocalScale(core::Vector3::One * 0.76f);
  rect.GetObject().Get<Image>()->surface.radii = {0, 32, 0, 32};  // straight at the screen's edge
  rect.SetAnchors({0, 0.5f}, {0, 0.5f});
  rect.SetPivot({0, 0.5f});
  rect.SetOffset({});
}

// The controllers keep references to these entries, so the table has to live as long as they do.
constexpr TicketEventWidgetViewController::Kind kKinds[] = {
    {"Academy", "ace_academy_title", "tickets", ReadAcademy},
    {"PopABarrel", "Pop-a-Barrel", "barrel", ReadPopABarrel},
};

}  // namespace

// The title and icon are the same in all three looks, and only the tone tells the states apart.
TicketEventWidgetViewController::TicketEventWidgetViewController(const HubRef& hub, core::Transform& parent,
                                                                 const Kind& kind)
    : WidgetViewController(WidgetView::Create(parent, kind.Name,
                                              {{{kind.TitleKey, &Tone::Violet, kind.Icon},
                                                {kind.TitleKey, &Tone::Orange, kind.Icon},
                                                {kind.TitleKey, &Tone::Green, kind.Icon}}}),
                           parent),
      _hub(hub),
      _kind(kind) {}

bool TicketEventWidgetViewController::IsEventVisible() const {
  return _kind.Read(*_hub).IsAvailable && !HasFreeRewards(*_hub);
}

WidgetState TicketEventWidgetViewController::GetEventState() const {
  const TicketEvent event = _kind.Read(*_hub);
  // Tickets come first: an event in its last 24 hours is still shown as playable if the player has
  // enough of them.
  if (event.HasTickets) return WidgetState::CanPlay;
  return event.IsOnFinal24Hours ? WidgetState::Last24Hours : WidgetState::None;
}

int64_t TicketEventWidgetViewController::SecondsToEnd() const {
  return _hub ? _kind.Read(*_hub).SecondsToEnd : 0;
}

void TicketEventWidgetViewController::OnClick() { _hub->Hub->Show(MainHubTab::Events); }

// Cheap enough for each frame, because the view is presented again only when the visibility or the
// state differs from what was shown last.
void TicketEventWidgetViewController::Refresh() {
  const auto now = IsEventVisible() ? std::optional(GetEventState()) : std::nullopt;
  // The timer is set before the early return, as the time changes while the state stays the same.
  if (now) TView().SetTimer(SecondsToEnd());
  // An empty state means hidden, which is also the initial value of _shown. The flag lets the
  // first call through regardless, so a tile that starts out hidden is still presented once.
  if (std::exchange(_hasShown, true) && now == _shown) return;
  // Must be read before _shown is overwritten. The exit transition is for a visible tile whose
  // time has run out; one that is hidden with time left, for example by a free reward, is simply
  // presented again.
  const bool hasEnded = _shown && !now && SecondsToEnd() <= 0;
  _shown = now;
  hasEnded ? TView().TransitionExit() : PresentImplementation();
}

WhatsNewNotificationButtonViewController::WhatsNewNotificationButtonViewController(const HubRef& hub,
                                                                                   core::Transform& parent)
    : WidgetViewController(WidgetView::Create(parent, "WhatsNew", {{{"news", &Tone::Blue, "mail"}, {}, {}}}),
                           parent),
      _hub(hub) {
  // Matches the initial value of _isShown, so Refresh does nothing until the news may first be
  // seen.
  TView().GetObject().SetActive(false);
}

static const configuration::WhatsNewNotificationConfiguration& NewsOf(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration().WhatsNewNotificationConfiguration;
}

// All conditions must hold. The match count is inclusive, so with a minimum of 10 the news appears
// from the tenth match on.
bool WhatsNewNotificationButtonViewController::IsEventVisible() const {
  const auto& news = NewsOf(*_hub);
  return news.Enabled && _hasRoom && !HasFreeRewards(*_hub) &&
         _hub->Services->Caches->PlayerCache->TotalMatches() >= news.MinMatchesToShow;
}

void WhatsNewNotificationButtonViewController::Refresh(bool hasRoom) {
  // Has to be stored first, because IsEventVisible reads it on the next line.
  _hasRoom = hasRoom;
  if (IsEventVisible() != _isShown) PresentImplementation();
}

void WhatsNewNotificationButtonViewController::Present() {
  // Remembers the outcome for the comparison in Refresh, which presents only on a change. Without
  // that, a visible tile would send its report on every frame.
  _isShown = IsEventVisible();
  TView().GetObject().SetActive(_isShown);
  if (_isShown) _hub->Services->Analytics->SendWhatsNewNotificationButtonShown(NewsOf(*_hub).Path);
}

void WhatsNewNotificationButtonViewController::OnClick() {
  const std::string& path = NewsOf(*_hub).Path;
  _hub->Services->Analytics->SendWhatsNewNotificationButtonPressed(path);
  _hub->Hub->PresentViewController(CreateInboxHubViewController(_hub, InboxTab::News, path));
}

EventTile::EventTile(const HubRef& hub, MainMenuView& home) : HomePart(hub) {
  // Leaves the list of tiles empty and the news tile null, so Update has nothing to do and must
  // check the pointer.
  if (hub->Services->Configuration->RemoteConfiguration().MainMenuWidgets.Enabled)
    return;  // the widgets show these events, too
  RectTransform& place = home.Place(HomePlace::LeftOffer);
  for (const auto& kind : kKinds)
    PutAtEdge(_tiles.emplace_back(core::Make<TicketEventWidgetViewController>(hub, place, kind))->TView());
  _whatsNew = core::Make<WhatsNewNotificationButtonViewController>(hub, place);
  PutAtEdge(_whatsNew->TView());
}

void EventTile::Update() {
  // The event tiles go first, since the news tile's room depends on their fresh IsShown.
  for (const auto& tile : _tiles) tile->Refresh();
  if (_whatsNew)
    _whatsNew->Refresh(std::ranges::none_of(_tiles, [](const auto& tile) { return tile->IsShown(); }));
}

// The observers run the same update as each frame does, so changes to events or tokens show at
// once.
void EventTile::Present() {
  const auto& caches = *_hub->Services->Caches;
  Observe(caches.EventsCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
  Observe(caches.PlayerTokensCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
}

}  // namespace ui
