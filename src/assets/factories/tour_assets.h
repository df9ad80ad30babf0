#pragma once

#include "assets/procedural/court.h"
#include "configuration/download_settings.h"
#include "engine/core/gradient.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "match/model/arena_size.h"
#include "match/simulation/config/court_sides.h"

namespace metagame {
class MetagameTourConfigs;
}

namespace assets {

class AssetBundleWrapper;
class IAssetBundleLibrary;

// A looping animation of the mats beside a court. The lists are points of curves, evenly spread over the
// time.
struct MatAnimation {
  float Seconds = 8;
  std::vector<float> Colors{0, 1, 0, -1};  // 0: the first colour, 1: the second, −1: the third
  std::vector<float> Light{1};             // brightness
  bool InvertsOneSide = true;              // swaps 1 and −1 on one side
};

// How a court and its surroundings look. The record is in the arena's own bundle.
struct ArenaSceneCollection : CourtLook {
  int32_t StandLights = 0;        // how many lights flash in the stands
  float HeightFogFactor = 0;      // how much fog hides low things before the stands, up to 1
  std::vector<core::Color> Mats;  // beside the court: two colours or three
  std::vector<MatAnimation> MatAnimations{MatAnimation()};
  core::Color ShadowColor{0.016f, 0.067f, 0.184f, 0.34f};  // alpha: strength
  // Colours of the arena's parts, by the part's name: "Stands", "Posts".
  core::OrderedMap<std::string, core::Color> Parts;
  // How much brighter the areas of signature moves are here than in other arenas, to stand out. In stops.
  float SignatureMoveIndicatorTintIntensity = 0.7f;
};

// The crowd's own sounds in arenas of one size. The sound bank is in a bundle of its own.
struct CrowdSounds {
  match::ArenaSize ArenaSize = match::ArenaSize::Medium;
  std::string SoundBank, AssetBundle;
};
// A sound bank in the sound engine's format, with an event "PlayArenaCrowd".
struct SoundBank {
  json::Value Bank;
};

// The outfits that a tour forces on a character, one for each team.
struct SkinOverrideSettings {
  std::string Character;  // item id; empty: for characters without an entry of their own
  std::vector<std::string> TeamSkins;
};

// The dust from runners' feet, inside the lines and outside. Either may be missing.
struct RunSmokes {
  std::optional<core::Color> InsideCourt, OutsideCourt;
};

// How a camera flies over an arena, looking at its middle.
struct CameraFlight {
  struct View {
    float Distance = 30, Height = 12;  // metres
    float Heading = 0;                 // degrees around the middle
  };
  View From{.Heading = -28}, To{.Heading = 28};
};

// What screens need of a tour before its arena is loaded.
struct TourCourtAssets {
  std::string LocalizationKey;
  std::string ArenaAssets, ArenaAssetBundle;  // the ArenaSceneCollection, and the bundle that has it
  std::vector<std::string> RequiredAdditionalBundles;
  match::ArenaSize ArenaSize = match::ArenaSize::Medium;
  core::Color MainColor, LightColor, DarkColor, TourBackgroundColor;
  core::Gradient TourGradient;
  std::string TourBadge, TourBadgeLocked, TourBackground, TourHomeBg, TourSelectionBg;  // pictures
  match::TerrainType TournamentTerrainType = match::TerrainType::Hard;
  std::vector<SkinOverrideSettings> SkinOverride;
  std::vector<core::Color> TeamColors;  // of teams that have outfits here
  assets::RunSmokes RunSmokes;
  // CameraFlights in the arena's bundle. Empty: the usual one.
  std::string TourUnlockCinematicCamera, MatchmakingCinematicCamera;
};

// Each tour's assets, by tour id. Unknown tours look like the court "fallback".
class TourAssetsCollection : public core::Object {
 public:
  // The built-in bundles must be loaded.
  TourAssetsCollection(std::shared_ptr<IAssetBundleLibrary> library,
                       std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig);
  // Call after each login, once the remote items are loaded.
  void Setup(std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig,
             std::vector<configuration::TourAssetsOverride> overrides);

  std::shared_ptr<const TourCourtAssets> GetTourAssetsById(std::string_view tourId);  // never null
  // Only uses what is on this device. If the arena isn't loaded yet, starts to load it and returns the
  // fallback.
  std::shared_ptr<const ArenaSceneCollection> GetArenaAssetsById(std::string_view tourId);
  // Returns all bundles that the arena needs.
  std::vector<std::string> GetSceneAssetBundleById(std::string_view tourId);
  // Returns the crowd's sound bank. If it isn't loaded yet, starts to load it and returns null. Also null if
  // there is none.
  std::shared_ptr<const SoundBank> GetCrowdSoundsById(std::string_view tourId);
  // Loads the crowd's sound bank, if there is one. Doesn't fail if it is unavailable. The token only ends the
  // waiting.
  core::Task<> LoadCrowdSoundsById(std::string_view tourId, const core::CancelToken& cancellationToken = {});
  CameraFlight GetTourUnlockFlight(std::string_view tourId);
  CameraFlight GetMatchmakingFlight(std::string_view tourId);
  // Returns an empty text if the character wears what the player chose.
  std::string GetSkinOverride(std::string_view tourId, std::string_view characterId, int32_t team);
  bool Contains(std::string_view tourId) const;  // false: it looks like the fallback
  // All courts, by name. The functions below tell whether a record or an arena belongs to one of them.
  const std::map<std::string, std::shared_ptr<const TourCourtAssets>, std::less<>>& Courts() const {
    return _courts;
  }
  bool Contains(const TourCourtAssets& court) const;
  bool Contains(const ArenaSceneCollection& arena) const;
  void SetTourAssetsOverride(std::string_view tourId, std::string assetName);

 private:
  using Court = std::shared_ptr<const TourCourtAssets>;

  void Add(AssetBundleWrapper& bundle);
  const CrowdSounds* FindCrowd(std::string_view tourId);  // or null
  Court Find(std::string_view name) const;                // or null
  Court Resolve(std::string_view tourId) const;
  std::string ArenaOf(std::string_view tourId) const;  // empty for an unknown tour
  std::shared_ptr<const ArenaSceneCollection> LoadArena(const TourCourtAssets& court) const;
  CameraFlight LoadFlight(const TourCourtAssets& court, const std::string& name) const;

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::shared_ptr<const metagame::MetagameTourConfigs> _tourConfig;
  std::vector<configuration::TourAssetsOverride> _tourAssetsOverride;
  std::map<std::string, Court, std::less<>> _courts;  // by their names
  std::map<match::ArenaSize, CrowdSounds> _crowds;
  std::map<std::string, Court, std::less<>> _tourCourtMap;  // found so far, by tour
};

}  // namespace assets
