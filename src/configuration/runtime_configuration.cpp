/*
 * Keeps the settings in force and lets developers change them. The operators' settings arrive as a
 * whole through UpdateRemoteConfiguration and replace the former ones; the debug variant then puts
 * the developer's stored choices on top. Those choices live in Preferences under text keys, so
 * they outlast a new remote configuration. An override changes the settings in memory and the
 * stored value together, so that the two agree.
 */
#include "configuration/runtime_configuration.h"

#include "configuration/in_game_ads_debug.h"
#include "engine/core/preferences.h"

namespace configuration {

using core::Preferences;

void IRuntimeConfiguration::UpdateRemoteConfiguration(configuration::RemoteConfiguration remote) {
  _remote = std::move(remote);
  // Comes after the assignment so that listeners who read the configuration find the new one. The
  // section is taken from _remote because the parameter has been moved from.
  CustomizationAssetsUpdated(_remote.CustomizationAssetsConfiguration);
}

std::shared_ptr<IRuntimeConfiguration> ShippedConfiguration(const std::filesystem::path& content) {
  const auto configuration = std::make_shared<ReleaseRuntimeConfiguration>();
  configuration->UpdateRemoteConfiguration(
      RemoteConfiguration::FromJson(json::ParseFile(content / "metagame/remote_config.json")));
  return configuration;
}

namespace {

void Load(const char* key, bool& value) { value = Preferences::GetInt(key, value) > 0; }
void Load(const char* key, int32_t& value) { value = Preferences::GetInt(key, value); }
void Load(const char* key, float& value) { value = Preferences::GetFloat(key, value); }
void Load(const char* key, std::string& value) { value = Preferences::GetText(key, value); }
// Numbers beyond the last member come from another version and count as the last member.
template <core::NamedEnum E>
void Load(const char* key, E& value) {
  const int64_t last = core::Members<E>().back().value;
  // If the last member is 3, a stored 7 gives 3 and a stored 2 stays 2. This relies on the member
  // declared last having the highest number.
  value = static_cast<E>(std::min<int64_t>(Preferences::GetInt(key, static_cast<int32_t>(value)), last));
}

struct Switch {
  const char* key;
  // If true, the switch is on unless the developer has turned it off. If false, the operators' value counts
  // until the developer sets one.
  bool isAlwaysOurs;
  // A function and not a member pointer, because some switches lie inside a nested section, which
  // one member pointer can't reach.
  bool& (*in)(RemoteConfiguration&);
};
#define IN(member) [](RemoteConfiguration& remote) -> bool& { return remote.member; }
constexpr Switch kSwitches[] = {
    {"enable_tournaments", true, IN(EnableTournaments)},
    {"enable_football_tutorial_video", true, IN(FootballConfiguration.EnableFootballTutorialVideo)},
    {"enable_bullseye", true, IN(EnableBullseye)},
    {"enable_rolling_offer", true, IN(RollingOfferConfiguration.Enabled)},
    {"enable_deck_recommendation", true, IN(DeckRecommendationConfiguration.Enabled)},
    {"show_remove_ads_popup", false, IN(InterstitialAds.ShowRemoveAdsPopup)},
    {"enable_skins", false, IN(EnableSkins)},
    {"enable_main_menu_widgets", false, IN(MainMenuWidgets.Enabled)},
    {"enable_interstitial", false, IN(InterstitialAds.Enabled)},
    {"enable_paying_players_ad_free", false, IN(AdsConfiguration.EnablePayingPlayersAdFree)},
    {"enable_interstitial_cooldown", false, IN(AdsConfiguration.EnableInterstitialCooldown)},
    {"enable_change_star_champion", false, IN(TrophiesPerChampionConfiguration.ChangeStarChampionEnabled)}};
#undef IN
constexpr const char* kDiscountType = "offer_discount_type";

}  // namespace

DebugRuntimeConfiguration::DebugRuntimeConfiguration() {
// The member's type selects the Load overload, and its present value is the fallback if nothing is
// stored.
#define LOAD(Type, Name, Release, Debug, Key) Load(Key, _##Name);
  RUNTIME_VARIANTS(LOAD)
#undef LOAD
  ApplyRemoteConfigOverrides();
}

void DebugRuntimeConfiguration::Store(const char* key, int32_t value) {
  Preferences::SetInt(key, value);
  Preferences::Save();
}

void DebugRuntimeConfiguration::Store(const char* key, float value) {
  Preferences::SetFloat(key, value);
  Preferences::Save();
}

void DebugRuntimeConfiguration::Store(const char* key, const std::string& value) {
  Preferences::SetText(key, value);
  Preferences::Save();
}

TimeToLandBuffCheatData DebugRuntimeConfiguration::TimeToLandBuffCheat() const {
  using Data = TimeToLandBuffCheatData;
  return {Preferences::GetInt(Data::EnabledKey) == 1, Preferences::GetFloat(Data::MinBuffOffsetKey, 0.4f),
          Preferences::GetFloat(Data::MinNormalizedSwipeSpeedBufferedKey, 0.7f)};
}

BallHeightScoreCheatData DebugRuntimeConfiguration::BallHeightScoreCheat() const {
  using Data = BallHeightScoreCheatData;
  return {Preferences::GetInt(Data::EnabledScoreByBallAbsoluteHeightKey) == 1,
          Preferences::GetInt(Data::ScoreByBallRelativeHeightKey),
          Preferences::GetInt(Data::ScoreByBallAbsoluteHeightKey)};
}

void DebugRuntimeConfiguration::UpdateRemoteConfiguration(configuration::RemoteConfiguration remote) {
  IRuntimeConfiguration::UpdateRemoteConfiguration(std::move(remote));
  // The call above replaced all remote settings, so the developer's choices must be put back.
  ApplyRemoteConfigOverrides();
}

void DebugRuntimeConfiguration::ApplyRemoteConfigOverrides() {
  // With nothing stored, enable_bullseye becomes true even if operators sent false, while
  // enable_skins keeps their value. With a stored 0, both become false.
  for (const Switch& each : kSwitches)
    if (each.isAlwaysOurs || Preferences::Has(each.key))
      each.in(_remote) = Preferences::GetInt(each.key, 1) == 1;
  if (Preferences::Has(kDiscountType)) _remote.OfferDiscount.Group = Preferences::GetText(kDiscountType);
  InGameAdsDebug::Load().ApplyTo(_remote);
}

void DebugRuntimeConfiguration::Override(std::string_view key, bool value) {
  const auto found = std::ranges::find(kSwitches, key, &Switch::key);
  // Thrown before anything is changed or stored.
  if (found == std::end(kSwitches)) throw core::Argument("nobody reads the switch " + std::string(key));
  found->in(_remote) = value;
  // Uses the table's key because a string_view needn't end in a null character. The bool is stored
  // as 1 or 0, and ApplyRemoteConfigOverrides compares with 1.
  Store(found->key, value);
}

void DebugRuntimeConfiguration::OverrideDiscountType(DiscountType type) {
  _remote.OfferDiscount.Group = core::Name(type);
  Store(kDiscountType, _remote.OfferDiscount.Group);
}

}  // namespace configuration
