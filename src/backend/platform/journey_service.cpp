#include "backend/platform/player_route.h"
#include "backend/player_index.h"
#include "engine/core/fields.h"

namespace backend {

namespace {

// liveops/journeys.json: what is counted, and which popups that leads to.
struct JourneyPlan {
  struct Step {
    int64_t count = 0;
    std::string popup;
  };
  std::string event;
  std::vector<Step> steps;

  static std::string ActionId(const std::string& journey, const Step& step) {
    return journey + "-" + std::to_string(step.count);
  }
};
using JourneyPlans = core::OrderedMap<std::string, JourneyPlan>;

}  // namespace
}  // namespace backend
FIELDS(backend::JourneyPlan::Step, {"count", &R::count}, {"popup", &R::popup})
FIELDS(backend::JourneyPlan, {"event", &R::event}, {"steps", &R::steps})

namespace backend {

namespace {

int64_t JourneyCount(const Player& player, const std::string& journey) {
  const json::Value& count = player.data["journeys"][journey]["count"];
  return count.IsNumber() ? int64_t(count.Real()) : 0;
}

bool IsJourneyActionConfirmed(const Player& player, const std::string& journey, const std::string& action) {
  return player.data["journeys"][journey]["confirmed"].Contains(action);
}

void SetInJourney(Player& player, const std::string& journey, const char* key, json::Value value) {
  json::Value all = player.data["journeys"];
  if (!all.IsObject()) all = json::Object();
  json::Value own = all[journey];
  if (!own.IsObject()) own = json::Object();
  own.Set(key, std::move(value));
  all.Set(journey, std::move(own));
  player.data.Set("journeys", std::move(all));
}

// Popups that he hasn't reached yet are named, too: his device has them in time.
json::Value JourneyState(const JourneyPlans& plans, const Player& player, Players& players) {
  json::Value events = json::Array(), actions = json::Array(), states = json::Array();
  std::set<std::string> known;
  for (const auto& [id, plan] : plans) {
    if (known.insert(plan.event).second) events.Add(plan.event);
    const int64_t own = JourneyCount(player, id);
    for (const JourneyPlan::Step& step : plan.steps)
      if (const std::string action = JourneyPlan::ActionId(id, step);
          !IsJourneyActionConfirmed(player, id, action))
        actions.Add(json::Object({{"actionID", action},
                                  {"actionType", "popup"},
                                  {"payload", json::Write(json::Object({{"id", step.popup}}))},
                                  {"execute", own >= step.count}}));
    const int64_t all = players.Index().Total(JourneyBoard(id));
    const auto counters = [&, &plan = plan](int64_t count) {
      return json::Array({json::Object({{"eventName", plan.event}, {"counter", std::to_string(count)}})});
    };
    states.Add(json::Object(
        {{"journeyId", id}, {"individualCounters", counters(own)}, {"globalCounters", counters(all)}}));
  }
  return json::Object({{"events", events}, {"actions", actions}, {"instanceStates", states}});
}

}  // namespace

// How far players are on the journeys that operators have planned, counted for each of them and for all together.
void AddJourneyService(httplib::Server& server, const SharedPlatform& platform) {
  const auto readPlans = [file = platform->content / "liveops" / "journeys.json"] {
    return json::Read<JourneyPlans>(OperatorsFile(file), json::Lenient, "journeys.json");
  };
  const auto stateOf = [](const PlayerRequest& request, const JourneyPlans& plans, const Player& player) {
    return JourneyState(plans, player, request.services.players);
  };

  server.Get("/api/v1/player/([^/]+)/journeys", PlayerRoute(platform, [=](const PlayerRequest& request) {
               return stateOf(request, readPlans(), request.Asker());
             }));
  server.Post("/api/v1/evaluate/(.+)/sync", PlayerRoute(platform, [=](const PlayerRequest& request) {
                Player& player = request.Asker();
                const JourneyPlans plans = readPlans();
                bool isThere = false;
                for (const auto& [id, plan] : plans) {
                  if (plan.event != request.http.matches[1].str()) continue;
                  const int64_t count = JourneyCount(player, id) + 1;
                  SetInJourney(player, id, "count", count);
                  isThere = isThere || std::ranges::find(plan.steps, count, &JourneyPlan::Step::count) !=
                                           plan.steps.end();
                }
                const json::Value state = stateOf(request, plans, player);
                // Should this answer be lost, he still learns of it.
                if (isThere)
                  request.services.push(player.id, "vezoduvivezazovod.playerjourney.clientpush", state);
                return state;
              }));
  server.Patch("/api/v1/journey-instances/progress/(.+)",
               PlayerRoute(platform, [=](const PlayerRequest& request) {
                 const json::Value body = BodyOf(request.http);
                 Player& player = request.Asker();
                 for (const auto& [id, plan] : readPlans())
                   for (const JourneyPlan::Step& step : plan.steps) {
                     const std::string action = JourneyPlan::ActionId(id, step);
                     if (action != request.http.matches[1].str()) continue;
                     json::Value confirmed = player.data["journeys"][id]["confirmed"];
                     if (!confirmed.IsObject()) confirmed = json::Object();
                     confirmed.Set(action, true);
                     SetInJourney(player, id, "confirmed", confirmed);
                     return body;
                   }
                 throw HttpRefusal(404, "no such action");
               }));
}

}  // namespace backend
