/*
 * Finds the look, arena, crowd sounds, camera flights and forced outfits of a tour. Setup fills
 * the maps of courts and crowds from the built-in bundle and, if loaded, the remote one. Most
 * lookups then go through GetTourAssetsById, which resolves a tour to a court once and remembers
 * it in _tourCourtMap; the court's fields name the further bundles and records. Getters for arenas
 * and crowds don't wait: they start a load if something is missing and return a substitute or
 * null, so callers have to ask again later.
 */
#include "assets/factories/tour_assets.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/tasks/add_cancellation_token.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "platform/modules/observability_tools_wrapper.h"

// The strings are the keys in the records, and some differ from the members, such as
// "tourBadgeAddress" for TourBadge. Renaming a key here stops existing records from filling that
// member.
FIELDS(assets::CourtLook, {"Football", &R::Football}, {"Landmark", &R::Landmark}, {"Place", &R::Place},
       {"Stage", &R::Stage}, {"Court", &R::Court}, {"Surround", &R::Surround}, {"Wall", &R::Wall},
       {"Seats", &R::Seats}, {"SectorSeats", &R::SectorSeats}, {"CrowdLight", &R::CrowdLight})
FIELDS(assets::MatAnimation, {"Seconds", &R::Seconds}, {"Colors", &R::Colors}, {"Light", &R::Light},
       {"InvertsOneSide", &R::InvertsOneSide})
FIELDS(assets::ArenaSceneCollection, {json::BaseFields<assets::CourtLook>()},
       {"StandLights", &R::StandLights}, {"HeightFogFactor", &R::HeightFogFactor}, {"Mats", &R::Mats},
       {"MatAnimations", &R::MatAnimations}, {"ShadowColor", &R::ShadowColor}, {"Parts", &R::Parts},
       {"SignatureMoveIndicatorTintIntensity", &R::SignatureMoveIndicatorTintIntensity})
FIELDS(assets::CrowdSounds, {"arenaSize", &R::ArenaSize}, {"soundBank", &R::SoundBank},
       {"assetBundle", &R::AssetBundle})
FIELDS(assets::SoundBank, {"Bank", &R::Bank})
FIELDS(assets::SkinOverrideSettings, {"character", &R::Character}, {"teamSkins", &R::TeamSkins})
FIELDS(assets::RunSmokes, {"insideCourt", &R::InsideCourt}, {"outsideCourt", &R::OutsideCourt})
FIELDS(assets::CameraFlight::View, {"distance", &R::Distance}, {"height", &R::Height},
       {"heading", &R::Heading})
FIELDS(assets::CameraFlight, {"from", &R::From}, {"to", &R::To})
FIELDS(assets::TourCourtAssets, {"localizationKey", &R::LocalizationKey}, {"arenaAssets", &R::ArenaAssets},
       {"arenaAssetBundle", &R::ArenaAssetBundle},
       {"requiredAdditionalBundles", &R::RequiredAdditionalBundles}, {"arenaSize", &R::ArenaSize},
       {"mainColor", &R::MainColor}, {"lightColor", &R::LightColor}, {"darkColor", &R::DarkColor},
       {"tourBackgroundColor", &R::TourBackgroundColor}, {"tourGradient", &R::TourGradient},
       {"tourBadgeAddress", &R::TourBadge}, {"tourBadgeLockedAddress", &R::TourBadgeLocked},
       {"tourBackgroundAddress", &R::TourBackground}, {"tourHomeBgAddress", &R::TourHomeBg},
       {"tourSelectionBgAddress", &R::TourSelectionBg}, {"tournamentTerrainType", &R::TournamentTerrainType},
       {"skinOverride", &R::SkinOverride}, {"teamColors", &R::TeamColors}, {"runSmokes", &R::RunSmokes},
       {"tourUnlockCinematicCameraTemplateName", &R::TourUnlockCinematicCamera},
       {"matchmakingCinematicCameraTemplateName", &R::MatchmakingCinematicCamera})

namespace assets {

namespace {

constexpr std::string_view kFallbackArena = "fallback", kRemoteTours = "remoteitemsassetbundle";

// Records the exception without throwing it, so the caller goes on to its fallback.
void Report(const std::string& problem) {
  platform::ObservabilityToolsWrapper::RecordException(core::OutOfRange(problem));
}

}  // namespace

TourAssetsCollection::TourAssetsCollection(std::shared_ptr<IAssetBundleLibrary> library,
                                           std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig)
    : _library(std::move(library)) {
  // Without overrides until Setup is called again, but lookups already work.
  Setup(std::move(tourConfig), {});
}

void TourAssetsCollection::Setup(std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig,
                                 std::vector<configuration::TourAssetsOverride> overrides) {
  _tourConfig = std::move(tourConfig);
  _tourAssetsOverride = std::move(overrides);
  // The remembered courts depend on the tour configs, the overrides and the loaded bundles, so
  // they must be dropped with the rest.
  _tourCourtMap.clear();
  _courts.clear();
  _crowds.clear();
  // The order matters: Add overwrites equal keys, so a remote court replaces a built-in one of the
  // same name, and a remote crowd one of the same arena size.
  Add(*_library->BundleRudaraCourtObjects());
  if (const auto remote = _library->GetLoadedAssetBundleWrapper(kRemoteTours)) Add(*remote);
}

void TourAssetsCollection::Add(AssetBundleWrapper& bundle) {
  for (auto& [name, court] : bundle.LoadAssets<TourCourtAssets>()) _courts[name] = std::move(court);
  for (const auto& [name, crowd] : bundle.LoadAssets<CrowdSounds>()) _crowds[crowd->ArenaSize] = *crowd;
}

// Crowds go by arena size, so tours with arenas of one size share their sounds. The pointer leads
// into _crowds and must not be kept across Setup, which clears the map.
const CrowdSounds* TourAssetsCollection::FindCrowd(std::string_view tourId) {
  const auto crowd = _crowds.find(GetTourAssetsById(tourId)->ArenaSize);
  return crowd == _crowds.end() ? nullptr : &crowd->second;
}

std::shared_ptr<const SoundBank> TourAssetsCollection::GetCrowdSoundsById(std::string_view tourId) {
  const CrowdSounds* crowd = FindCrowd(tourId);
  if (!crowd) return nullptr;
  if (const auto bundle = _library->GetLoadedAssetBundleWrapper(crowd->AssetBundle))
    return bundle->LoadAsset<SoundBank>(crowd->SoundBank);
  LoadCrowdSoundsById(tourId).Forget();
  return nullptr;
}

// Not a coroutine: the tour id is used only before this returns, so the text behind the view
// needn't outlive the call.
core::Task<> TourAssetsCollection::LoadCrowdSoundsById(std::string_view tourId,
                                                       const core::CancelToken& cancellationToken) {
  const CrowdSounds* crowd = FindCrowd(tourId);
  if (!crowd) return core::Task<>::Completed();
  return foundation::AddCancellationToken::WithCancellationToken(
      _library->LoadAssetBundle(crowd->AssetBundle, BundleLoadIntent::ByDemand).WithoutValue(),
      cancellationToken);
}

TourAssetsCollection::Court TourAssetsCollection::Find(std::string_view name) const {
  const auto found = _courts.find(name);
  return found == _courts.end() ? nullptr : found->second;
}

std::string TourAssetsCollection::ArenaOf(std::string_view tourId) const {
  return _tourConfig->TourExists(tourId) ? _tourConfig->GetTourById(tourId).Arena : "";
}

// A court can be named after the tour itself, so an id that the tour configs don't know may still
// have one.
bool TourAssetsCollection::Contains(std::string_view tourId) const {
  return Find(ArenaOf(tourId)) || Find(tourId);
}

// Compares addresses, so a copy with equal fields doesn't belong.
bool TourAssetsCollection::Contains(const TourCourtAssets& court) const {
  return std::ranges::any_of(_courts, [&](const auto& known) { return known.second.get() == &court; });
}
// An arena is only found while its bundle is loaded; for other courts LoadArena gives null, which
// matches no arena.
bool TourAssetsCollection::Contains(const ArenaSceneCollection& arena) const {
  return std::ranges::any_of(_courts,
                             [&](const auto& known) { return LoadArena(*known.second).get() == &arena; });
}

// Tries the override first, then the arena from the tour configs, then "fallback". An override
// that names an unknown court is reported and otherwise ignored. The tour id serves as the court's
// name only if the configs give no arena.
TourAssetsCollection::Court TourAssetsCollection::Resolve(std::string_view tourId) const {
  const auto chosen =
      std::ranges::find(_tourAssetsOverride, tourId, &configuration::TourAssetsOverride::TourID);
  if (chosen != _tourAssetsOverride.end()) {
    if (Court court = Find(chosen->AssetName)) return court;
    Report("Remote Config is trying to use TourAsset with name \"" + chosen->AssetName +
           "\" but it doesn't exist in TourAssetsCollection");
  }
  const std::string arena = ArenaOf(tourId);
  if (Court court = Find(arena.empty() ? tourId : arena)) return court;
  Report(arena.empty() ? "Arena '" + std::string(tourId) + "' not found. Will use fallback arena"
                       : "Arena '" + arena + "' not found for tourId '" + std::string(tourId) +
                             "'. Using fallback arena.");
  // One of the bundles must hold this court, as at() throws without it.
  return _courts.at(std::string(kFallbackArena));
}

// Fallbacks are remembered too, so a missing court is reported once per tour, not on each call,
// until Setup or a changed override clears the entry.
std::shared_ptr<const TourCourtAssets> TourAssetsCollection::GetTourAssetsById(std::string_view tourId) {
  const auto known = _tourCourtMap.find(tourId);
  if (known != _tourCourtMap.end()) return known->second;
  return _tourCourtMap.emplace(tourId, Resolve(tourId)).first->second;
}

std::shared_ptr<const ArenaSceneCollection> TourAssetsCollection::LoadArena(
    const TourCourtAssets& court) const {
  const auto bundle = _library->GetLoadedAssetBundleWrapper(court.ArenaAssetBundle);
  return bundle ? bundle->LoadAsset<ArenaSceneCollection>(court.ArenaAssets) : nullptr;
}

std::shared_ptr<const ArenaSceneCollection> TourAssetsCollection::GetArenaAssetsById(
    std::string_view tourId) {
  const Court court = GetTourAssetsById(tourId);
  if (auto arena = LoadArena(*court)) return arena;
  logging::Warning("The arena of {tour} isn't here yet", {tourId});
  // Asks for the additional bundles as well, not just the one with the arena's record. Once that
  // one is loaded, a later call returns the real arena.
  _library->LoadAssetBundles(GetSceneAssetBundleById(tourId), BundleLoadIntent::ByDemand).Forget();
  return LoadArena(*_courts.at(std::string(kFallbackArena)));
}

// An empty name, a bundle that isn't loaded and a missing record all give the default flight: from
// heading -28 to 28 degrees, at distance 30 and height 12.
CameraFlight TourAssetsCollection::LoadFlight(const TourCourtAssets& court, const std::string& name) const {
  const auto bundle = name.empty() ? nullptr : _library->GetLoadedAssetBundleWrapper(court.ArenaAssetBundle);
  const auto flight = bundle ? bundle->LoadAsset<CameraFlight>(name) : nullptr;
  return flight ? *flight : CameraFlight();
}

CameraFlight TourAssetsCollection::GetTourUnlockFlight(std::string_view tourId) {
  const Court court = GetTourAssetsById(tourId);
  return LoadFlight(*court, court->TourUnlockCinematicCamera);
}
CameraFlight TourAssetsCollection::GetMatchmakingFlight(std::string_view tourId) {
  const Court court = GetTourAssetsById(tourId);
  return LoadFlight(*court, court->MatchmakingCinematicCamera);
}

// The arena's own bundle comes first, and repeated names are dropped: arena "a" with additional
// "b", "a", "b" gives "a", "b".
std::vector<std::string> TourAssetsCollection::GetSceneAssetBundleById(std::string_view tourId) {
  const Court court = GetTourAssetsById(tourId);
  std::vector<std::string> bundles{court->ArenaAssetBundle};
  for (const std::string& bundle : court->RequiredAdditionalBundles)
    if (std::ranges::find(bundles, bundle) == bundles.end()) bundles.push_back(bundle);
  return bundles;
}

std::string TourAssetsCollection::GetSkinOverride(std::string_view tourId, std::string_view characterId,
                                                  int32_t team) {
  const auto& overrides = GetTourAssetsById(tourId)->SkinOverride;
  if (overrides.empty()) return {};
  // The character's own entry wins over the general one with an empty Character. If its list is
  // too short for the team, the general entry isn't tried.
  auto settings = std::ranges::find(overrides, characterId, &SkinOverrideSettings::Character);
  if (settings == overrides.end())
    settings = std::ranges::find(overrides, std::string_view(), &SkinOverrideSettings::Character);
  // The sign is checked before the cast, which would turn -1 into a huge index. With two outfits,
  // teams 0 and 1 get one, while team 2 logs an error and gets an empty text.
  if (settings != overrides.end() && team >= 0 && size_t(team) < settings->TeamSkins.size())
    return settings->TeamSkins[size_t(team)];
  logging::Error("Failed to get skin override for character [{0}] using team [{1}]", {characterId, team});
  return {};
}

void TourAssetsCollection::SetTourAssetsOverride(std::string_view tourId, std::string assetName) {
  auto chosen = std::ranges::find(_tourAssetsOverride, tourId, &configuration::TourAssetsOverride::TourID);
  if (chosen == _tourAssetsOverride.end())
    chosen = _tourAssetsOverride.insert(chosen, {.TourID = std::string(tourId)});
  else if (chosen->AssetName == assetName)
    return;
  chosen->AssetName = std::move(assetName);
  // Makes the next GetTourAssetsById resolve this tour again. Courts handed out earlier stay alive
  // through their shared pointers.
  if (const auto known = _tourCourtMap.find(tourId); known != _tourCourtMap.end()) _tourCourtMap.erase(known);
}

}  // namespace assets
