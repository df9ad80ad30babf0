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

// One way for the mats beside a court to change, over and over. The lists are points of curves, evenly spread over the
// time.
struct MatAnimation {
  float Seconds = 8;
  std::vector<float> Colors{0, 1, 0, -1};  // 0: the first colour, 1: the second, −1: the third
  std::vector<float> Light{1};             // how bright it is
  bool InvertsOneSide = true;              // there 1 and −1 change places
};

// How a court and all around it is drawn. It stands in a bundle of its own.
struct ArenaSceneCollection : CourtLook {
  int32_t StandLights = 0;        // that flash in the stands
  float HeightFogFactor = 0;      // how much of what lies low before the stands hides in fog, up to 1
  std::vector<core::Color> Mats;  // beside the court: two colours or three
  std::vector<MatAnimation> MatAnimations{MatAnimation()};
  core::Color ShadowColor{0.016f, 0.067f, 0.184f, 0.34f};  // alpha: strength
  // What an arena's skin tints, by its name: "Stands", "Posts".
  core::OrderedMap<std::string, core::Color> Parts;
  // How much brighter than elsewhere the areas of signature moves must be to stand out, in stops.
  float SignatureMoveIndicatorTintIntensity = 0.7f;
};

// What the crowds of large arenas or small ones have of their own to be heard. The bank stands in a bundle of its own.
struct CrowdSounds {
  match::ArenaSize ArenaSize = match::ArenaSize::Medium;
  std::string SoundBank, AssetBundle;
};
// As the sound engine reads it, with an event "PlayArenaCrowd".
struct SoundBank {
  json::Value Bank;
};

// The outfits that a tour forces on a character, one for each team.
struct SkinOverrideSettings {
  std::string Character;  // by item; empty: all that have none of their own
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

// What screens know of a tour, before its arena has come.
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
  std::vector<core::Color> TeamColors;  // of those that have outfits here
  assets::RunSmokes RunSmokes;
  // CameraFlights in the arena's bundle. None: as over all others.
  std::string TourUnlockCinematicCamera, MatchmakingCinematicCamera;
};

// Each tour's assets, by the tour's id. What nobody knows looks like the court "fallback".
class TourAssetsCollection : public core::Object {
 public:
  // The built-in bundles must be loaded.
  TourAssetsCollection(std::shared_ptr<IAssetBundleLibrary> library,
                       std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig);
  // After each login, once the remote items are there.
  void Setup(std::shared_ptr<const metagame::MetagameTourConfigs> tourConfig,
             std::vector<configuration::TourAssetsOverride> overrides);

  std::shared_ptr<const TourCourtAssets> GetTourAssetsById(std::string_view tourId);  // never null
  // With what is on this device. An arena that has yet to come is fetched, and the fallback stands in for it.
  std::shared_ptr<const ArenaSceneCollection> GetArenaAssetsById(std::string_view tourId);
  std::vector<std::string> GetSceneAssetBundleById(std::string_view tourId);  // all that the arena needs
  // The bank of its crowd, or null: there is none, or it has yet to come and is fetched.
  std::shared_ptr<const SoundBank> GetCrowdSoundsById(std::string_view tourId);
  // Fetches it, if there is one, and ends once it is here or can't be had. The token ends the waiting alone.
  core::Task<> LoadCrowdSoundsById(std::string_view tourId, const core::CancelToken& cancellationToken = {});
  CameraFlight GetTourUnlockFlight(std::string_view tourId);
  CameraFlight GetMatchmakingFlight(std::string_view tourId);
  // Empty: the character wears what its player chose.
  std::string GetSkinOverride(std::string_view tourId, std::string_view characterId, int32_t team);
  bool Contains(std::string_view tourId) const;  // false: it has the fallback's court
  // All courts, by their names. A record or an arena may be one of theirs.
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
