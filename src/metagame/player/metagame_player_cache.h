#pragma once

#include "configuration/runtime_configuration.h"
#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "metagame/caches/player_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

class MetagameTourConfigs;
class Player;
struct TourConfig;

// Providers with which players can log in, besides this installation's own account.
ENUM(MetagameSyncProviderType, int32_t, MetagameSyncProviderNull, MetagameSyncProviderFacebook,
     MetagameSyncProviderGooglePlay, MetagameSyncProviderGameCenter, MetagameSyncProviderAppleId,
     MetagameSyncProviderGoogleSignIn)

struct MetagameSyncProviderTypeExtensions {
  static std::string_view Text(MetagameSyncProviderType type);  // "GooglePlay"
};

// From MinTrophies up to, but not including, MaxTrophies: matches get faster with each trophy.
struct SlowdownFactorSlopeRange {
  int32_t MinTrophies = 0, MaxTrophies = 0;
  float SlowdownFactorSlope = 0, SlowdownFactor = 0;
};

// A gift for players who come back after a long time.
struct WelcomeBackCharacterData {
  bool IsReengagementWelcomeBackCharacterClaimed = false;
  std::string ChampionID = "00000000-0000-0000-0000-000000000000";
  int32_t ChampionQuantity = 0;
  bool IsChampionUpgrade = false;
  std::string WildcardId = ChampionID;
  int32_t WildcardQuantity = 0;
  RewardList Rewards;
};

struct ReengagementData {
  bool IsReengagementFirstSession = false;
  std::optional<metagame::WelcomeBackCharacterData> WelcomeBackCharacterData;
};

// What the back end last said about the player. Members that an answer leaves out keep their values.
struct PlayerProfile {
  std::string Name, ProviderUserPicUrl;
  int64_t SoftCurrency = 0;
  int32_t HardCurrency = 0;
  int32_t Trophies = 0, MaxTrophies = 0;
  int32_t Wins = 0, Losses = 0, WinStreak = 0, MaxWinStreak = 0;
  uint64_t TotalEarned = 0;
  std::map<std::string, int32_t, std::less<>> RemainingAdsVideosByPlacement;
  float EloMu = 0, EloSigma = 0;
  int32_t VIPTier = 0, NameChangeCount = 0;
  std::set<std::string, std::less<>> ActivePlayerTags;
  bool IsPayer = false;
  core::DateTime CreatedAt;
};

// The local player, for all screens. Changes of coins, gems, trophies, name and linked accounts notify the
// observers at once. Others wait for the next NotifyObservers.
class MetagamePlayerCache : public IMetagamePlayerCache {
 public:
  struct Configs {
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<const MetagamePacksConfig> packs;
    std::shared_ptr<const MetagameVersionConfig> version;
  };

  MetagamePlayerCache(std::shared_ptr<metagame::Player> player, std::shared_ptr<IMetagameLifetimeEvents> seen,
                      Configs configs,
                      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  // Takes the "player" of an answer. Throws core::Error if it can't be read; then nothing has changed.
  void UpdateCache(const json::Value& data);

  const metagame::Player& GetPlayer() const { return *_player; }
  const std::string& PublicId() const override;
  const PlayerProfile& Profile() const { return _profile; }
  const std::string& Name() const override { return _profile.Name; }
  const std::string& ProviderUserPicUrl() const override { return _profile.ProviderUserPicUrl; }
  int64_t SoftCurrency() const { return _profile.SoftCurrency; }
  int32_t HardCurrency() const { return _profile.HardCurrency - _reservedHardCurrency; }
  int32_t Trophies() const override { return _profile.Trophies; }
  int32_t MaxTrophies() const { return _profile.MaxTrophies; }
  int32_t TotalMatches() const override { return _profile.Wins + _profile.Losses; }
  int32_t Wins() const override { return _profile.Wins; }
  const std::vector<std::string>& SingularMilestonesCrossed() const { return _milestones; }
  int32_t DaysSinceInstall() const;
  bool OnboardingTutorialFinished() const { return TotalMatches() > 0; }
  bool CanEnterMatchMaking() const { return SoftCurrency() >= 0 && HardCurrency() >= 0; }
  bool IsShopUnlocked() const;
  bool GameUpdateAvailable() const { return _configs.version && _configs.version->GameUpdateAvailable; }

  // Names. The back end names new players "player" and four digits.
  bool HasAutoNamed() const;
  bool HasSetName() const;
  std::string TutorialName() const;
  void ProcessPlayerNameChange(const std::string& newName);  // also pays for it

  // Coins and gems. Gems that are reserved for a payment count as spent until its answer comes.
  void AddSoftCurrency(int32_t value) override { AddCurrencyRewards(0, value); }
  void AddHardCurrency(int32_t value) override { AddCurrencyRewards(value, 0); }
  void RemoveSoftCurrency(int64_t value) { AddCurrencyRewards(0, -value); }
  void RemoveHardCurrency(int32_t value) override { AddCurrencyRewards(-value, 0); }
  void AddCurrencyRewards(int32_t hardCurrencyDelta, int64_t softCurrencyDelta);
  void UpdateCurrencyRewards(int32_t hardCurrency, int64_t softCurrency);
  bool ReserveHardCurrency(int32_t amount);  // replaces an earlier reservation; false if there aren't enough
  void ClearReservedHardCurrency();
  void ChargeReservedHardCurrency();

  // Trophies and the tours that they open.
  void AddTrophies(int32_t trophiesDelta) override { AddTrophiesAndGetNewTour(trophiesDelta); }
  const TourConfig* AddTrophiesAndGetNewTour(int32_t trophiesDelta);  // null if none has opened
  void UpdateTrophies(int32_t trophies);
  const TourConfig& HighestUnlockedTour() const;
  // For programs without a back end: sets the highest tour, whatever the player's trophies are.
  void SetHighestTourUnlocked(std::string tourId);
  bool HasUnlockedTour(std::string_view tourId) const;
  const std::string& GetChestSuitableTourID() const;  // for bags that the player is given
  std::vector<std::string> TourOrder() const;
  float GetSlowdownFactor(int32_t trophies) const;
  float SlowdownFactor() const { return GetSlowdownFactor(_profile.MaxTrophies); }

  // Matches. None of these notify the observers.
  void IncreaseWins(int32_t amount);
  void IncreaseLosses(int32_t amount);
  void SetPayer() { _profile.IsPayer = true; }  // players who have bought something see fewer ads
  void UpdateMuAndSigma(float mu, float sigma) { _profile.EloMu = mu, _profile.EloSigma = sigma; }
  void SetRemainingAdsVideos(const std::string& placement, int32_t count) {
    _profile.RemainingAdsVideosByPlacement[placement] = count;
  }
  bool EndedClubSlamMatch = false;  // in this session

  // Linked accounts; empty where there is none.
  const std::string& GetSyncProviderId(MetagameSyncProviderType provider) const;
  void SetSyncProviderId(MetagameSyncProviderType provider, std::string id);

  // For players who come back after a long time.
  const std::optional<metagame::ReengagementData>& ReengagementData() const { return _reengagement; }
  bool IsInReengagementFlow() const { return _reengagement.has_value(); }
  bool IsReengagementFirstSession() const;
  bool IsReengagementWelcomeBackCharacter() const;
  void SetWelcomeBackReengagementRewardsClaimed();

  // What this player has already been shown.
  enum class Seen {
    CapLevelPopup,
    LineupLevelCapTutorial,
    SignatureMoveTutorial,
    PopABarrelTutorial,
    FreeKickTutorial,
    BossModeTutorial,
    AfterSkipTutorialChangeNamePopup,
    RemoveAdsPopup,
  };
  bool HasSeen(Seen what) const;
  void SetSeen(Seen what, bool seen = true);
  bool GetSeenCharacterDeckRecommendation(const std::string& characterId) const;
  void SetSeenCharacterDeckRecommendation(const std::string& characterId);

 private:
  void SetTrophies(int32_t trophies);

  const std::shared_ptr<metagame::Player> _player;
  const std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;
  const Configs _configs;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;

  PlayerProfile _profile;
  std::string _highestTour;  // empty: follows from the trophies
  int32_t _reservedHardCurrency = 0;
  std::vector<std::string> _milestones;
  std::map<MetagameSyncProviderType, std::string> _accounts;
  std::vector<SlowdownFactorSlopeRange> _slowdownFactorSlope;
  std::optional<metagame::ReengagementData> _reengagement;
};

}  // namespace metagame
