/*
 * Builds a row of advertising boards and shows each one's frame according to what the ad service
 * reports. Create makes a place, a hidden frame and a placement for each channel; Awake subscribes
 * to the service's events and to two game events. The handlers find a frame by its placement's
 * channel in _props, so each channel that reports must have been entered there by Create.
 */
#include "presentation/boards/gadsme_court_ads.h"

#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "foundation/client/events/scriptable_event.h"

namespace presentation {

using core::SceneObject;
using Ads = GadsmeInGameCourtAdsImplementation;

static std::shared_ptr<render::Mesh> BoardFrame() {
  constexpr core::Vector2 board = GadsmePlacement::kSize;
  constexpr float border = 0.07f;
  render::Solids solids;
  const auto metal = render::Paint::Hex("8FB0EE", "5C7FC8", "2C4A94");
  solids.Box({0, 0, 0.06f}, {board.x + 2 * border, board.y + 2 * border, 0.08f}, metal);
  // Two legs, reaching 0.2 down from the lower edge of the board.
  for (const float x : {-1.5f, 1.5f})
    solids.Box({x, -board.y / 2 - 0.1f, 0.06f}, {0.12f, 0.2f, 0.08f}, metal);
  return std::make_shared<render::Mesh>(solids.Take("BoardFrame"));
}

Ads& GadsmeInGameCourtAdsImplementation::Create(core::Transform& parent) {
  // The mesh and the material are built once and shared by all frames, in later calls as well.
  static const auto frame = BoardFrame();
  static const auto metal = std::make_shared<render::Material>();
  constexpr int32_t channels = 11, middle = 6;
  constexpr float every = 4.62f, height = 0.9f, beforeWall = 19.8f;
  SceneObject& object = SceneObject::Create("Gadsme", &parent);
  auto& boards = object.Add<Ads>();
  for (int32_t i = 1; i <= channels; ++i) {
    const auto channel = GadsmeAdChannels(i);
    SceneObject& place = SceneObject::Create(std::string(core::Name(channel)), &object.GetTransform());
    // Channel 6 stands at x = 0, so channel 1 is at 4.62 * -5 = -23.1 and channel 11 at 23.1.
    place.GetTransform().SetLocalPosition({every * float(i - middle), height, beforeWall});
    SceneObject& props = SceneObject::Create("Frame", &place.GetTransform());
    props.Add<render::MeshFilter>(frame);
    props.Add<render::MeshRenderer>(metal).castShadows = false;
    props.SetActive(false);
    boards._props[channel] = &props;
    const auto add = [&](bool isVideo) {
      SceneObject& board = GadsmePlacement::Create(place.GetTransform(), channel, isVideo).GetObject();
      // The last value is true only for picture boards outside the middle; both placements of the
      // middle channel get false.
      boards._placements.push_back({&board, isVideo, !isVideo && i != middle});
    };
    add(false);
    // The middle channel has a picture and a video at the same place, and they share one frame.
    if (i == middle) add(true);
  }
  return boards;
}

void GadsmeInGameCourtAdsImplementation::Awake() {
  GadsmeSDK::PlacementLoadedEvent.Add<&Ads::OnPlacementLoaded>(this);
  GadsmeSDK::PlacementNoAdEvent.Add<&Ads::OnPlacementNoAd>(this);
  GadsmeSDK::ImpressionEvent.Add<&Ads::OnImpression>(this);
  foundation::ListenTo<>(GetObject(), "ResyncInGameAdsEvent").Add<&Ads::OnRequestNewAds>(this);
  foundation::ListenTo<render::Camera*>(GetObject(), "SwitchCameraEvent").Add<&Ads::OnSwitchCamera>(this);
}

void GadsmeInGameCourtAdsImplementation::OnPlacementLoaded(const GadsmePlacement& placement) {
  // at() throws for a channel without a frame.
  _props.at(placement.adChannelNumber)->SetActive(true);
}

void GadsmeInGameCourtAdsImplementation::OnPlacementNoAd(const GadsmePlacement& placement) {
  _props.at(placement.adChannelNumber)->SetActive(false);
  if (placement.isVideo)  // without a video, the middle board shows a picture
    foundation::ScriptableEventInstance(InGameCourtAdsHandler::LoadImagesEvent).Instance->Raise();
}

void GadsmeInGameCourtAdsImplementation::OnRequestNewAds() {
  // One impression is enough for the rest of this object's life, as the flag is not reset.
  if (refreshEnabled && _registeredImpression) GadsmeSDK::RefreshStaticAds();
}

}  // namespace presentation
