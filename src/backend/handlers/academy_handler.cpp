#include "backend/events/academy.h"
#include "backend/events/daily_quests.h"
#include "backend/handlers/handlers.h"
#include "foundation/values/generators.h"

namespace backend {

void AddAcademyHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.gachaHandler.";
  routes.Add(handler + "getAndPreparePlayerGacha", [&](const Request& request) {
    return json::Object({{"response", Academy(services, request.Asker()).Instance()}});
  });
  const auto draw = [&](const Request& request, int32_t pulls, const auto& answerOf) {
    Academy academy(services, request.Asker());
    const json::Value prizes = academy.Draw(request.parameters.Text("gachaInstanceId"), pulls);
    json::Value answer = answerOf(prizes);
    answer.Set("interactionId", foundation::GuidGenerator().GenerateId());
    answer.Set("playerGachaInformation", academy.PlayerInformation());
    DailyQuests(request.Asker(), services).Count({{"PlayGachaMatches", "", pulls}});
    return answer;
  };
  routes.Add(handler + "drawGachaPrize", [draw](const Request& request) {
    return json::Object(
        {{"response", draw(request, 1, [](const json::Value& prizes) { return prizes[0]; })}});
  });
  routes.Add(handler + "drawGachaPrizes", [draw](const Request& request) {
    const auto pulls = request.parameters.Int("pulls");
    return draw(request, pulls, [](const json::Value& prizes) {
      json::Value draws = json::Array();
      for (const json::Value& prize : prizes.Items()) draws.Add(json::Object({{"mainPrize", prize}}));
      return json::Object({{"draws", draws}});
    });
  });
}

}  // namespace backend
