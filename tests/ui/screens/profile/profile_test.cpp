/*
 * Drives the profile screens by their view paths and checks them against the caches. The first two
 * tests reach a profile through the hub: the player's own, with its tabs, and another player's,
 * from the rankings. CopyTeamTest needs two accounts at a real back end instead, as one player
 * copies the lineup of the other.
 */
#include "configuration/volatile_preferences.h"
#include "engine/core/format.h"
#include "engine/ui/recycling_list.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/profile/profile_hub.h"

namespace ui {
namespace {

using metagame::ItemType;

using ProfileTest = HubTest;

TEST_F(ProfileTest, PlayersFindTheirProfileAndMatchesAndChooseATitle) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  Show();
  t.Click("Profile");
  t.Until([&] { return t.Shown("ProfileView/Header"); });
  t.Step(1);
  // Copying a lineup makes sense only for another player's profile, so the own one must not offer
  // it.
  EXPECT_FALSE(t.Shown("CopyTeam"));
  EXPECT_EQ(
      t.Read("Stats/profile_total_games"),
      core::FormatNumber(caches.PlayerCache->Profile().Wins + caches.PlayerCache->Profile().Losses, "N0"));

  // Declared before the connection, so that it outlives the handler that writes to it.
  std::string copied;
  const core::Connection copying =
      input::Input::TextCopied.Add([&](const std::string& text) { copied = text; });
  t.Click("ProfileView/PlayerId");
  EXPECT_EQ(copied, caches.PlayerCache->PublicId());
  // This flag is shared state outside the fixture. The exchange checks that the tap set it and
  // clears it at once, so that it doesn't leak into what runs next.
  bool& isSharing = configuration::VolatilePreferences::Current().WaitingForShareResponse;
  EXPECT_TRUE(std::exchange(isSharing, false))
      << "the game must go on when the player has pasted the id elsewhere";

  const metagame::MetagamePlayerTitlesCache& titles = *caches.PlayerTitlesCache;
  // The title must differ from the equipped one, or the wait below would be over before anything
  // was chosen.
  const auto other = std::ranges::find_if(
      titles.OwnedTitles(), [&](const auto& title) { return title.Id != titles.EquippedTitleId(); });
  ASSERT_NE(other, titles.OwnedTitles().end());
  // Copies, because `other` points into the cache that the choice is about to update.
  const std::string id = other->Id, key = other->LocalizationKey;
  t.Click("ProfileView/EditTitle");
  t.Step(1);
  t.Click("ProfileChooseTitlePopupView/Titles/" + key);
  // Waits for the cache to take the new title before the popup closes, so the header is read after
  // the change.
  t.Until([&] { return titles.EquippedTitleId() == id; });
  t.Click("ProfileChooseTitlePopupView/Close");
  t.Step(1);
  EXPECT_EQ(t.Read("ProfileView/Header/PlayerTitle"), Localizer::Localize(key).Text);

  t.Drag("ProfileHubView/Tab1", {});  // a tap; Click refuses tabs, as their Toggle is switched off
  t.Until([&] { return t.Shown("MatchLogView"); });
  EXPECT_FALSE(t.Shown("ProfileView"));
  // From the second tab, the back key closes the whole hub rather than returning to the first tab.
  hub->OnApplicationBackKeyPressed();
  t.Step(1);
  EXPECT_FALSE(t.Shown("ProfileHubView"));
}

TEST_F(ProfileTest, RankingsLeadToThePlayersProfiles) {
  Show();
  t.Click("League/content/League");
  t.Step(1);
  t.Drag("LeagueHubView/Tab1", {});
  t.Until([&] { return t.Shown("RankingView/RankingViewCell[104]"); });
  t.Step(1);
  const std::string name = t.Read("RankingView/RankingViewCell[104]/PlayerNameWithBadge");
  // The same tap opens the tooltip and closes it again, so what a call does depends on the state
  // before it.
  const auto touch = [&] {
    t.Click("RankingView/RankingViewCell[104]");
    t.Step(1);
  };
  touch();
  EXPECT_TRUE(t.Shown("Tooltip"));
  touch();
  EXPECT_FALSE(t.Shown("Tooltip"));
  // Opens the tooltip a third time, so that the scroll has something to close.
  touch();
  auto& list = t.Get<RecyclingList>("RankingView/PinnedList/list");
  list.SetPositionAlong(list.PositionAlong() - 20);
  t.Step(1);
  EXPECT_FALSE(t.Shown("Tooltip"));
  for (const bool areClubsOn : {false, true}) {
    // Set before the profile is opened, so the club button of this pass is built with the new
    // setting.
    services->Configs->ClubsConfig->Enabled = areClubsOn;
    touch();
    t.Click("Tooltip/match_history_see_profile");
    t.Until([&] { return t.Shown("ProfileView/Header"); });
    EXPECT_EQ(t.Read("ProfileView/Header/PlayerNameWithBadge"), name);
    EXPECT_EQ(t.Get<Button>("ProfileView/ClubRow/Club").IsInteractable(), areClubsOn);
    // Another player's profile comes without the hub's tabs.
    EXPECT_FALSE(t.Shown("ProfileHubView/Tab0"));
    // Back to the rankings, where the next pass starts with the same tap.
    hub->OnApplicationBackKeyPressed();
    t.Step(1);
    EXPECT_TRUE(t.Shown("RankingView"));
  }
}

struct CopyTeamTest : OnlineScreensTest {
  // Opens the lineup of another player, who has a racket that this player may lack.
  void Open(metagame::OnlinePlayer& other, const std::string& racket) {
    // The other player has to own the racket before equipping it, so it is granted first.
    metagame::PackReward reward;
    reward.Items[racket] = 1;
    backend::Wallet(*other.account).Grant(backend->GetServices(), reward);
    // Both players are new, so their active decks have the same id.
    const int32_t deck = services->Caches->PlayerInventoryCache->ActiveDeckId();
    // The request goes through the other player's queue and is waited for, so the lineup holds the
    // racket before its profile is opened.
    Wait(other.queue->RequestAsync("metagame.itemHandler.equipItem",
                                   json::Object({{"deck", deck}, {"itemId", racket}})));
    screen->PresentViewController(CreateProfilePopupHubViewController(services, {.PlayerId = other.id}));
    ASSERT_TRUE(Until([&] { return t.Shown("ProfileView/CopyTeam"); }));
    t.Step(1);
  }
  // Reads the active deck in this player's caches, so Deck1, which the test copies to, has to be
  // that deck.
  std::string Racket() const {
    return services->Caches->PlayerInventoryCache->ActiveDeck()[ItemType::RACKET]->ItemId;
  }
};

TEST_F(CopyTeamTest, ALineupIsCopiedOnlyWithAllItsCards) {
  const std::string before = Racket();
  const auto& rackets = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::RACKET);
  // Takes the first racket that differs from the player's own. The result is used unchecked, so
  // the config must hold at least two rackets.
  const std::string racket =
      (*std::ranges::find_if(rackets, [&](const auto* item) { return item->Id != before; }))->Id;
  metagame::OnlinePlayer other(*backend);
  Open(other, racket);
  const auto copy = [&] {
    t.Click("ProfileView/CopyTeam");
    t.Step(1);
    t.Click("Tooltip/Deck1");
    t.Step(1);
  };
  copy();
  // The player lacks the racket, so the deck must stay as it was.
  EXPECT_EQ(Racket(), before);

  metagame::PackReward reward;
  reward.Items[racket] = 1;
  Give(reward);
  // Give changes the account alone. Without this, the client would still count the racket as
  // missing.
  Load();
  copy();
  EXPECT_EQ(Racket(), racket);
  // The check above could pass on a change made in the caches alone. Loading again shows that the
  // copy reached the back end.
  Load();  // as after a restart
  EXPECT_EQ(Racket(), racket);
}

}  // namespace
}  // namespace ui
