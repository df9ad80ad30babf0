/*
 * Finds how a bag looks from its type and hands out its pictures, colours and film. The
 * constructor reads the built-in records; Setup adds those of a remote bundle, which win for an
 * exact type. Tournament ranks are turned into a type first and then take the same lookup.
 * Pictures come as promises that load their bundle, while colours and films are searched in what
 * is loaded already, so the bag's bundle must be there before.
 */
#include "assets/factories/bag_assets_repository.h"

#include "engine/core/log.h"

FIELDS(assets::MetagameBagAssets, {"nameKey", &R::NameKey}, {"bagType", &R::BagType},
       {"bagDescriptionKey", &R::BagDescriptionKey}, {"overrideBagCellName", &R::OverrideBagCellName},
       {"targetAssetBundle", &R::TargetAssetBundle}, {"bagSpriteAddress", &R::BagSpriteAddress},
       {"bagSpriteBundle", &R::BagSpriteBundle}, {"smallBagSpriteAddress", &R::SmallBagSpriteAddress},
       {"smallBagSpriteBundle", &R::SmallBagSpriteBundle},
       {"bagTimelineTemplateAddress", &R::BagTimelineTemplateAddress},
       {"bagTimelineTemplateBundle", &R::BagTimelineTemplateBundle},
       {"bagMaterialOverrideAddress", &R::BagMaterialOverrideAddress},
       {"bagMaterialOverrideBundle", &R::BagMaterialOverrideBundle},
       {"bagInsideMaterialOverrideAddress", &R::BagInsideMaterialOverrideAddress},
       {"bagInsideMaterialOverrideBundle", &R::BagInsideMaterialOverrideBundle})
FIELDS(assets::BagMaterial, {"light", &R::Light}, {"dark", &R::Dark}, {"foot", &R::Foot}, {"line", &R::Line})
FIELDS(assets::BagPose, {"height", &R::Height}, {"squash", &R::Squash}, {"lean", &R::Lean},
       {"turn", &R::Turn}, {"open", &R::Open})
FIELDS(assets::BagFilm::Move, {"seconds", &R::Seconds}, {"pose", &R::Pose})
FIELDS(assets::BagFilm::Section, {"start", &R::Start}, {"end", &R::End}, {"prizeShown", &R::PrizeShown},
       {"moves", &R::Moves})
FIELDS(assets::BagFilm, {"falling", &R::Falling}, {"closedIdle", &R::ClosedIdle}, {"open", &R::Open},
       {"openIdle", &R::OpenIdle}, {"moreCards", &R::MoreCards}, {"emptyIdle", &R::EmptyIdle},
       {"background", &R::Background}, {"light", &R::Light})
FIELDS(assets::TournamentBagAssets, {"rank", &R::Rank}, {"bag", &R::Bag}, {"league", &R::League})

namespace assets {

constexpr std::string_view kRemoteBagsAssetBundle = "remotebagsassetbundle", kDefaultBag = "default_bag";

std::vector<std::string> MetagameBagAssets::GetBagAssetBundleNames() const {
  std::vector<std::string> names;
  for (const std::string& name : {BagSpriteBundle, TargetAssetBundle, BagMaterialOverrideBundle,
                                  BagInsideMaterialOverrideBundle, SmallBagSpriteBundle})
    if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
  return names;
}

// A section must start no earlier than the one before it ends, and end after it starts. Gaps and
// touching sections pass: if Falling ends at 1.55, ClosedIdle may start at 1.6 or 1.55, but not at
// 1.5. As `last` begins at 0, a negative start fails, too.
bool BagFilm::CanBePlayed() const {
  std::vector<std::pair<float, float>> times;
  for (const auto section : Sections) times.emplace_back((this->*section).Start, (this->*section).End);
  std::ranges::sort(times);
  float last = 0;
  return std::ranges::all_of(times, [&](const auto& section) {
    const bool isFree = section.first >= last && section.second > section.first;
    last = section.second;
    return isFree;
  });
}

BagAssetsRepository::BagAssetsRepository(std::shared_ptr<IAssetBundleLibrary> library)
    : _library(std::move(library)) {
  const auto views = _library->BundleViewObjects();
  for (auto& [name, bag] : views->LoadAssets<MetagameBagAssets>()) _builtIn.push_back(std::move(bag));
  // Lets the substring search in GetBagAssetsByType meet the closest match first: with "gold" and
  // "big-gold" built in, "big-gold-event" gets "big-gold".
  std::ranges::stable_sort(_builtIn, std::greater(), [](const Bag& bag) { return bag->BagType.size(); });
  for (const auto& [name, bag] : views->LoadAssets<TournamentBagAssets>()) _tournamentBags.push_back(*bag);
  // GetTournamentBagAssets takes the last element for ranks without a record, so the highest rank
  // must be at the end.
  std::ranges::sort(_tournamentBags, {}, &TournamentBagAssets::Rank);
}

core::Task<> BagAssetsRepository::Setup() {
  const auto bundle = co_await _library->LoadAssetBundle(kRemoteBagsAssetBundle, BundleLoadIntent::ByDemand);
  // Without the bundle, the remote bags of an earlier call stay. Clearing after the wait also
  // keeps them usable during the load.
  if (!bundle) co_return;
  _remote.clear();
  for (const auto& [name, bag] : bundle->LoadAssets<MetagameBagAssets>())
    _remote.insert_or_assign(bag->BagType, bag);
}

BagAssetsRepository::Bag BagAssetsRepository::GetBagAssetsByType(std::string_view bagType) const {
  if (const auto found = _remote.find(bagType); found != _remote.end()) return found->second;
  const auto found = std::ranges::find_if(
      _builtIn, [&](const Bag& bag) { return bagType.find(bag->BagType) != std::string_view::npos; });
  if (found != _builtIn.end()) return *found;
  logging::Error("Bag asset not found for type: \"" + std::string(bagType) + "\".");
  return nullptr;
}

std::vector<std::string> BagAssetsRepository::GetBagPresenterNeededBundles(std::string_view bagType) const {
  const Bag bag = GetBagAssetsByType(bagType);
  if (!bag) return {};
  std::vector<std::string> needed{bag->BagTimelineTemplateBundle, bag->BagMaterialOverrideBundle,
                                  bag->BagInsideMaterialOverrideBundle};
  // Bundles without a definition aren't reported, so a bag that names one doesn't ask for a
  // download again and again.
  std::erase_if(needed, [this](const std::string& name) {
    return !_library->HasBundleDefinition(name) || !_library->WillNeedLoad(name).NeedsLoad;
  });
  return needed;
}

// Needs a bag that isn't null. A built-in asset wins over one of the same name in the bag's
// bundle, which is searched only if loaded already: nothing here starts a load.
template <class T>
std::shared_ptr<const T> BagAssetsRepository::FindOpeningAsset(const Bag& bag,
                                                               const std::string& address) const {
  if (address.empty()) return nullptr;
  if (auto builtIn = _library->BundleViewObjects()->LoadAsset<T>(address)) return builtIn;
  const auto bundle = _library->GetLoadedAssetBundleWrapper(bag->TargetAssetBundle);
  return bundle ? bundle->LoadAsset<T>(address) : nullptr;
}

std::shared_ptr<const BagMaterial> BagAssetsRepository::GetBagMaterialOverride(const Bag& bag) const {
  return FindOpeningAsset<BagMaterial>(bag, bag->BagMaterialOverrideAddress);
}

std::shared_ptr<const BagFilm> BagAssetsRepository::GetBagFilm(const Bag& bag) const {
  auto film = FindOpeningAsset<BagFilm>(bag, bag->BagTimelineTemplateAddress);
  // A film that can't be played counts as none, so callers get null as for a bag without a film.
  if (!film || film->CanBePlayed()) return film;
  logging::Error("The sections of film {name} overlap or have no length", {bag->BagTimelineTemplateAddress});
  return nullptr;
}

SpritePromise BagAssetsRepository::GetBagSpritePromise(const Bag& bag) const {
  return bag ? AssetPromise<ui::Sprite>::Download(_library, bag->BagSpriteBundle, bag->BagSpriteAddress,
                                                  std::string(kDefaultBag))
             : nullptr;
}

SpritePromise BagAssetsRepository::GetSmallBagSpritePromise(const Bag& bag) const {
  // Download would return null without both names, so the large picture replaces the small one. A
  // null bag takes this way, too, and gives null.
  if (!bag || bag->SmallBagSpriteAddress.empty() || bag->SmallBagSpriteBundle.empty())
    return GetBagSpritePromise(bag);
  return AssetPromise<ui::Sprite>::Download(_library, bag->SmallBagSpriteBundle, bag->SmallBagSpriteAddress,
                                            std::string(kDefaultBag));
}

BagAssetsRepository::Bag BagAssetsRepository::GetTournamentBagAssets(
    int32_t rank, std::string_view leagueType, std::span<const TournamentBagAssets> customBags,
    std::string_view customBagType) const {
  if (!customBagType.empty())
    if (Bag custom = GetBagAssetsByType(customBagType)) return custom;
  if (_tournamentBags.empty()) return nullptr;
  // With records for ranks 1 to 3, rank 7 takes the one for 3. Custom bags are then compared with
  // 3 instead of 7, so one for rank 3 also serves the ranks beyond it.
  const auto ofRank = std::ranges::find(_tournamentBags, rank, &TournamentBagAssets::Rank);
  const TournamentBagAssets& usual = ofRank == _tournamentBags.end() ? _tournamentBags.back() : *ofRank;
  std::string_view type = usual.Bag;
  // There is no early exit: of several custom bags that fit, the last wins, even if an earlier one
  // names the league.
  for (const TournamentBagAssets& custom : customBags)
    if (custom.Rank == usual.Rank && (custom.League.empty() || custom.League == leagueType))
      type = custom.Bag;
  return GetBagAssetsByType(type);
}

}  // namespace assets
