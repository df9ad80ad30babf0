#include "backend/platform/link_files.h"
#include "backend/platform/liveops_files.h"
#include "backend/platform/player_route.h"
#include "backend/player_index.h"
#include "engine/core/text.h"

namespace backend {

namespace {

int64_t JourneyCount(const Player& player, const std::string& journey) {
  const json::Value& count = player.data["journeys"][journey]["count"];
  return count.IsNumber() ? int64_t(count.Real()) : 0;
}

bool IsJourneyActionConfirmed(const Player& player, const std::string& journey, const std::string& action) {
  return player.data["journeys"][journey]["confirmed"].Contains(action);
}

// False for more wins than the back end has counted. A modified game could report any number, and it would
// add to the total that all players see.
bool MayCount(const Player& player, std::string_view event, int64_t count) {
  const json::Value& wins = player.data["numberOfWins"];
  return event != "WonMatch" || (wins.IsNumber() && double(count) <= wins.Real());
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

// Promotions are for the platform's clients, which are the only ones to send a tenant.
bool HasTenant(const httplib::Request& request) { return request.has_header("Orvane-Platform-Tenant-Id"); }

// Returns the journeys. Without `hasPromotions`, leaves out promotions, and journeys that have nothing else.
JourneyPlans PlansFor(const SharedPlatform& platform, bool hasPromotions) {
  JourneyPlans all = platform->liveops->Get()->journeys;
  if (hasPromotions) return all;
  JourneyPlans plans;
  for (auto& [id, plan] : all) {
    const bool advertises =
        std::erase_if(plan.steps, [](const auto& step) { return !step.campaign.empty(); });
    if (!advertises || !plan.steps.empty()) plans.Add(id, std::move(plan));
  }
  return plans;
}

// Describes a player's progress on journeys, in the form that the asker reads.
class JourneyAnswer {
 public:
  JourneyAnswer(const SharedPlatform& platform, const PlayerRequest& request)
      : _platform(*platform), _request(request), _links(platform->data / "links") {}

  // Pushes have numbers in place of enum names.
  json::Value State(const JourneyPlans& plans, const Player& player, bool isPush = false) const {
    json::Value events = json::Array(), actions = json::Array(), states = json::Array();
    std::set<std::string> known;
    for (const auto& [id, plan] : plans) {
      if (known.insert(plan.event).second) events.Add(plan.event);
      const int64_t own = JourneyCount(player, id);
      int64_t reached = 0;
      for (const JourneyPlan::Step& step : plan.steps) {
        reached += own >= step.count;
        const std::string action = JourneyPlan::ActionId(id, step);
        if (IsJourneyActionConfirmed(player, id, action)) continue;
        if (step.campaign.empty())  // listed early, so that the device has the popup in time
          actions.Add(Action(action, "popup", json::Object({{"id", step.popup}}), own >= step.count));
        else if (own >= step.count)
          actions.Add(Action(action, "crossPromoReward", Promotion(player, action, step), true));
      }
      const int64_t all = _request.services.players.Index().Total(JourneyBoard(id));
      const auto counters = [&, &plan = plan](int64_t count) {
        return json::Array({json::Object({{"eventName", plan.event}, {"counter", std::to_string(count)}})});
      };
      constexpr int partOf = 2;
      states.Add(json::Object(
          {{"journeyId", id},
           {"state", isPush ? json::Value(partOf) : json::Value("STATE_PART_OF")},
           {"currentStepIndex", std::clamp<int64_t>(reached, 0, std::max<int64_t>(plan.steps.size(), 1) - 1)},
           {"individualCounters", counters(own)},
           {"globalCounters", counters(all)}}));
    }
    return json::Object({{"events", events}, {"actions", actions}, {"instanceStates", states}});
  }

 private:
  // Contains the id as "actionID" and as "actionId": games and the platform spell it differently.
  static json::Value Action(const std::string& id, const char* type, const json::Value& payload,
                            bool execute) {
    return json::Object({{"actionID", id},
                         {"actionId", id},
                         {"actionType", type},
                         {"payload", json::Write(payload)},
                         {"execute", execute}});
  }

  // Returns a promotion with a link that is valid for the player's device.
  json::Value Promotion(const Player& player, const std::string& action,
                        const JourneyPlan::Step& step) const {
    const json::Value& data = player.data["journeyData"];
    const json::Value device = json::Object({{"platform", json::ToText(data["platform_device_platform"])},
                                             {"gaid", json::ToText(data["platform_gaid"])},
                                             {"aid", json::ToText(data["platform_aid"])}});
    // The id leaves out the device: players may name any number of devices, and links are never deleted.
    const std::string id = HashedId(player.id + " " + action);
    const json::Value link = _links.Find("click", id);
    if (link.IsNull() || link.At("expires_at").Int() < _platform.clock.Now() ||
        link["source_device"] != device)
      CreateClickLink(
          _links, _platform.clock, _request.http,
          {.id = id, .campaignId = step.campaign, .metadata = {}, .device = device, .expiresInSeconds = {}});
    return json::Object({{"popupId", step.popup}, {"campaignId", step.campaign}, {"clickLinkId", id}});
  }

  const Platform& _platform;
  const PlayerRequest& _request;
  const LinkFiles _links;
};

json::Value JourneyConfig(const std::string& id, const JourneyPlan& plan) {
  json::Value steps = json::Array();
  for (const JourneyPlan::Step& step : plan.steps) {
    const json::Value condition = json::Object(
        {{"comparisonType", "GREATER_THAN_OR_EQUAL"}, {"targetValue", std::to_string(step.count)}});
    const json::Value counter = json::Object({{"counterType", "INDIVIDUAL"},
                                              {"eventName", plan.event},
                                              {"groupBy", ""},
                                              {"conditions", json::Array({condition})}});
    const json::Value popup =
        json::Object({{"actionId", JourneyPlan::ActionId(id, step)}, {"popupId", step.popup}});
    steps.Add(json::Object({{"triggerEventName", plan.event},
                            {"triggerConditions", json::Array()},
                            {"counters", json::Array({counter})},
                            {"rewards", ""},
                            {"popup", popup}}));
  }
  return json::Object(
      {{"journeyId", id}, {"journeyName", id}, {"steps", steps}, {"startDate", 0}, {"endDate", 0}});
}

}  // namespace

// Progress on the journeys that operators have planned, counted for each player and for all of them together.
void AddJourneyService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/api/v1/player/([^/]+)/journeys",
             PlayerRoute(platform, [platform](const PlayerRequest& request) {
               const JourneyPlans plans = PlansFor(platform, HasTenant(request.http));
               return JourneyAnswer(platform, request).State(plans, request.Asker());
             }));
  server.Get("/api/v1/journeys/configs", PlayerRoute(platform, [platform](const PlayerRequest& request) {
               request.Asker();
               const std::string wanted = request.http.get_param_value("journey_ids");
               const JourneyPlans plans = PlansFor(platform, HasTenant(request.http));
               json::Value configs = json::Array();
               std::set<std::string_view> answered;  // an address has room for thousands of repetitions
               for (const std::string_view part : core::Split(wanted, ','))
                 if (const auto plan = plans.find(core::Trim(part));
                     plan != plans.end() && answered.insert(plan->first).second)
                   configs.Add(JourneyConfig(plan->first, plan->second));
               return json::Object({{"journeyConfigs", configs}});
             }));
  server.Patch("/api/v1/player/([^/]+)/data", PlayerRoute(platform, [](const PlayerRequest& request) {
                 Player& player = request.Asker();
                 json::Value data = player.data["journeyData"];
                 if (!data.IsObject()) data = json::Object();
                 const json::Value sent = BodyOf(request.http).At("data");
                 for (const json::Member& member : sent.Members()) data.Set(member.key, member.value);
                 player.data.Set("journeyData", CheckKeepable(data));
                 return json::Object();
               }));
  server.Post("/api/v1/evaluate/(.+)/sync", PlayerRoute(platform, [platform](const PlayerRequest& request) {
                Player& player = request.Asker();
                const JourneyPlans plans = PlansFor(platform, HasTenant(request.http));
                bool isThere = false;
                for (const auto& [id, plan] : plans) {
                  if (plan.event != request.http.matches[1].str()) continue;
                  const int64_t count = JourneyCount(player, id) + 1;
                  if (!MayCount(player, plan.event, count)) continue;
                  SetInJourney(player, id, "count", count);
                  isThere = isThere || std::ranges::find(plan.steps, count, &JourneyPlan::Step::count) !=
                                           plan.steps.end();
                }
                const JourneyAnswer answer(platform, request);
                // Pushed as well, in case the answer is lost.
                if (isThere)
                  request.services.push(player.id, "vezoduvivezazovod.playerjourney.clientpush",
                                        answer.State(plans, player, true));
                return answer.State(plans, player);
              }));
  server.Patch("/api/v1/journey-instances/progress/(.+)",
               PlayerRoute(platform, [platform](const PlayerRequest& request) {
                 // Sent back as the answer, which PlayerRoute stores for repeated requests.
                 const json::Value body = CheckKeepable(BodyOf(request.http));
                 Player& player = request.Asker();
                 for (const auto& [id, plan] : PlansFor(platform, true))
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
