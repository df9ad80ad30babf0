#include "ui/screens/mainhub/home/academy_tile.h"

#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/screens/gacha/academy.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"

namespace ui {

using theme::Tone;

static const metagame::MetagameGachaCache& GachaOf(const HubRef& hub) {
  return *hub->Services->Caches->EventsCache->GachaCache();
}

GachaAcademyWidgetViewController::GachaAcademyWidgetViewController(const HubRef& hub, core::Transform& parent)
    : WidgetViewController(WidgetView::Create(parent, "Academy",
                                              {{{"ace_academy_title", &Tone::Violet, "tickets"},
                                                {"ace_academy_title", &Tone::Orange, "tickets"},
                                                {"ace_academy_title", &Tone::Green, "tickets"}}}),
                           parent),
      _hub(hub) {}

bool GachaAcademyWidgetViewController::IsEventVisible() const {
  const liveops::IRudaraAds& ads = *_hub->Services->Ads;
  return GachaOf(_hub).IsAvailable() &&
         _hub->Services->Configuration->RemoteConfiguration().GachaConfiguration.WidgetEnabled &&
         !ads.CanGetFreeStrings() && !ads.CanGetFreeCoins() && !ads.CanGetWidgetFreeReward();
}

WidgetState GachaAcademyWidgetViewController::GetEventState() const {
  const metagame::MetagameGachaCache& gacha = GachaOf(_hub);
  if (gacha.PlayerHasEnoughTicketsToPlay(*_hub->Services->Caches->PlayerTokensCache))
    return WidgetState::CanPlay;
  return gacha.IsOnFinal24Hours() ? WidgetState::Last24Hours : WidgetState::None;
}

int64_t GachaAcademyWidgetViewController::SecondsToEnd() const {
  return _hub ? GachaOf(_hub).SecondsToEnd() : 0;
}

void GachaAcademyWidgetViewController::OnClick() {
  OpenAcademy(core::Ref<ViewController>(_hub->Hub), _hub->Services).Forget();
}

void GachaAcademyWidgetViewController::Refresh() {
  const auto now = IsEventVisible() ? std::optional(GetEventState()) : std::nullopt;
  if (std::exchange(_hasShown, true) && now == _shown) return;
  _shown = now;
  PresentImplementation();
}

AcademyTile::AcademyTile(const HubRef& hub, MainMenuView& home)
    : HomePart(hub),
      _tile(core::Make<GachaAcademyWidgetViewController>(hub, home.Place(HomePlace::LeftOffer))) {
  RectTransform& tile = theme::RectOf(_tile->TView());
  tile.SetLocalScale(core::Vector3::One * 0.76f);
  tile.SetOffset({16, 0});
}

void AcademyTile::Present() {
  const auto& caches = *_hub->Services->Caches;
  Observe(
      caches.EventsCache->GachaCache()->AddCacheObserverCallback([this](const auto&) { _tile->Refresh(); }));
  Observe(caches.PlayerTokensCache->AddCacheObserverCallback([this](const auto&) { _tile->Refresh(); }));
}

}  // namespace ui
