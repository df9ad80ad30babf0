/*
 * Checks that a client which applies the message about a match's end to its caches arrives at the
 * state that the back end has stored. Play records a match in the back end and returns the message
 * for the players, a reward handler applies it to the caches, and Describe turns the result into
 * text that is compared with the text for a fresh login. The back end is already ahead of the
 * caches when Play returns, so the handler has to run before the comparison. The guided matches
 * differ: their messages are built by hand and their results are checked directly.
 */
#include "metagame/matches/match_reward_handlers.h"

#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/clubs.h"
#include "backend/events/event_calendar.h"
#include "backend/matches/match_results.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "match/assembly/data/match_data.h"
#include "metagame/events/blitz.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/session_caches.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "platform/api/recording_analytics.h"
#include "protos/match_ended.pb.h"
#include "server/host/match_ended_answer.h"

namespace metagame {

using backend::EndedMatchKind;

// Prepares an account with a two-formed champion, some strings and drinks, and a place in the
// running blitz. The account, the back end's clock and the match data are shared by everything
// that a test plays.
class MatchRewardHandlersTest : public OnlineTest {
 protected:
  MatchRewardHandlersTest() {
    // The loop goes on after a hit, so the last string that isn't the rookie's is taken.
    for (const ItemConfig* card : configs->ItemsConfig->GetAllItemsOfType(ItemType::STRING))
      if (card->Id != ItemConfigCollection::ROOKIE_STRING_ID) string = card->Id;
    StartBackend();
    backend::Clock& time = backend->GetServices().clock;
    // An aliasing pointer without ownership: it refers to the clock inside the back end and never
    // deletes it. Client and back end thus see the same time, also after a test has moved it.
    clock = std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(), &time);
    // Moves the clock forward to the start of the blitz. If the event began 50 seconds ago, the
    // difference is -50 and the clock stays where it is.
    time.Move(std::max<int64_t>(0, backend::FindEvent(backend->GetServices(), "blitz").start - time.Now()));
    me = std::make_unique<OnlinePlayer>(*backend);
    backend::Wallet(*me->account)
        .Grant(backend->GetServices(),
               PackReward{.HardCurrency = 100,
                          .Items = {{string, 9}, {TwoFormed().MetagameInfo.LinkedToItemId, 1}},
                          .Boosters = {{drink, 5}}});
    // This first login serves to find the id of the champion's deck. Equipping it changes the back
    // end and not these caches, which is why the client logs in again below.
    const auto atFirst = Login();
    for (const auto& deck : atFirst->PlayerInventoryCache->GetDecks())
      if (deck->CharacterItemId() == TwoFormed().Id && !deck->Locked)
        Wait(me->queue->RequestAsync("metagame.itemHandler.equipCharacterDeck",
                                     json::Object({{"deck", deck->Id}})));
    // Set before the second login, so that the caches start with the same wins and trophies as the
    // account.
    me->account->data.Set("numberOfWins", 20);
    backend::Wallet(*me->account).Add("maxTrophies", 400);
    caches = Login();
    const auto blitz = caches->EventsCache->BlitzCache();
    blitz->UpdateClient(std::make_shared<MetagameBlitzClient>(me->lanes));
    Wait(blitz->SignUpOnBlitz());
  }

  // Returns the second form of a champion, which is equipped.
  const ItemConfig& TwoFormed() const {
    // The list holds pointers, so the iterator is dereferenced twice to get from the list to the
    // card itself. The configuration must contain at least one second form.
    const auto characters = configs->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
    return **std::ranges::find_if(characters,
                                  [&](auto* one) { return configs->ItemsConfig->IsSecondary(one->Id); });
  }
  // Returns the caches of a client that has just logged in.
  std::shared_ptr<MetagameCacheCollection> Login() const {
    // Builds a new collection for each call and fills it from the back end's answers. Comparing
    // with it therefore leaves the caches under test as the handlers made them. What Describe
    // reads has to be loaded here, or the comparison would be with an empty value.
    auto loaded = std::make_shared<MetagameCacheCollection>(
        CreateCaches({.Player = std::make_shared<Player>("server", me->accessToken, me->id),
                      .Documents = *configs,
                      .Configuration = configuration::ShippedConfiguration(core::Folders::Content()),
                      .Clock = clock,
                      .Queue = me->lanes}));
    UpdatePlayerCache(*loaded, Ask("playerHandler.getPlayer")["player"]);
    UpdateShopCache(*loaded, Ask("gemStoreHandler.getPlayerStore"));
    UpdateInventoryCache(*loaded, Ask("itemHandler.getInventory")["inventory"]);
    loaded->SeasonCache->UpdateCache(Ask("seasonHandler.getSeasons"));
    loaded->CoinsPiggyBankCache->UpdateCache(Ask("coinsPiggyBankHandler.get"));
    loaded->ChampionBadgeCache->UpdateInstancesCache(Ask("championBadgeHandler.getChampionBadgeInstances"));
    return loaded;
  }
  // Adds the common prefix and sends an empty object, so "seasonHandler.getSeasons" is requested
  // as "metagame.seasonHandler.getSeasons".
  json::Value Ask(const std::string& route) const {
    return Wait(me->queue->RequestAsync("metagame." + route, json::Object()));
  }

  // Writes the values that a match can change into one line, such as "coins 100, gems 5, ", so a
  // failed comparison shows which of them differ. A kind of reward that isn't added here can
  // differ between client and back end without failing a test.
  std::string Describe(const MetagameCacheCollection& known) const {
    const PlayerProfile& player = known.PlayerCache->Profile();
    const PlayerInventoryCache& inventory = *known.PlayerInventoryCache;
    std::string text;
    const auto add = [&](const char* what, const auto& value) {
      text += std::string(what) + " " + std::to_string(value) + ", ";
    };
    add("coins", player.SoftCurrency);
    add("gems", player.HardCurrency);
    add("trophies", player.Trophies);
    add("champion's", known.CharacterTrophyCache->GetTrophies(inventory.ActiveDeck().CharacterItemId()));
    add("wins", player.Wins);
    add("losses", player.Losses);
    add("streak", player.WinStreak);
    // The fraction is cut off, so 25.9 is written as 25.
    add("mu", int32_t(player.EloMu));
    add("strings", inventory.GetPlayerItemInfo(string)->CopiesOwned);
    add("drinks", (*known.PlayerBoosterInventoryCache)[drink].Quantity);
    add("season", known.SeasonCache->CurrentSeason()->RewardsTrack.Score);
    add("victories", known.BagCache->ClosestToOpenVictoryBag()->Points);
    add("badge", known.ChampionBadgeCache->Current().HardCurrency);
    text += known.ChampionBadgeCache->Current().TourId + "'s, ";
    add("bank", known.CoinsPiggyBankCache->Value()->SoftCurrency);
    // The bags are written in their order, so a bag in another place makes the texts differ as
    // well as a missing one.
    for (const MetagameMatchBag& bag : known.BagCache->MatchBags())
      text += bag.Type + " " + bag.TourId + ", ";
    return text;
  }

  // Plays a match. The server reports it to the back end and tells its players.
  match::MatchEndedMessage Play(EndedMatchKind kind, bool wins, const std::string& matchId) {
    // The match data is one object, which the handlers have received through Around. Each call
    // overwrites it, so a message should be handled before the next match is played.
    match->MatchId = matchId;
    match->TourId = tour;
    match->P1 = {.Id = 1, .PlayerId = me->id, .Team = match::Team::A};
    match->P2 = {.Id = 2, .PlayerId = "bot", .Team = match::Team::B};
    // The player is always P1 in team A; who wins decides just which of the two is put down as
    // winner. The score is 7 to 3 in both cases.
    const match::MatchResult result{.MatchId = matchId,
                                    .Winner = wins ? match->P1 : match->P2,
                                    .Loser = wins ? match->P2 : match->P1,
                                    .WinnerPoints = 7,
                                    .LoserPoints = 3};
    protos::MatchEndedArg report;
    report.set_matchid(matchId);
    report.set_winnerpoints(result.WinnerPoints);
    report.set_loserpoints(result.LoserPoints);
    // Both references point into the report, so what is set through them below is part of what the
    // back end receives.
    protos::MatchEndedTeamPlayer &own = wins ? *report.add_winnerteam() : *report.add_loserteam(),
                                 &other = wins ? *report.add_loserteam() : *report.add_winnerteam();
    own.set_publicid(me->id);
    own.add_items()->set_id(string);
    protos::MatchEndedBooster& drunk = *own.add_boosters();
    // One drink of five is reported as used, and Describe follows the number that remains.
    drunk.set_id(drink);
    drunk.set_amountavailable(5);
    drunk.set_amountconsumed(1);
    other.set_publicid("bot");
    other.set_botskill("easy");
    // Tests choose the tour by setting the member before they call this method.
    for (auto* player : {&own, &other}) player->set_tourid(tour);
    // From here on the account has its rewards. The answer is then turned into the message that
    // players get, which is what the handlers work with.
    const protos::MatchEndedResponse answer = RecordMatch(backend->GetServices(), report, kind);
    return server::ReadMatchEndedAnswer(*match, result, answer);
  }

  // The services that a client's match uses.
  MatchRewardServices Around() const {
    // Hands out the caches that are current now. A test that replaces them by logging in has to do
    // so before this call, or its handler would fill the old ones. The coins for the reports are
    // looked up when a report asks for them, not here.
    const auto reports = std::make_shared<analytics::RudaraAnalytics>(analytics::AnalyticsServices{
        .Module = events,
        .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>(),
        .Clock = clock,
        .Player = [this] { return analytics::PlayerFacts{.Coins = caches->PlayerCache->SoftCurrency()}; }});
    reports->SetMatchMemory(1, "match", "here", me->id, "bot");
    return {match, caches, configs, reports, clock};
  }

  const std::string drink{MetagameBoostersConfig::kEnergyDrinkBoosterId};
  // The string is picked in the constructor, granted there, named in the reports as the player's
  // item and counted by Describe.
  std::string string, tour = "Tour1";
  const std::shared_ptr<const MetagameConfigCollection> configs =
      std::make_shared<const MetagameConfigCollection>(MetagameConfigCollection::Offline());
  std::shared_ptr<const foundation::IClock> clock;
  const std::shared_ptr<match::MatchData> match = std::make_shared<match::MatchData>();
  const std::shared_ptr<platform::RecordingAnalytics> events =
      std::make_shared<platform::RecordingAnalytics>();
  std::unique_ptr<OnlinePlayer> me;
  // The client under test. After the login, the handlers bring in what a match has given.
  std::shared_ptr<MetagameCacheCollection> caches;
};

// Caches aren't loaded again after a match, so client and back end must come to the same result.
TEST_F(MatchRewardHandlersTest, ClientsTakeOverWhatTheBackEndGave) {
  const MatchRewardServices services = Around();
  // An empty event means that no "MatchFinished " may be sent, as for the blitz; otherwise exactly
  // one is expected.
  const struct {
    EndedMatchKind Kind;
    std::shared_ptr<match::IMatchRewardHandler> Handler;
    std::string_view Event;
  } cases[] = {{EndedMatchKind::Tour, std::make_shared<TourMatchRewardHandler>(services), "MatchFinished "},
               {EndedMatchKind::Tournament, std::make_shared<TournamentMatchRewardHandler>(services),
                "MatchFinished "},
               {EndedMatchKind::Blitz, std::make_shared<BlitzMatchRewardHandler>(services), ""},
               {EndedMatchKind::AmongFriends, std::make_shared<NoRewardsMatchRewardHandler>(services),
                "MatchFinished "}};
  // The four handlers share one set of caches, so eight matches add up. Comparing after each of
  // them shows the first one at which client and back end part.
  int32_t matches = 0;
  for (const auto& [kind, handler, event] : cases)
    for (const bool wins : {true, false}) {
      SCOPED_TRACE(std::to_string(int(kind)) + (wins ? " won" : " lost"));
      // Events of the previous match would be counted again otherwise.
      events->Events.clear();
      // The ids run from match1 to match8, so the back end gets a new match each time and not a
      // repetition.
      handler->HandleReward(Play(kind, wins, "match" + std::to_string(++matches)));
      EXPECT_EQ(Describe(*caches), Describe(*Login()));
      EXPECT_EQ(std::ranges::count_if(events->Events,
                                      [&](auto& sent) { return sent.starts_with("MatchFinished "); }),
                event.empty() ? 0 : 1);
    }
}

TEST_F(MatchRewardHandlersTest, ABadgeBegunOnReachingATourIsOfTheFormerTour) {
  tour = "Tour3";
  const int32_t next = configs->TourConfig->GetTourById("Tour4").MinTrophies;
  // Leaves the player one trophy short. If Tour4 began at 1000, this would add 999, and the win in
  // Tour3 would carry the player over the limit.
  backend::Wallet(*me->account).Add("trophies", next - 1);
  caches = Login();
  TourMatchRewardHandler(Around()).HandleReward(Play(EndedMatchKind::Tour, true, "match"));
  EXPECT_EQ(caches->PlayerCache->HighestUnlockedTour().TourId, "Tour4");
  // The match unlocks Tour4, but the badge that it begins belongs to Tour3, where it was played.
  EXPECT_EQ(caches->ChampionBadgeCache->Current().TourId, tour);
  EXPECT_EQ(Describe(*caches), Describe(*Login()));
}

TEST_F(MatchRewardHandlersTest, MatchesForTheClubBringTheSameOnBothSides) {
  backend::Services& services = backend->GetServices();
  const auto week = backend::ContestWeek::Next(backend::ContestKind::Slam, services.clock.Now());
  // Moves to a minute after the start of the contest, and never backwards.
  services.clock.Move(std::max<int64_t>(week.start + 60 - services.clock.Now(), 0));
  services.Change([&] {
    Club club;
    club.Id = "club";
    club.Name = "Net Rushers";
    club.Division = "beginner";
    backend::Clubs(services).Join(club, *me->account);
    return true;
  });
  // The club was joined on the back end, so the caches are loaded again. Login doesn't fetch the
  // lineup, which is therefore loaded separately before the handler is made.
  caches = Login();
  UpdateClubSlamLineupCache(*caches, Ask("clubSlamHandler.getClubSlamLineup"));
  tour = ClubSlamCourtExtensions::GetTourId(ClubSlamCourt::Clay);
  ClubSlamMatchRewardHandler handler(Around());
  for (const bool wins : {false, true}) {  // the second match costs gems
    const int64_t coins = caches->PlayerCache->SoftCurrency();
    handler.HandleReward(Play(EndedMatchKind::ClubSlam, wins, wins ? "again" : "first"));
    // Holds for the defeat, which comes first, and for the win alike.
    EXPECT_GT(caches->PlayerCache->SoftCurrency(), coins);
    EXPECT_EQ(Describe(*caches), Describe(*Login()));
  }

  // Looks the contest up anew on each call, so the points are those that the back end has at that
  // moment.
  const auto points = [&] {
    return backend::ClubContest(services, backend::ContestKind::Slam,
                                *backend::Clubs(services).Of(*me->account))
        .PointsOf(me->id);
  };
  const int64_t before = points();
  // Shows that the first two matches have counted. Without it, the last comparison would also hold
  // if no match ever brought points.
  EXPECT_GT(before, 0);
  me->account->data.Set("clubJoinedAt", week.End() - 3600);  // joined too late to count this week
  tour = ClubSlamCourtExtensions::GetTourId(ClubSlamCourt::Grass);
  handler.HandleReward(Play(EndedMatchKind::ClubSlam, true, "late"));
  EXPECT_EQ(points(), before);
}

TEST_F(MatchRewardHandlersTest, GuidedMatchesBringTheirBagEvenAfterADefeat) {
  const MatchRewardServices services = Around();
  const int32_t losses = caches->PlayerCache->Profile().Losses;
  // Hands the handler a finished message without asking the back end. The opponent has 2 points,
  // so a score of 3 wins and 1 loses. Returns the tutorial that the bag in the given slot belongs
  // to.
  const auto play = [&](match::IMatchRewardHandler& handler, int16_t slot, int16_t score) {
    match::EndMatchPlayerResult own{.PublicId = me->id}, other{.PublicId = "bot"};
    own.Score = score;
    other.Score = 2;
    // This is the new balance and not a gain: after slot 1 the player must have exactly 1001
    // coins.
    own.SoftCurrency = 1000 + slot;
    own.Prize.BagSlot = slot;
    own.Prize.BagType = "silver";
    own.Prize.TourId = "Tour1";
    events->Events.clear();
    handler.HandleReward(match::MatchEndedMessage({own, other}));
    EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 1000 + slot);
    return caches->BagCache->MatchBags().at(slot).TutorialId;
  };
  // Searches the events since the last match, as play clears the earlier ones. The space at the
  // end of a name keeps longer names with the same beginning from matching.
  const auto hasSent = [&](std::string_view name, std::string_view parameter = "") {
    return std::ranges::any_of(events->Events, [&](auto& sent) {
      return sent.starts_with(name) && sent.find(parameter) != std::string::npos;
    });
  };
  OnboardShortMatchRewardHandler first(services);
  EXPECT_EQ(play(first, 1, 3), "v2_gameplay_startup_tutorial");
  EXPECT_TRUE(hasSent("TutorialWinScreen "));
  EXPECT_TRUE(hasSent("SoftCurrencyVar ", R"("BalanceAfter":"1001")"));
  OnboardFullMatchRewardHandler whole(services);
  EXPECT_EQ(play(whole, 2, 1), "v2_gameplay_match_tutorial");
  EXPECT_TRUE(hasSent("TutorialLostMatch "));
  EXPECT_TRUE(hasSent("SoftCurrencyVar ", R"("BalanceAfter":"1002")"));
  // The second match was lost by 1 to 2, yet it doesn't count as a defeat in the profile.
  EXPECT_EQ(caches->PlayerCache->Profile().Losses, losses);
}

}  // namespace metagame
