/*
 * Opens bags through the cheats client for a simulated span of days, and adds up the prizes by
 * player and day as JSON. The view holds the typed texts; the controller turns them into a Plan
 * and gives Run functions that act on the connected account. Run goes through a player's hours
 * without waiting for the bags. It then waits for the answers before it asks for a new player,
 * since the calls act on whoever is logged in. The sums are made after the last player, shown on
 * the screen and appended to a text file.
 */
#include "devtools/screens/bag_simulation.h"

#include <fstream>

#include "devtools/menu/option.h"
#include "engine/core/date_time.h"
#include "engine/core/delay.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localized_string.h"

namespace devtools {

namespace {

using Bag = MetagameCheatsClient::Bag;

// A week is 168 hours, the step at which Run changes the league.
constexpr int32_t kHoursPerDay = 24, kHoursPerWeek = 7 * kHoursPerDay;

// Ties a kind of bag to the field of Plan with its daily number, so that Run treats the kinds
// alike. `Suffix` ends the keys of detailed sums, `Name` is for the log.
struct Kind {
  Bag Which;
  const char *Suffix, *Name;
  float BagSimulation::Plan::*PerDay;
};
constexpr Kind kKinds[] = {{Bag::Free, "-free", "free", &BagSimulation::Plan::FreeBagsPerDay},
                           {Bag::Victory, "-victory", "Victory", &BagSimulation::Plan::VictoryBagsPerDay},
                           {Bag::Match, "-match", "Match", &BagSimulation::Plan::MatchBagsPerDay}};

// Returns a task that ends with `task`, or when there was no answer for too long.
template <class T>
core::Task<> WithTimeout(const core::Task<T>& task) {
  // The timer and the task share this source, and whichever comes first ends the wait. The task
  // itself isn't cancelled, so callers have to ask it, not the wait, whether it succeeded.
  const core::CompletionSource<> source;
  core::Task<> waiting = source.GetTask();
  task.Then([source](const auto&) { source.Complete(); });
  core::RealDelay(BagSimulation::AnswerTimeout).Then([source](const auto&) { source.Complete(); });
  return waiting;
}

// A key that isn't there yet counts as 0, so the first prize of its sort creates it.
void Count(json::Value& day, const std::string& key, int64_t amount) {
  const json::Value* before = day.Find(key);
  day.Set(key, (before ? before->Int() : 0) + amount);
}

// An empty suffix gives the totals. With "-free", 10 gold are counted under "gold-free" instead.
void AggregatePrize(json::Value& day, const metagame::MetagameBagPrize& prize, const std::string& suffix) {
  Count(day, "gold" + suffix, prize.SoftCurrency());
  Count(day, "gems" + suffix, prize.HardCurrency);
  for (const metagame::BagItemPrize& item : prize.Items) Count(day, item.Id + suffix, item.Quantity);
}

// Returns the stage of each day or week, given how many of them each stage lasts.
std::vector<size_t> LayOut(const std::vector<int32_t>& lengths) {
  // Lengths of 2, 0 and 3 give 0, 0, 2, 2, 2: a stage of length 0 is skipped. The size of the
  // result is the number of days or weeks laid out.
  std::vector<size_t> stages;
  for (size_t stage = 0; stage < lengths.size(); ++stage)
    stages.insert(stages.end(), size_t(lengths[stage]), stage);
  return stages;
}

// A bag that was asked for, with what is needed to file its prize later. `Prize` may still be
// unanswered when `Waiting` has ended.
struct Opening {
  size_t Player = 0;
  int32_t Day = 0;
  const Kind* Of = nullptr;
  core::Task<metagame::MetagameBagPrize> Prize;
  core::Task<> Waiting;
};

}  // namespace

std::vector<int32_t> BagSimulation::ReadPerStage(std::string_view text, size_t stages) {
  std::vector<int32_t> numbers;
  for (const std::string_view part : core::Split(core::Trim(text), ' ')) {
    const auto number = core::ParseNumber<int32_t>(part);
    constexpr int32_t most = 10'000;
    // With at most 10,000 days, a tour adds no more than 240,000 hours, which leaves the int32_t
    // count of hours in Run ample room.
    if (!number || *number < 0 || *number > most)
      throw core::Argument("\"" + std::string(part) + "\" is no number of days or weeks");
    numbers.push_back(*number);
  }
  // Too many numbers are refused rather than cut off, as the surplus ones would have no tour or
  // league.
  if (numbers.size() > stages)
    throw core::Argument("there are " + std::to_string(stages) + " of them, not " +
                         std::to_string(numbers.size()));
  numbers.resize(stages, numbers.front());
  return numbers;
}

core::Task<json::Value> BagSimulation::Run(Plan plan, Dependencies around) {
  // The tours alone decide how long the simulation lasts. The weeks per league just say which
  // league a given week belongs to.
  const std::vector<size_t> tourOfDay = LayOut(plan.DaysInTour), leagueOfWeek = LayOut(plan.WeeksPerLeague);
  const auto hours = int32_t(tourOfDay.size()) * kHoursPerDay;
  std::vector<Opening> openings;
  for (size_t player = 0; player < size_t(plan.NumberOfPlayers); ++player) {
    // Hours since the last bag of each kind. They start at zero for each player, so that the
    // players get the same schedule.
    std::array<float, std::size(kKinds)> sinceLast{};
    for (int32_t hour = 0; hour < hours; ++hour) {
      // Hour 0 is left out, so a player spends the first week in the league he already has. With
      // one week per league, hour 168 is week 1 and moves him to the second league.
      if (hour > 0 && hour % kHoursPerWeek == 0) {
        const auto week = size_t(hour / kHoursPerWeek);
        const std::string league = around.Leagues.at(week < leagueOfWeek.size() ? leagueOfWeek[week] : 0);
        const core::Task<> changing = around.ChangeLeague(league);
        const core::Task<> waiting = WithTimeout(changing);
        // The league has to be settled before this week's bags are asked for. A failure is logged,
        // and the simulation goes on in the old league.
        co_await waiting;
        if (!changing.HasSucceeded()) logging::Error("Error while changing league: {leagueId}", {league});
      }
      const int32_t day = hour / kHoursPerDay;
      for (size_t i = 0; i < std::size(kKinds); ++i) {
        const float perDay = plan.*kKinds[i].PerDay;
        // Skips kinds without bags, which would otherwise divide by zero below.
        if (!(perDay > 0)) continue;
        // Three bags a day make an interval of 8 hours, so bags fall due in hours 7, 15 and 23.
        // With 48 a day it is half an hour, and two are due each hour. The remainder is carried
        // over, which lets rates such as 0.5 a day work too.
        const float interval = kHoursPerDay / perDay;
        sinceLast[i] += 1;
        const auto due = int32_t(sinceLast[i] / interval);
        sinceLast[i] -= interval * float(due);
        for (int32_t bag = 0; bag < due; ++bag) {
          Opening opening{player,
                          day,
                          &kKinds[i],
                          around.Open(kKinds[i].Which, around.Tours.at(tourOfDay[size_t(day)])),
                          {}};
          // The time limit starts with the request, so that many bags asked for together also run
          // out of time together.
          opening.Waiting = WithTimeout(opening.Prize);
          openings.push_back(std::move(opening));
        }
      }
    }
    // Earlier players' bags are in this list as well, but their waits have ended by now.
    for (const Opening& opening : openings) co_await opening.Waiting;  // before the next player logs in
    // This also runs after the last player, so the installation ends up with an unused account.
    const core::Task<> creating = around.CreatePlayer();
    const core::Task<> created = WithTimeout(creating);
    co_await created;
    if (!creating.HasSucceeded()) logging::Error("Error on creating player: {playerId}", {int32_t(player)});
  }

  std::vector<json::Value> players(size_t(plan.NumberOfPlayers), json::Object());
  // The success is looked up here, not when the wait ended, so an answer that came late but before
  // this point still counts.
  for (const Opening& opening : openings) {
    if (!opening.Prize.HasSucceeded()) {
      logging::Error("Error on opening {kind} chest", {opening.Of->Name});
      continue;
    }
    // A player whose bags all failed stays an empty object, which keeps the positions in the array
    // equal to the players' numbers.
    json::Value& player = players[opening.Player];
    const std::string key = "day" + std::to_string(opening.Day);
    json::Value day = player.Contains(key) ? player[key] : json::Object();
    AggregatePrize(day, opening.Prize.Get(), "");
    // The detailed sums come on top of the totals: a free bag with 10 gold adds 10 to "gold" and
    // 10 to "gold-free".
    if (plan.IsDetailed) AggregatePrize(day, opening.Prize.Get(), opening.Of->Suffix);
    player.Set(key, std::move(day));
  }
  json::Value all = json::Array();
  for (json::Value& player : players) all.Add(std::move(player));
  co_return json::Object({{"players", std::move(all)}});
}

BagSimulationView& BagSimulationView::Create() {
  namespace theme = ui::theme;
  auto& view = ScreenView::Create<BagSimulationView>("BagSimulationView");
  view.SetTitle(ui::LocalizedString("Bag simulation"));
  ui::RectTransform& page = ui::RectTransform::Create("Page", &view.Content());
  page.Fill(theme::Margin, theme::Margin, theme::Margin, theme::Gap);
  const theme::ScrollColumn column = theme::CreateScrollColumn(page);
  // The lines and the switch get the addresses of the view's own fields, which ClickedSimulate
  // reads when the button is pressed.
  const Category none;
  for (const Option& option : {Line("Number of players", none, &view.NumberOfPlayers),
                               Line("Days in each tour", none, &view.NumberOfDaysInTour),
                               Line("Weeks per league", none, &view.WeeksPerLeague),
                               Line("Free bags per day", none, &view.FreeBagsPerDay),
                               Line("Victory bags per day", none, &view.VictoryBagsPerDay),
                               Line("Match bags per day", none, &view.MatchBagsPerDay),
                               Switch("Detailed", none, &view.ToggleDetailed),
                               Action("Simulate", none, [&view] { view.OnSimulate(); })})
    option.show(column.content);
  view.OutputText = &theme::CreateText(column.content, "",
                                       theme::Plain(core::Color::White, 30).At(ui::Align::Left).Wrapped());
  view.OutputText->GetObject().name = "OutputText";
  return view;
}

BagSimulationViewController::BagSimulationViewController(const ui::Services& services)
    : ScreenViewController(BagSimulationView::Create()), _services(services) {
  TView().OnSimulate.Add<&BagSimulationViewController::ClickedSimulate>(this);
}

// Replaces the game's own handler, which would load a whole session for the new player.
static core::Task<> BeginAsNewPlayer(ui::Services services) {
  // The old account and the preferences go before the connection is renewed, so that the request
  // at the end is made without them.
  services->Clients->Sync->ForgetAccount();
  core::Preferences::DeleteAll();
  core::Preferences::Save();
  const auto client = services->MetagameClient;
  // Set before the connection is cut, so that it is already in place when the client connects
  // again. Simulate puts the game's handler back.
  client->SetHandler(std::make_shared<net::NullMetagameClientHandler>());
  client->ForceDisconnect();
  client->Reconnect();
  // Looks for the connection ten times a second, for about 15 seconds at most.
  constexpr double step = 0.1;
  for (double waited = 0; !client->IsConnected() && waited < BagSimulation::AnswerTimeout; waited += step)
    co_await core::RealDelay(step);
  co_await services->ClientQueue->RequestOffQueueAsync("metagame.playerHandler.create");
}

void BagSimulationViewController::ClickedSimulate() {
  // A second run at the same time would change the league and the player under the first one.
  if (_isRunning) return;
  BagSimulationView& view = TView();
  const auto number = [](const std::string& text) {
    const auto parsed = core::ParseNumber<float>(core::Trim(text));
    constexpr float most = 1000;
    // Written as a negated comparison so that NaN is refused too, as it fails `>= 0`.
    if (!parsed || !(*parsed >= 0) || *parsed > most)
      throw core::Argument("\"" + text + "\" is no number for this");
    return *parsed;
  };
  try {
    BagSimulation::Plan plan;
    // A fraction is cut off: "2.5" means two players.
    plan.NumberOfPlayers = int32_t(number(view.NumberOfPlayers));
    // Run uses stages as indices into the lists of ids, so the numbers of stages come from the
    // same configs as the ids that Simulate gathers.
    plan.DaysInTour = BagSimulation::ReadPerStage(
        view.NumberOfDaysInTour, size_t(_services->Configs->TourConfig->OfficialToursCount()));
    plan.WeeksPerLeague = BagSimulation::ReadPerStage(
        view.WeeksPerLeague, _services->Configs->LeaguesConfig->LeaguesInfo().size());
    plan.FreeBagsPerDay = number(view.FreeBagsPerDay);
    plan.VictoryBagsPerDay = number(view.VictoryBagsPerDay);
    plan.MatchBagsPerDay = number(view.MatchBagsPerDay);
    plan.IsDetailed = view.ToggleDetailed;
    Simulate(std::move(plan)).Forget();
  } catch (const core::Error& error) {
    // Nothing has been started when a field can't be read; the message takes the place of the last
    // result.
    view.OutputText->SetText(error.what());
  }
}

core::Task<> BagSimulationViewController::Simulate(BagSimulation::Plan plan) {
  // The screen may be closed during the run, so this reference is tested before members are
  // touched again.
  const core::Ref<BagSimulationViewController> self(this);
  _isRunning = true;
  TView().OutputText->SetText("…");
  BagSimulation::Dependencies around;
  // The order matters, since Run picks a tour or league by its position. Practice tours are left
  // out, as the plan counts official ones.
  for (const metagame::TourConfig& tour : _services->Configs->TourConfig->GetTours(false))
    if (!tour.IsPractice) around.Tours.push_back(tour.TourId);
  for (const auto& league : _services->Configs->LeaguesConfig->LeaguesInfo())
    around.Leagues.push_back(league.Type);
  // These functions hold copies of the cheats client and the services instead of `this`, so the
  // run can go on without the screen.
  around.Open = [cheats = _cheats](Bag bag, const std::string& tour) {
    return cheats.OpenImmediateChest(bag, tour);
  };
  around.ChangeLeague = [cheats = _cheats](const std::string& league) { return cheats.ChangeLeague(league); };
  around.CreatePlayer = [services = _services] { return BeginAsNewPlayer(services); };
  const auto client = _services->MetagameClient;
  // Has to be fetched before the run starts, because BeginAsNewPlayer replaces it.
  const auto handler = client->Handler();
  const core::Task<json::Value> running = BagSimulation::Run(std::move(plan), std::move(around));
  running.Then([client, handler](const auto&) {  // also when this screen is closed by then
    // The handler goes back first, so that it is there for the connection that may follow.
    client->SetHandler(handler);
    if (!client->IsConnected()) client->Reconnect();
  });
  const std::string result = json::Write(co_await running);
  // Written before the test below, so the result is kept even when the screen has gone. The path
  // is relative to the working directory.
  std::ofstream(core::DateTime::LocalNow().Format("yyyy-MM-dd-HH-mm-ss") + ".txt", std::ios::app) << result;
  if (!self) co_return;
  _isRunning = false;
  TView().OutputText->SetText(result);
}

}  // namespace devtools
