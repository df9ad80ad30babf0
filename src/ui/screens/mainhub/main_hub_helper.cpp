#include "ui/screens/mainhub/main_hub_helper.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "foundation/metrics/startup_loading_time_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/common/character_loader.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

constexpr const char* kClassName = "MainHubHelper";

core::Task<> MainHubHelper::PresentMainHubAsync(core::CancelToken token) {
  _timing->ResumeMeasureTime();
  try {
    const foundation::TimedStep timed(_timing, kClassName, "PresentMainHubAsync");
    co_await MainHubRequiredPreload();
    if (!token.IsCancelled()) PresentMainHub();
  } catch (const core::Error& error) {
    logging::Error(error, "EXCEPTION in PresentMainHubAsync");
    platform::ObservabilityToolsWrapper::LogException(error);
    throw;
  }
  _timing->RegisterLoadingEnded();
}

core::Task<> MainHubHelper::MainHubRequiredPreload() {
  const foundation::TimedStep timed(_timing, kClassName, "MainHubRequiredPreload");
  const auto caches = _services->Caches;
  std::vector<std::string> characters;
  if (const auto& inventory = *caches->PlayerInventoryCache; !inventory.GetDecks().empty())
    characters.emplace_back(inventory.ActiveDeck().CharacterItemId());
  if (caches->PlayerCache->IsReengagementWelcomeBackCharacter())
    characters.push_back(caches->PlayerCache->ReengagementData()->WelcomeBackCharacterData->ChampionID);
  const Services services = _services;
  const core::Ref<ViewController> screen = services->Wireframe->CurrentViewController();
  const core::Task<bool> loading = LoadCharacters(screen, services, characters, WhileDownloading::Wait);
  std::optional<foundation::TimedStep> download;
  if (!loading.IsEnded())
    download.emplace(_timing, "RemoteCharacterLoader", "LoadRequiredRemoteCharactersAsync");
  co_await loading;
  download.reset();
  // If operators allow it, another arena stands in for the player's own until that is downloaded.
  if (!services ||
      services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.ArenaFallbackEnabled())
    co_return;
  const core::Task<bool> court =
      LoadTour(screen, services, *services->TourAssets, caches->TrophyRoadCache->GetCurrentTour().TourId,
               TourDownloadReason::Match);
  co_await court;
}

void MainHubHelper::PresentMainHub() {
  const foundation::TimedStep timed(_timing, kClassName, "PresentMainHub");
  SetMainHubMusicState();
  const auto create = [this] {
    const foundation::TimedStep creating(_timing, kClassName, "GetMainHubViewControllerImplementation");
    return _createHub(_services);
  };
  _services->Wireframe->PresentViewController(create());
}

void MainHubHelper::SetMainHubMusicState() {
  const foundation::TimedStep timed(_timing, kClassName, "SetMainHubMusicState");
  MetagameAudioCollection& sounds = *_services->MetagameAudio;
  sounds.SetMusicState(MusicState::MainMenu);
  sounds.PlayMusic();
  sounds.SetMusicVolume(1);
}

}  // namespace ui
