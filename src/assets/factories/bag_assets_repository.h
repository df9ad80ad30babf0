#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"

namespace assets {

// How bags of one type look. An empty name means that there is no such asset.
struct MetagameBagAssets {
  std::string NameKey, BagType, BagDescriptionKey, OverrideBagCellName;
  std::string TargetAssetBundle;  // the bundle with the art for opening the bag; empty if built in
  std::string BagSpriteAddress, BagSpriteBundle = "viewsassetbundle.unity3d";
  std::string SmallBagSpriteAddress, SmallBagSpriteBundle;
  std::string BagTimelineTemplateAddress, BagTimelineTemplateBundle;
  std::string BagMaterialOverrideAddress, BagMaterialOverrideBundle;
  std::string BagInsideMaterialOverrideAddress, BagInsideMaterialOverrideBundle;

  std::vector<std::string> GetBagAssetBundleNames() const;  // needed to show and open the bag
};

// A bag's own colours, in place of the program's.
struct BagMaterial {
  core::Color Light, Dark, Foot, Line;  // cloth: Light and Dark; trim and inside: Foot; contours: Line
};

// How a bag stands.
struct BagPose {
  float Height = 0;                    // in metres
  float Squash = 1;                    // its height as a share of the full one
  float Lean = 0, Turn = 0, Open = 0;  // in degrees: to the side, around itself, and its lid
};

// How bags fall and open, and in which light. Members that a record leaves out have the values of the
// program's own film.
struct BagFilm {
  struct Move {
    float Seconds = 0;  // after its section's start
    BagPose Pose;
  };
  // In seconds from the film's start. Sections don't overlap.
  struct Section {
    float Start = 0, End = 0, PrizeShown = 0;  // 0: nothing leaves the bag
    std::vector<Move> Moves;                   // the bag moves smoothly from one to the next
  };
  Section Falling{0, 1.55f}, ClosedIdle{1.6f, 3.55f}, Open{3.6f, 4.75f, 4.3f}, OpenIdle{4.8f, 6.75f},
      MoreCards{6.8f, 7.35f, 7}, EmptyIdle{7.4f, 9.35f};
  core::Gradient Background;
  core::Color Light = core::Color::White;  // behind the cards

  static constexpr Section BagFilm::*Sections[] = {&BagFilm::Falling,   &BagFilm::ClosedIdle,
                                                   &BagFilm::Open,      &BagFilm::OpenIdle,
                                                   &BagFilm::MoreCards, &BagFilm::EmptyIdle};
  bool CanBePlayed() const;
};

// The bag that a tournament gives for a rank.
struct TournamentBagAssets {
  int32_t Rank = 0;
  std::string Bag;     // the bag's type
  std::string League;  // empty: all leagues
};

// The looks of bags, by their type.
class BagAssetsRepository : public core::Object {
 public:
  using Bag = std::shared_ptr<const MetagameBagAssets>;

  explicit BagAssetsRepository(std::shared_ptr<IAssetBundleLibrary> library);  // only has the built-in bags
  core::Task<> Setup();  // call after each login to add the others

  // A type whose name contains a built-in one looks like that one: "gold-event" like "gold". Returns null for
  // unknown types.
  Bag GetBagAssetsByType(std::string_view bagType) const;
  bool IsRemoteBag(std::string_view bagType) const { return _remote.contains(bagType); }
  // The bundles that are still missing to open such a bag with its own look.
  std::vector<std::string> GetBagPresenterNeededBundles(std::string_view bagType) const;
  bool BagPresenterNeedsDownload(std::string_view bagType) const {
    return !GetBagPresenterNeededBundles(bagType).empty();
  }

  // These return null if the bag uses the program's own colours or film.
  std::shared_ptr<const BagMaterial> GetBagMaterialOverride(const Bag& bag) const;
  std::shared_ptr<const BagFilm> GetBagFilm(const Bag& bag) const;

  SpritePromise GetBagSpritePromise(const Bag& bag) const;
  SpritePromise GetSmallBagSpritePromise(const Bag& bag) const;

  // Returns the bag for a rank, from 1. Ranks beyond the last one get its bag. `customBags` are the
  // tournament's own bags; `customBagType` replaces all others.
  Bag GetTournamentBagAssets(int32_t rank, std::string_view leagueType,
                             std::span<const TournamentBagAssets> customBags = {},
                             std::string_view customBagType = {}) const;

 private:
  template <class T>
  std::shared_ptr<const T> FindOpeningAsset(const Bag& bag, const std::string& address) const;

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::vector<Bag> _builtIn;  // longer types first
  std::vector<TournamentBagAssets> _tournamentBags;
  std::map<std::string, Bag, std::less<>> _remote;
};

}  // namespace assets
