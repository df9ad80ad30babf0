/*
 * Covers how remote settings are read from loosely typed JSON, how a developer's stored choices
 * take precedence over them, and how player preferences and ongoing purchases are reported. Remote
 * settings are parsed into a RemoteConfiguration, which DebugRuntimeConfiguration then merges with
 * values from core::Preferences. That store is shared between objects and tests, so tests that
 * write to it delete their keys at the end. Two further tests compare the settings with files
 * under content, by paths relative to the working directory.
 */
#include "configuration/remote_configuration.h"

#include "configuration/app_preferences.h"
#include "configuration/parse_member.h"
#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/fields.h"
#include "engine/core/preferences.h"

namespace configuration {

static RemoteConfiguration Read(std::string_view text) {
  return RemoteConfiguration::FromJson(json::Parse(text));
}

TEST(RemoteConfiguration, ReadsWhatOperatorsWrite) {
  const auto remote =
      Read(R"({"GachaConfiguration":{"Enabled":true,"NoveltyConfiguration":{"BaseSpinDuration":3}},
      "MinMatchesToShowAds":2.5,"BullseyeFaqSectionId":42,"EnableSkins":0,"enableBullseye":false,
      "NylonStringsThreshold":null,"Premium":null,"ScreenDpiReferenceValue":[],
      "ProPassPopupConfiguration":{"StartFreeTierEnabled":true,"Tags":"REVAMPED  WEEKLY_ONLY"}})");
  // MultiPullEnabled is missing from the section that was sent and keeps its default, as does the
  // percentage in the nested section below.
  EXPECT_TRUE(remote.GachaConfiguration.Enabled && remote.GachaConfiguration.MultiPullEnabled);
  EXPECT_EQ(remote.GachaConfiguration.NoveltyConfiguration.TierOneNearMissPercentage, 70);
  // Values are converted to the type of the member: 2.5 becomes 2, the number 42 becomes text and
  // 0 becomes false.
  EXPECT_EQ(remote.MinMatchesToShowAds, 2);
  EXPECT_EQ(remote.BullseyeFaqSectionId, "42");
  EXPECT_FALSE(remote.EnableSkins);
  EXPECT_TRUE(remote.EnableBullseye);  // letter case counts
  // Null and an empty array both read as 0 for a number.
  EXPECT_EQ(remote.NylonStringsThreshold, 0);
  EXPECT_EQ(remote.ScreenDpiReferenceValue, 0);
  // Both flags come from the words in Tags; the double space between them does no harm.
  EXPECT_TRUE(remote.ProPassPopupConfiguration.RevampEnabled &&
              remote.ProPassPopupConfiguration.IsWeeklyPurchase);
  // Stays false although the JSON sends true for this very name.
  EXPECT_FALSE(remote.ProPassPopupConfiguration.StartFreeTierEnabled);
  EXPECT_EQ(
      remote.GetEnabledEventTypes(),
      (std::vector{MetagameEventType::Bullseye, MetagameEventType::Tournament, MetagameEventType::Gacha}));
  // An object where a bool belongs is an error, unlike the null and the empty array above.
  EXPECT_THROW(Read(R"({"EnableSkins":{}})"), core::Error);
  EXPECT_TRUE(Read("{}").SoftUpdatePopupConfiguration.Enable);
  // A missing section keeps Enable at true, but a section that is present and empty turns it off.
  EXPECT_FALSE(Read(R"({"SoftUpdatePopupConfiguration":{}})").SoftUpdatePopupConfiguration.Enable);
  const auto popup =
      Read(
          R"({"ProPassPopupConfiguration":{"CloseButtonBackgroundColor":"White","CloseButtonIconColor":"#f00"}})")
          .ProPassPopupConfiguration;
  EXPECT_EQ(popup.GetCloseButtonBackgroundColor(), core::Color::White);
  // Each digit of the short form stands for a doubled one: #f00 is ff0000, so red is 1 and alpha
  // is full.
  EXPECT_EQ(popup.GetCloseButtonIconColor(), core::Color(1, 0, 0, 1));
  EXPECT_FALSE(remote.ProPassPopupConfiguration.GetCloseButtonIconColor());
}

TEST(RemoteConfiguration, OperatorsNameAMemberOrGiveItsNumber) {
  // Names must match in letter case, and a number must belong to a member: 2 is Female, while 7
  // gives nothing.
  const std::pair<const char*, std::optional<GenderState>> cases[] = {{"Female", GenderState::Female},
                                                                      {"2", GenderState::Female},
                                                                      {"female", std::nullopt},
                                                                      {"7", std::nullopt}};
  for (const auto& [text, voice] : cases) EXPECT_EQ(ParseKnownMember<GenderState>(text), voice) << text;
}

TEST(RemoteConfiguration, RemindersHavePicturesWithoutTheOperatorsHelp) {
  const json::Value pictures = json::From(RemoteConfiguration())["NotificationImagesConfiguration"];
  ASSERT_EQ(pictures.Size(), 7u);
  for (const auto& [reminder, file] : pictures.Members())
    EXPECT_TRUE(std::filesystem::is_regular_file("content/notifications/" + file.Text())) << reminder;
}

TEST(RemoteConfiguration, TheShippedFileNamesOnlyWhatIsRead) {
  const json::Value shipped = json::ParseFile("content/metagame/remote_config.json");
  const json::Value known = json::From(RemoteConfiguration());
  // Walks both trees together and reports unknown keys with their path. It goes down only where
  // the known member is an object with members of its own, so an object that is empty by default
  // accepts any keys. It is a std::function because the lambda calls itself.
  const std::function<void(const json::Value&, const json::Value&, std::string)> check =
      [&](const json::Value& part, const json::Value& all, const std::string& path) {
        for (const auto& [key, value] : part.Members()) {
          EXPECT_TRUE(all.Contains(key)) << path << key;
          if (all[key].IsObject() && all[key].Size() > 0) check(value, all[key], path + key + "/");
        }
      };
  check(shipped, known, "");
}

TEST(RuntimeConfiguration, LoginsChangeItInPlaceAndDevelopersKeepTheirChoices) {
  // Stored before the object is made, since the error type is checked before any update: 5 gives
  // PolarDisplacement.
  core::Preferences::SetInt("error_type", 5);
  core::Preferences::SetInt("enable_tournaments", 0);
  DebugRuntimeConfiguration developer;
  // The reference is taken before the update, so the checks through it show that the same object
  // is changed rather than replaced.
  const RemoteConfiguration& kept = developer.RemoteConfiguration();
  EXPECT_EQ(developer.Error(), ErrorType::PolarDisplacement);
  developer.UpdateRemoteConfiguration(
      Read(R"({"EnableTournaments":true,"EnableBullseye":false,"EnableSkins":false})"));
  // The stored 0 wins over the true from the login. EnableSkins has no stored choice yet and
  // follows the login.
  EXPECT_FALSE(kept.EnableTournaments);
  EXPECT_TRUE(kept.EnableBullseye);
  EXPECT_FALSE(kept.EnableSkins);
  developer.Override("enable_skins", true);
  developer.SetFrameSize(0.5f);
  // A second object sees the override and the frame size, because the first one saved them in the
  // preferences.
  DebugRuntimeConfiguration next;
  EXPECT_TRUE(next.RemoteConfiguration().EnableSkins);
  EXPECT_EQ(next.FrameSize(), 0.5f);
  for (const char* key : {"error_type", "enable_tournaments", "enable_skins", "frame_size"})
    core::Preferences::Delete(key);
}

TEST(Preferences, TellWhatThePlayerChoseAndIsBusyWith) {
  std::string sound;
  RudaraAppPreferences preferences(
      [&](bool music, bool sfx) { sound += music ? "m" : "-", sound += sfx ? "s " : "- "; });
  EXPECT_FALSE(preferences.GetStrokeTypeIndicatorEnabled() || preferences.GetSwipeSensitivity());
  preferences.EnableMusic(false);
  preferences.EnableSfx(false);
  // Three reports: "ms " before either switch is touched, "-s " once music is off, "-- " once
  // effects are off too.
  EXPECT_EQ(sound, "ms -s -- ");
  preferences.ToggleChat();
  EXPECT_TRUE(preferences.GetChatMuted());
  for (const char* key : {"MusicEnabled", "SFXEnabled", "ChatEnabled"}) core::Preferences::Delete(key);

  VolatilePreferences busy;
  std::string heard;
  const core::Connection listens =
      busy.IapStatusUpdated.Add([&](bool isBuying) { heard += isBuying ? "+" : "-"; });
  busy.AddOngoingIap("gems");
  busy.AddOngoingOrderClaim("t1", "gems");
  busy.RemoveOngoingIap("gems");
  EXPECT_TRUE(busy.PreventBackgroundDisconnect() && busy.IsOrderClaimedOrClaiming("t1"));
  busy.RemoveOngoingOrderClaim("t1");
  // Each change reports whether anything is still going on. Removing the purchase still gives "+"
  // because the claim on t1 remains; only removing the claim gives "-".
  EXPECT_EQ(heard, "+++-");
  EXPECT_FALSE(busy.PreventBackgroundDisconnect() || busy.IsOrderClaimedOrClaiming(""));
}

}  // namespace configuration
