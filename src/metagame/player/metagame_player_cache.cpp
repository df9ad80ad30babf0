/*
 * Holds the local player's state in memory and answers questions about currencies, trophies,
 * tours, names, linked accounts and the return gift. UpdateCache reads the back end's data into
 * local copies and then moves them into the members. The other changing methods apply results
 * between answers, such as a finished match or a purchase. New names and trophies are also handed
 * to the Player object to be saved. Gems have two figures: the total in the profile, and what
 * HardCurrency() leaves after the reservation. HighestUnlockedTour follows from the trophies
 * unless SetHighestTourUnlocked has fixed a tour.
 */
#include "metagame/player/metagame_player_cache.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/player.h"

FIELDS(metagame::SlowdownFactorSlopeRange, {"minTrophies", &R::MinTrophies}, {"maxTrophies", &R::MaxTrophies},
       {"slowdownFactorSlope", &R::SlowdownFactorSlope}, {"slowdownFactor", &R::SlowdownFactor})

FIELDS(metagame::WelcomeBackCharacterData, {"isClaimed", &R::IsReengagementWelcomeBackCharacterClaimed},
       {"characterId", &R::ChampionID}, {"characterQuantity", &R::ChampionQuantity},
       {"isUpgrade", &R::IsChampionUpgrade}, {"characterWildcard", &R::WildcardId},
       {"characterWildcardQuantity", &R::WildcardQuantity})

FIELDS(metagame::PlayerProfile, {"name", &R::Name}, {"providerUserPicURL", &R::ProviderUserPicUrl},
       {"softCurrency", &R::SoftCurrency}, {"hardCurrency", &R::HardCurrency}, {"trophies", &R::Trophies},
       {"maxTrophies", &R::MaxTrophies}, {"numberOfWins", &R::Wins}, {"numberOfLosses", &R::Losses},
       {"winStreak", &R::WinStreak}, {"maxWinStreak", &R::MaxWinStreak}, {"totalEarned", &R::TotalEarned},
       {"remainingAdVideosByPlacement", &R::RemainingAdsVideosByPlacement}, {"mu", &R::EloMu},
       {"sigma", &R::EloSigma}, {"vipTier", &R::VIPTier}, {"payer", &R::IsPayer},
       {"changeNameCount", &R::NameChangeCount}, {"createdAt", &R::CreatedAt})

namespace metagame {

namespace {

using AccountProvider = MetagameSyncProviderType;

// Keys under "accounts" in the player's data. UpdateCache reads linked ids through this table
// alone, so a provider without an entry here is not filled from an answer.
constexpr std::pair<AccountProvider, std::string_view> kAccountKeys[] = {
    {AccountProvider::MetagameSyncProviderGameCenter, "gamecenter"},
    {AccountProvider::MetagameSyncProviderFacebook, "facebook"},
    {AccountProvider::MetagameSyncProviderGooglePlay, "googleplay"},
    {AccountProvider::MetagameSyncProviderAppleId, "appleid"},
    {AccountProvider::MetagameSyncProviderGoogleSignIn, "googlesignin"}};

// Names under which installations store what the player has seen, in the order of MetagamePlayerCache::Seen.
constexpr std::string_view kSeenEvents[] = {"cap_level_popup",
                                            "lineup_level_cap_tutorial",
                                            "signature_moves_tutorial",
                                            "pop_a_barrel_tutorial",
                                            "free_kick_tutorial",
                                            "boss_mode_tutorial",
                                            "seen_after_skip_tutorial_change_name_popup",
                                            "remove_ads_popup"};
// Catches a missing or extra name, but not a wrong order. NameOf uses the enum value as an index,
// so swapping two names would swap what the player is taken to have seen.
static_assert(std::size(kSeenEvents) == core::MemberCount<MetagamePlayerCache::Seen>());

std::string_view NameOf(MetagamePlayerCache::Seen what) { return kSeenEvents[static_cast<size_t>(what)]; }
std::string Recommendation(const std::string& characterId) {
  return "seen_character_deck_recommendation_" + characterId;
}

// Starts from an empty result, so a new section replaces the earlier one whole. An absent flag
// stays false, and an absent gift leaves the optional empty.
ReengagementData ReadReengagement(const json::Value& data) {
  ReengagementData result;
  if (const json::Value& first = data["firstSession"]["isReengagementFirstSession"]; !first.IsNull())
    result.IsReengagementFirstSession = first.Bool();
  if (const json::Value& character = data["welcomeCharacter"]; !character.IsNull()) {
    result.WelcomeBackCharacterData = json::Read<WelcomeBackCharacterData>(character);
    result.WelcomeBackCharacterData->Rewards =
        RewardBase::GetRewardContentFromJson(character, "rewardContent");
  }
  return result;
}

}  // namespace

// Cuts the common prefix off the enumerator's name: "MetagameSyncProviderFacebook" gives
// "Facebook". New enumerators need the same prefix.
std::string_view MetagameSyncProviderTypeExtensions::Text(MetagameSyncProviderType type) {
  return core::Name(type).substr(std::string_view("MetagameSyncProvider").size());
}

MetagamePlayerCache::MetagamePlayerCache(
    std::shared_ptr<metagame::Player> player, std::shared_ptr<IMetagameLifetimeEvents> seen, Configs configs,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : _player(std::move(player)),
      _lifetimeEvents(std::move(seen)),
      _configs(std::move(configs)),
      _configuration(std::move(configuration)) {}

// Parts that the data leaves out are treated in two ways. Profile members, milestones, tags and
// the reengagement section start from the current state and keep it. Accounts start from an empty
// map, so a provider that isn't mentioned is no longer linked here.
void MetagamePlayerCache::UpdateCache(const json::Value& data) {
  // Read everything first, so that invalid data changes nothing.
  PlayerProfile profile = _profile;
  json::ReadInto(json::Place("player", json::Lenient), data, profile);
  std::vector<std::string> milestones = _milestones;
  if (const json::Value* crossed = data.Find("singularMilestonesCrossed")) {
    // A value that is present replaces the list, and one that isn't an array leaves it empty. Null
    // entries are skipped.
    milestones.clear();
    if (crossed->IsArray())
      for (const json::Value& milestone : crossed->Items())
        if (!milestone.IsNull()) milestones.push_back(json::ToText(milestone));
  }
  if (const json::Value* tags = data.Find("tags")) {
    // Tags are stored trimmed and in lower case, so " VIP" and "vip" become one entry, and lookups
    // have to use lower case.
    profile.ActivePlayerTags.clear();
    for (const json::Value& tag : tags->Items())
      profile.ActivePlayerTags.insert(core::utf8::ToLower(core::Trim(json::ToText(tag))));
  }
  auto slopes = json::Read<std::vector<SlowdownFactorSlopeRange>>(data["slowdownFactorSlope"]);
  std::optional<metagame::ReengagementData> reengagement = _reengagement;
  if (const json::Value& section = data["reengagement"]; !section.IsNull())
    reengagement = ReadReengagement(section);
  std::map<AccountProvider, std::string> accounts;
  for (const auto& [provider, key] : kAccountKeys)
    if (const json::Value& id = data["accounts"][key]; !id.IsNull()) accounts[provider] = id.Text();

  // Reading that can fail belongs above this line; otherwise bad data could leave the members half
  // updated.
  _profile = std::move(profile);
  _milestones = std::move(milestones);
  _slowdownFactorSlope = std::move(slopes);
  _reengagement = std::move(reengagement);
  _accounts = std::move(accounts);
  if (data.Contains("name")) _player->SaveName(_profile.Name);
  if (data.Contains("trophies")) _player->SaveTrophies(_profile.Trophies);
  NotifyObservers();
}

const std::string& MetagamePlayerCache::PublicId() const { return _player->PublicId(); }

// Counts local calendar days rather than full 24 hours. Created at 23:00 and asked at 01:00 the
// next day, it is 25 hours since the first midnight, which is floored to 1.
int32_t MetagamePlayerCache::DaysSinceInstall() const {
  return static_cast<int32_t>(
      std::chrono::floor<std::chrono::days>(core::DateTime::LocalNow() - _profile.CreatedAt.ToLocal().Date())
          .count());
}

bool MetagamePlayerCache::IsShopUnlocked() const {
  return TotalMatches() > 0 && _configuration->FeatureToggle.IsShopEnabled;
}

// Looks at the last ten characters only and minds the case: "player0042" and "xplayer0042" match,
// "Player0042" doesn't.
bool MetagamePlayerCache::HasAutoNamed() const {
  constexpr std::string_view prefix = "player";
  constexpr size_t digits = 4;
  const std::string_view name = Name();
  // Keeps the unsigned subtraction below from wrapping around: "player12" has 8 characters, fewer
  // than the 10 needed.
  if (name.size() < prefix.size() + digits) return false;
  const std::string_view end = name.substr(name.size() - prefix.size() - digits);
  return end.starts_with(prefix) &&
         std::ranges::all_of(end.substr(prefix.size()), [](char c) { return c >= '0' && c <= '9'; });
}

// A change counts even if the new name looks automatic: "player0042" is unset after 0 changes and
// set after 1.
bool MetagamePlayerCache::HasSetName() const {
  return !Name().empty() && (_profile.NameChangeCount >= 1 || !HasAutoNamed());
}

std::string MetagamePlayerCache::TutorialName() const { return HasAutoNamed() ? "you" : Name(); }

void MetagamePlayerCache::ProcessPlayerNameChange(const std::string& newName) {
  _profile.Name = newName;
  // The count is compared before it goes up. With FreeNameChangeCount 1, the first change sees 0
  // and is free, the second sees 1 and costs NameChangeCost. Without a packs config nothing is
  // charged.
  if (_configs.packs && _profile.NameChangeCount >= _configs.packs->NameChange.FreeNameChangeCount)
    _profile.HardCurrency -= _configs.packs->NameChange.NameChangeCost;
  ++_profile.NameChangeCount;
  _player->SaveName(newName);
  NotifyObservers();
}

// Only coins are held at zero: 50 coins and a delta of -80 leave 0. Gems may go negative, and then
// CanEnterMatchMaking returns false.
void MetagamePlayerCache::AddCurrencyRewards(int32_t hardCurrencyDelta, int64_t softCurrencyDelta) {
  if (!hardCurrencyDelta && !softCurrencyDelta) return;
  _profile.HardCurrency += hardCurrencyDelta;
  _profile.SoftCurrency = std::max<int64_t>(_profile.SoftCurrency + softCurrencyDelta, 0);
  NotifyObservers();
}

void MetagamePlayerCache::UpdateCurrencyRewards(int32_t hardCurrency, int64_t softCurrency) {
  if (_profile.HardCurrency == hardCurrency && _profile.SoftCurrency == softCurrency) return;
  _profile.HardCurrency = hardCurrency;
  _profile.SoftCurrency = softCurrency;
  NotifyObservers();
}

// Nothing leaves the profile yet: with 100 gems and no reservation, reserving 30 makes
// HardCurrency() 70 while the profile keeps 100. A refusal changes nothing and notifies nobody.
bool MetagamePlayerCache::ReserveHardCurrency(int32_t amount) {
  if (HardCurrency() < amount) return false;
  _reservedHardCurrency = amount;
  NotifyObservers();
  return true;
}

void MetagamePlayerCache::ClearReservedHardCurrency() {
  if (std::exchange(_reservedHardCurrency, 0)) NotifyObservers();
}

// The reservation is zeroed before the charge, so observers don't see the gems subtracted twice:
// 100 - 30 becomes 70 - 0, and HardCurrency() stays 70. With nothing reserved, AddCurrencyRewards
// gets two zeros and returns.
void MetagamePlayerCache::ChargeReservedHardCurrency() {
  AddCurrencyRewards(-std::exchange(_reservedHardCurrency, 0), 0);
}

void MetagamePlayerCache::SetTrophies(int32_t trophies) {
  _profile.Trophies = trophies;
  _player->SaveTrophies(trophies);
}

const TourConfig* MetagamePlayerCache::AddTrophiesAndGetNewTour(int32_t trophiesDelta) {
  const TourConfig before = HighestUnlockedTour();
  SetTrophies(std::max(_profile.Trophies + trophiesDelta, 0));
  // Has to come before the second HighestUnlockedTour, which takes the maximum into account.
  // Losses leave the maximum alone: 10 trophies and a delta of -25 give 0 trophies and the same
  // maximum.
  _profile.MaxTrophies = std::max(_profile.MaxTrophies, _profile.Trophies);
  const TourConfig& now = HighestUnlockedTour();
  NotifyObservers();
  return now > before ? &now : nullptr;
}

void MetagamePlayerCache::UpdateTrophies(int32_t trophies) {
  SetTrophies(trophies);
  NotifyObservers();
}

const TourConfig& MetagamePlayerCache::HighestUnlockedTour() const {
  if (_highestTour.empty()) return _configs.tours->GetReachedTour({_profile.Trophies, _profile.MaxTrophies});
  // The result needs no check against the end, because SetHighestTourUnlocked accepts an id only
  // if this same list has it exactly once.
  return *std::ranges::find(_configs.tours->GetTours(false), _highestTour, &TourConfig::TourId);
}

void MetagamePlayerCache::SetHighestTourUnlocked(std::string tourId) {
  if (std::ranges::count(_configs.tours->GetTours(false), tourId, &TourConfig::TourId) != 1)
    throw core::Argument("there isn't one tour \"" + tourId + "\"");
  _highestTour = std::move(tourId);
}

bool MetagamePlayerCache::HasUnlockedTour(std::string_view tourId) const {
  if (tourId.empty()) return true;  // available from the start
  return _configs.tours->GetTourById(tourId) <= HighestUnlockedTour();
}

// Goes by the trophies alone, so a tour fixed by SetHighestTourUnlocked has no effect here.
const std::string& MetagamePlayerCache::GetChestSuitableTourID() const {
  return _configs.tours->GetBagTour({_profile.Trophies, _profile.MaxTrophies}).TourId;
}

std::vector<std::string> MetagamePlayerCache::TourOrder() const {
  const auto tours = _configs.tours->GetTours(false);
  std::vector<const TourConfig*> sorted;
  for (const TourConfig& tour : tours) sorted.push_back(&tour);
  // Sorts pointers, so the configs stay as they are. Tours with equal MinTrophies keep their order
  // from the configs.
  std::ranges::stable_sort(sorted, {}, &TourConfig::MinTrophies);
  std::vector<std::string> ids;
  for (const TourConfig* tour : sorted) ids.push_back(tour->TourId);
  return ids;
}

// Expects the ranges in rising order, as the first and last serve as the ends. In a range from 100
// to 200 with factor 0.5 and slope 0.002, 150 trophies give 50 * 0.002 + 0.5 = 0.6. Past the last
// range, or in a gap between two, the last SlowdownFactor applies without a slope.
float MetagamePlayerCache::GetSlowdownFactor(int32_t trophies) const {
  if (_slowdownFactorSlope.empty()) return 1;
  if (trophies < _slowdownFactorSlope.front().MinTrophies) return _slowdownFactorSlope.front().SlowdownFactor;
  for (const SlowdownFactorSlopeRange& range : _slowdownFactorSlope)
    if (trophies >= range.MinTrophies && trophies < range.MaxTrophies)
      return static_cast<float>(trophies - range.MinTrophies) * range.SlowdownFactorSlope +
             range.SlowdownFactor;
  return _slowdownFactorSlope.back().SlowdownFactor;
}

void MetagamePlayerCache::IncreaseWins(int32_t amount) {
  _profile.Wins += amount;
  _profile.WinStreak += amount;
  _profile.MaxWinStreak = std::max(_profile.MaxWinStreak, _profile.WinStreak);
}

void MetagamePlayerCache::IncreaseLosses(int32_t amount) {
  _profile.Losses += amount;
  _profile.WinStreak = 0;
}

// Returns a reference, so a missing account needs a string that outlives the call. A reference to
// a linked id lasts until UpdateCache replaces the map; copy it to keep it longer.
const std::string& MetagamePlayerCache::GetSyncProviderId(MetagameSyncProviderType provider) const {
  static const std::string none;
  const auto found = _accounts.find(provider);
  return found == _accounts.end() ? none : found->second;
}

void MetagamePlayerCache::SetSyncProviderId(MetagameSyncProviderType provider, std::string id) {
  // The Null provider stores nothing, but the observers are still notified.
  if (provider != AccountProvider::MetagameSyncProviderNull) _accounts[provider] = std::move(id);
  NotifyObservers();
}

bool MetagamePlayerCache::IsReengagementFirstSession() const {
  return _reengagement && _reengagement->IsReengagementFirstSession &&
         _configuration->RemoteConfiguration().ReengagementConfiguration.Enabled;
}

bool MetagamePlayerCache::IsReengagementWelcomeBackCharacter() const {
  const auto& switches = _configuration->RemoteConfiguration().ReengagementConfiguration;
  return switches.Enabled && switches.WelcomeCharacterEnabled && _reengagement &&
         _reengagement->WelcomeBackCharacterData &&
         !_reengagement->WelcomeBackCharacterData->IsReengagementWelcomeBackCharacterClaimed;
}

// Marks the gift in memory, so IsReengagementWelcomeBackCharacter turns false without waiting for
// an answer. A later answer with a reengagement section replaces the mark with its own.
void MetagamePlayerCache::SetWelcomeBackReengagementRewardsClaimed() {
  if (_reengagement && _reengagement->WelcomeBackCharacterData)
    _reengagement->WelcomeBackCharacterData->IsReengagementWelcomeBackCharacterClaimed = true;
  NotifyObservers();
}

bool MetagamePlayerCache::HasSeen(Seen what) const { return _lifetimeEvents->HasSeen(NameOf(what)); }
void MetagamePlayerCache::SetSeen(Seen what, bool seen) { _lifetimeEvents->MarkSeen(NameOf(what), seen); }

bool MetagamePlayerCache::GetSeenCharacterDeckRecommendation(const std::string& characterId) const {
  return _lifetimeEvents->HasSeen(Recommendation(characterId));
}
void MetagamePlayerCache::SetSeenCharacterDeckRecommendation(const std::string& characterId) {
  _lifetimeEvents->MarkSeen(Recommendation(characterId));
}

}  // namespace metagame
