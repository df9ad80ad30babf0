/*
 * Puts the boards of a chosen ads library around an arena and hides the arena's own lettering
 * while they stand there. Choose raises a shared event, and the handler that Create attached to
 * the arena answers it by replacing the set of boards. A second event later changes that set from
 * videos to still pictures. The id of the last choice decides whether a switch does anything.
 */
#include "presentation/boards/in_game_court_ads_handler.h"

#include "foundation/client/events/scriptable_event.h"
#include "presentation/boards/gadsme_court_ads.h"

namespace presentation {

using configuration::InGameAdsEventData;

void InGameCourtAdsHandler::Create(core::SceneObject& arena,
                                   std::vector<core::Ref<core::SceneObject>> interferingObjects) {
  core::SceneObject& boards = core::SceneObject::Create("CourtBoards", &arena.GetTransform());
  auto& handler = boards.Add<InGameCourtAdsHandler>();
  handler._interferingObjects = std::move(interferingObjects);
  foundation::ListenTo<InGameAdsEventData>(boards, SwitchEvent)
      .Add<&InGameCourtAdsHandler::SwitchInGameCourtAdsPlacements>(&handler);
  foundation::ListenTo<>(boards, LoadImagesEvent)
      .Add<&InGameCourtAdsHandler::InGameLoadImagesAdsPlacements>(&handler);
}

// Callers need no handler, since the event carries the choice. Without a running library a default
// choice replaces the one asked for.
void InGameCourtAdsHandler::Choose(InGameAdsEventData ads) {
  if (!GadsmeSDK::IsInitialized()) ads = {};
  foundation::ScriptableEventInstance<foundation::InGameAdsScriptableEvent>(SwitchEvent)
      .Instance->Raise(std::move(ads));
}

void InGameCourtAdsHandler::SwitchInGameCourtAdsPlacements(InGameAdsEventData eventData) {
  // Raising the same choice again keeps the boards, so their ads aren't loaded anew.
  if (eventData.InGameAdsSdkId == _loadedSDK) return;
  _loadedSDK = eventData.InGameAdsSdkId;
  if (_inGameCourtAdsImplementationInstance) _inGameCourtAdsImplementationInstance->GetObject().Destroy();
  // Cleared because the new choice may bring no boards, and InGameLoadImagesAdsPlacements tests
  // this reference.
  _inGameCourtAdsImplementationInstance = nullptr;
  if (_loadedSDK == configuration::GadsmeConfiguration::InitializableId) {
    auto& boards = GadsmeInGameCourtAdsImplementation::Create(GetTransform());
    _inGameCourtAdsImplementationInstance = &boards;
    const std::vector<InGameCourtComponent> placements = boards.GetPlacements();
    // Videos need both permission and a board that can play them. Then the video boards and those
    // that are always on start, and the other still boards wait for the load-images event.
    // Otherwise every board without video starts at once.
    const bool showsVideos =
        eventData.AllowInGameAdsVideos && std::ranges::any_of(placements, &InGameCourtComponent::HasVideo);
    for (const InGameCourtComponent& placement : placements)
      if (showsVideos ? placement.ShouldBeInitiallyActive() : !placement.HasVideo)
        placement.Component->SetActive(true);
  }
  for (const auto& object : _interferingObjects)
    if (object) object->SetActive(_loadedSDK.empty());
}

void InGameCourtAdsHandler::InGameLoadImagesAdsPlacements() {
  if (!_inGameCourtAdsImplementationInstance) return;
  for (const InGameCourtComponent& placement : _inGameCourtAdsImplementationInstance->GetPlacements())
    placement.Component->SetActive(!placement.HasVideo);
}

}  // namespace presentation
