#include "ui/screens/mainhub/home/event_tile.h"

#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"

namespace ui {

using theme::Tone;

namespace {

template <class Cache>
TicketEvent Read(const HubContext& hub, const Cache& event) {
  return {event.IsAvailable(), event.PlayerHasEnoughTicketsToPlay(*hub.Services->Caches->PlayerTokensCache),
          event.IsOnFinal24Hours(), event.SecondsToEnd()};
}

TicketEvent ReadAcademy(const HubContext& hub) {
  TicketEvent academy = Read(hub, *hub.Services->Caches->EventsCache->GachaCache());
  academy.IsAvailable &= hub.Services->Configuration->RemoteConfiguration().GachaConfiguration.WidgetEnabled;
  return academy;
}
TicketEvent ReadPopABarrel(const HubContext& hub) {
  const metagame::MetagameEventsCache& events = *hub.Services->Caches->EventsCache;
  TicketEvent barrels = Read(hub, *events.PopABarrelCache());
  barrels.IsAvailable &= events.UnlockedEvents() && !events.GachaCache()->IsAvailable();
  return barrels;
}

constexpr TicketEventWidgetViewController::Kind kKinds[] = {
    {"Academy", "ace_academy_title", "tickets", ReadAcademy},
    {"PopABarrel", "Pop-a-Barrel", "barrel", ReadPopABarrel},
};

}  // namespace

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
  const liveops::IRudaraAds& ads = *_hub->Services->Ads;
  return _kind.Read(*_hub).IsAvailable && !ads.CanGetFreeStrings() && !ads.CanGetFreeCoins() &&
         !ads.CanGetWidgetFreeReward();
}

WidgetState TicketEventWidgetViewController::GetEventState() const {
  const TicketEvent event = _kind.Read(*_hub);
  if (event.HasTickets) return WidgetState::CanPlay;
  return event.IsOnFinal24Hours ? WidgetState::Last24Hours : WidgetState::None;
}

int64_t TicketEventWidgetViewController::SecondsToEnd() const {
  return _hub ? _kind.Read(*_hub).SecondsToEnd : 0;
}

void TicketEventWidgetViewController::OnClick() { _hub->Hub->Show(MainHubTab::Events); }

void TicketEventWidgetViewController::Refresh() {
  const auto now = IsEventVisible() ? std::optional(GetEventState()) : std::nullopt;
  if (std::exchange(_hasShown, true) && now == _shown) return;
  _shown = now;
  PresentImplementation();
}

EventTile::EventTile(const HubRef& hub, MainMenuView& home) : HomePart(hub) {
  if (hub->Services->Configuration->RemoteConfiguration().MainMenuWidgets.Enabled)
    return;  // which has them, too
  for (const auto& kind : kKinds) {
    const auto& tile = _tiles.emplace_back(
        core::Make<TicketEventWidgetViewController>(hub, home.Place(HomePlace::LeftOffer), kind));
    RectTransform& rect = theme::RectOf(tile->TView());
    rect.SetLocalScale(core::Vector3::One * 0.76f);
    rect.GetObject().Get<Image>()->surface.radii = {0, 32, 0, 32};  // it comes out of the screen's edge
    rect.SetAnchors({0, 0.5f}, {0, 0.5f});
    rect.SetPivot({0, 0.5f});
    rect.SetOffset({});
  }
}

void EventTile::Update() {
  for (const auto& tile : _tiles) tile->Refresh();
}

void EventTile::Present() {
  const auto& caches = *_hub->Services->Caches;
  Observe(caches.EventsCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
  Observe(caches.PlayerTokensCache->AddCacheObserverCallback([this](const auto&) { Update(); }));
}

}  // namespace ui
