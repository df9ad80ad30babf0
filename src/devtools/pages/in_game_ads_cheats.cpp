/*
 * Builds a page of options that edit the debug settings for in-game ads and trigger ad events by
 * hand. An edit to a setting changes _settings and stores it at once, while "Apply" restarts the
 * session as a separate step. The channel chosen for the simulated event lives in _eventChannel
 * and isn't stored with the settings.
 */
#include "devtools/pages/cheat_pages.h"
#include "engine/core/scene.h"
#include "foundation/client/events/scriptable_event.h"

namespace devtools {

using configuration::InGameAdsDebug;
using configuration::InGameAdsSdks;
using presentation::GadsmeAdChannels;
using presentation::GadsmePlacement;
using presentation::GadsmeSDK;

// Pretends that the library has no ads for video boards, which then show a picture instead.
static void SimulateNoVideoAds(GadsmeAdChannels channel) {
  // NoChannel works as a wildcard here: it reaches the video boards of all channels, while another
  // value reaches just the video boards whose adChannelNumber equals it. Boards without video are
  // skipped in both cases.
  for (const GadsmePlacement* board : core::Scene::FindAll<GadsmePlacement>())
    if (board->isVideo && (channel == GadsmeAdChannels::NoChannel || channel == board->adChannelNumber))
      GadsmeSDK::PlacementNoAdEvent(*board);
}

InGameAdsCheats::InGameAdsCheats(DeveloperSession& session) {
  const Category ads{"In Game Ads"}, gadsme{"Gadsme", 1};
  // Makes a setter from a pointer to a bool member, so that switches share the same write and
  // store. The inner lambda copies the member pointer because it runs long after this constructor
  // has returned.
  const auto stored = [this](bool InGameAdsDebug::*value) {
    return [this, value](bool on) {
      _settings.*value = on;
      _settings.Store();
    };
  };
  _page = Add({"In-game ads",
               {Switch(
                    "Override Remote Configs", ads, [this] { return _settings.OverrideInGameAdsSDK; },
                    stored(&InGameAdsDebug::OverrideInGameAdsSDK)),
                Choice(
                    "Override SDK", ads, core::Members<InGameAdsSdks>(),
                    [this] { return int64_t(_settings.OverrideSDK); },
                    [this](int64_t sdk) {
                      _settings.OverrideSDK = InGameAdsSdks(sdk);
                      _settings.Store();
                    }),
                Line(
                    "Override Tours", ads, [this] { return _settings.GetTours(); },
                    [this](const std::string& tours) {
                      _settings.SetTours(tours);
                      _settings.Store();
                    }),
                Action("Apply", ads, [&session] { session.Restart(); }),
                Action("Request in game ads refresh", ads,
                       [] { foundation::ScriptableEventInstance("ResyncInGameAdsEvent").Instance->Raise(); }),
                Switch(
                    "Debug Gadsme Placements", gadsme, [this] { return _settings.DebugGadsme; },
                    stored(&InGameAdsDebug::DebugGadsme)),
                Choice("EventChannel", gadsme, &_eventChannel),
                Action("Send PlacementNoAdEvent for Videos", gadsme,
                       [this] { SimulateNoVideoAds(_eventChannel); })}});
}

}  // namespace devtools
